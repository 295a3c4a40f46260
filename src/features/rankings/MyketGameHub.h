#pragma once

#include "base/Global.h"
#include "platform/Platform.h"

// The league that the Myket store runs for a time in its game hub.
class StoreLeague {
public:
    // -1 until the hub has named one.
    int MyketRank = -1;
    // The player's id in the hub, once that has named it.
    std::string UserGameId;

    // Whether this build takes part, whatever the time.
    bool isActive() const;
    // 0 outside the league's time.
    Seconds getRemainingTimeInSeconds() const;
    // Reports a fight, with "Win" or "Lost". The player never hears what becomes of it.
    void postScore(int score, const std::string& status) const;
};

inline StoreLeague& MyketGameHub = globalPlace<StoreLeague>.object;
