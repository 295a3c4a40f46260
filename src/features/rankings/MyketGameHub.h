#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "core/Failure.h"
#include "platform/Platform.h"

// The league that the Myket store runs for a time in its game hub. The store's application says who the player is
// there, our server knows his rank, and the store's own pages do the rest.
class StoreLeague {
public:
    // The server has named his rank and score. The hub may take that back.
    bool isConnected = false;
    // His id in the hub, once that has named it.
    std::string UserGameId;
    // -1 until the server has named one.
    int MyketRank = -1;
    int MyketScore = 0;
    // With each rank that comes.
    Signal<> rankFetched;

    // Whether this build takes part, whatever the time.
    bool isActive() const;
    // 0 outside the league's time.
    Seconds getRemainingTimeInSeconds() const;

    // Asks the hub who the player is, and then for his rank. Unless it is silent, a dialog says what he still has to do
    // to take part.
    void init(bool silent);
    void refreshRankAndScore();
    // Reports a fight, with "Win" or "Lost". The player never hears what becomes of it.
    void postScore(int score, const std::string& status);

    // The store's pages for this game and player.
    void registerIntent() const;
    void showTournamentRanking() const;

private:
    void myketGameHubGeneralCallback(const std::string& method, const std::string& parameter);
    void getUserInfo(Action onSuccess, FailureCallback onFailure);

    bool isSilent_ = false;
    Life listening_;
};

inline StoreLeague& MyketGameHub = globalPlace<StoreLeague>.object;
