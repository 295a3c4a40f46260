#pragma once

#include "base/Global.h"
#include "base/Life.h"

// Keeps the cooldowns of the player's cards, and sends the events of core/ClockEvents.h.
class GameClock {
public:
    // It runs from then on, until the game ends. Starting it again changes nothing.
    void startCooldownTimer();

private:
    void onFrame();

    Life running_;
    // By the frame clock.
    double lastSecond_ = 0;
    double lastMinute_ = 0;
};

inline GameClock& gameClock = globalPlace<GameClock>.object;
