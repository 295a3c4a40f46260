#pragma once

#include "base/Global.h"
#include "platform/Platform.h"

// The league that the Myket store runs for a time in its game hub.
class StoreLeague {
public:
    // -1 until the hub has named one.
    int MyketRank = -1;

    // Whether this build takes part, whatever the time.
    bool isActive() const;
    // 0 outside the league's time.
    Seconds getRemainingTimeInSeconds() const;
};

inline StoreLeague& MyketGameHub = globalPlace<StoreLeague>.object;
