#pragma once

#include "base/Signal.h"

#include <string>

// One supplier of the videos that the player is paid for watching.
class AdNetwork {
public:
    virtual ~AdNetwork() = default;

    // An advert is prepared.
    bool adIsReady = false;

    // On this device, by the constants, and for this player. Any load may change that.
    virtual bool isAllowed() const = 0;

    // Starts the network if need be, and has it prepare an advert. Does nothing unless the network is allowed.
    virtual void checkAdAvailability(Action onReady);
    // Does nothing unless an advert is ready. `onRewarded` runs at most once, and not for one that is closed early.
    virtual void showAd(Action onRewarded);

protected:
    virtual void init() {}
    virtual void prepare(Action onReady) = 0;
    virtual void show() = 0;

    void becomeReady();
    // Not ready, and no preparation under way.
    void becomeIdle();
    void reward();

    Life life_;
    bool canCheckTheAvailabilityOfAd_ = true;
    Action onReady_;

private:
    bool isStarted_ = false;
    Action onRewarded_;
};

// Prepares its next advert by itself as soon as one is closed.
class TapSell final : public AdNetwork {
public:
    bool isAllowed() const override;

    // ---- Nothing in the game calls these.

    // "cached", or "streamed" where fetching an advert ahead would cost the player.
    static std::string getAdType();
    // For a show that ends with a code, above 0 if it was watched. That is the last advert until the next load.
    void tapSellShowEngineCallback(int code, const Action& onRewarded);

private:
    void init() override;
    void prepare(Action onReady) override;
    void show() override;
    void tapsellCallback(const std::string& event, const std::string& placement, const std::string& param);

    bool hasFailedToStart_ = false;
    std::string lastRewardedPreparedResponseId_;
};

// Says nothing when it has no advert, so it is asked again at every check.
class Adivery final : public AdNetwork {
public:
    bool isAllowed() const override;

private:
    void init() override;
    void prepare(Action onReady) override;
    void show() override;
    void adiveryCallback(const std::string& event, const std::string& param);
};

// Caches its next advert after each one, without telling anybody.
class Chartboost final : public AdNetwork {
public:
    bool isAllowed() const override;

private:
    void init() override;
    void prepare(Action onReady) override;
    void show() override;
    void adAvailablityStatusCallback(int code);
    void showEngineCallback(int code);
};

// It has adverts only after `start`.
class UnityAds final : public AdNetwork {
public:
    bool isAllowed() const override;

    // ---- Nothing in the game calls these.

    void start();
    // For a show that ends with a code. A watched advert is the last until the next load.
    void showUnityAdCallback(int code, const Action& onRewarded);

private:
    void prepare(Action onReady) override { onReady_ = std::move(onReady); }
    void show() override;
    void unityAdsStatusCallback(int code);
};

// The network of Apple devices. It loads one advert when it starts.
class Admob final : public AdNetwork {
public:
    // Whatever the server says.
    bool isSwitchedOff = true;

    bool isAllowed() const override;
    // Both say in the log why nothing comes of them.
    void checkAdAvailability(Action onReady) override;
    void showAd(Action onRewarded) override;

private:
    void init() override;
    void prepare(Action onReady) override { onReady_ = std::move(onReady); }
    void show() override;
    void handle(const std::string& phase);
};
