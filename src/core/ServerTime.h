#pragma once

#include "platform/Platform.h"

// How far the server's clock is from the device's. Every player load sets it anew.
struct ServerClock {
    // Server minus device.
    Seconds timeDelta = 0;

    void setNow(Seconds serverTime) { timeDelta = serverTime - platform.wallClock(); }
};

inline ServerClock& serverClock = globalPlace<ServerClock>.object;

// These two are the only ways to compare with a time that the server gave.

inline Seconds serverNow()
{
    return platform.wallClock() + serverClock.timeDelta;
}

// Negative once `end` has passed.
inline Seconds secondsLeft(Seconds end)
{
    return end - serverNow();
}
