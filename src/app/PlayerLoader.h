#pragma once

#include "base/Global.h"
#include "base/Json.h"
#include "base/Signal.h"
#include "model/GameLoad.h"
#include "ui/ActivityIndicatorView.h"

// What a load may say besides who the device is. What is empty is not sent.
struct LoadRequest {
    // For a new player.
    std::string name{};
    // Without one, the key in the settings is sent.
    std::string restoreKey{};
    std::string invitationTicket{};
    bool firstTimeLoad = false;
    std::string email{};
    // Hears of this one load, in place of the loader's delegate.
    std::optional<LoadDelegate> delegate{};
};

// Loads the player: asks the server, brings error texts, data modules, pictures, constants and cards up to date, and
// only then fills `mainPlayer`. A load that fails leaves the player as it was.
//
// There is one load at a time: a later one takes the place of one that is under way.
class PlayerLoader {
public:
    // The loading screen. It is looked at when a load ends.
    LoadDelegate delegate;
    // From `restorePlayer` until the delegate, having dealt with the end of that load, clears it.
    bool restoreMode = false;
    // From 0 to 1. The loader goes as far as 0.65 and leaves the rest to the loading screen.
    Signal<double> loadingProgress;

    void loadPlayer(LoadRequest request = {});
    // By the key if there is one, else by the address. Says whether there was either.
    bool restorePlayer(const std::string& key, const std::string& email = {});
    void validateInviteToken(const std::string& inviteKey, LoadDelegate listener);
    void createNewPlayerWithUsername(const std::string& name, std::optional<LoadDelegate> listener = {});

    bool isLoading() const { return load_.has_value(); }

private:
    struct Load {
        LoadRequest request;
        // While the device may get a player. Two windows that start together would each make one, so the second waits
        // and finds the key of the first.
        std::shared_ptr<const void> newPlayer{};
        // The reply's, once it has come.
        Json data{};
        // The server's version of the constants and the error texts.
        int latestConstantsVersion = 0;
        // From a "Retry" on.
        ActivityIndicatorView::Hold busy{};
    };
    using Step = void (PlayerLoader::*)();

    void send(LoadRequest request, bool isRestore);
    void ask();
    void onFailure(const Failure& failure);
    void onReply(const Json& data);

    bool areErrorTextsOutdated() const;
    void updateErrorTexts();
    void updateDataManagerFiles();
    void insistOnErrorTexts();
    void updateConstants();
    void finish();

    Action then(Step step);
    Action then(double progress, Step step);
    void offerRetry(const char* text, Step step);
    LoadDelegate endLoad();

    std::optional<Load> load_;
    // Of the load that is under way.
    Life running_;
};

inline PlayerLoader& playerLoader = globalPlace<PlayerLoader>.object;
