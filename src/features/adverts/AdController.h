#pragma once

#include "base/Global.h"
#include "core/Enumerations.h"
#include "core/Failure.h"
#include "features/adverts/AdNetworks.h"

// Gold for watching adverts: the networks, the choice among them, and the claim.
class Adverts {
public:
    TapSell tapSell;
    UnityAds unityAds;
    Chartboost chartboost;
    Admob admob;
    Adivery adivery;

    // Null for a number that the game doesn't know.
    AdNetwork* wrapperOf(Advertisement_Provider provider);

    // Has every network that is allowed prepare an advert. `onReady` runs for each that comes.
    void checkAdAvailability(const Action& onReady);
    bool hasAdvert();
    // The first of the player's waterfall that has an advert, or else one by chance from his other list.
    std::optional<Advertisement_Provider> chooseProvider();

    struct Reward {
        // In gold; 0 once the day's adverts are used up.
        std::int64_t rewardForWatchingAd = 0;
        // A sale has come with it.
        bool hasSpecialOffer = false;
    };
    static void claimRewardForAd(std::function<void(const Reward&)> onSuccess, FailureCallback onFailure);

private:
    std::vector<Advertisement_Provider> readyAmong(std::vector<Advertisement_Provider> providers);
};

inline Adverts& AdController = globalPlace<Adverts>.object;
