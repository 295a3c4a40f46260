#pragma once

#include "platform/Device.h"
#include "platform/DrawList.h"

#include <chrono>

class Game;
class Window;

// Runs the game in a window by the real clock.
class MainLoop {
public:
    MainLoop(Game& game, Window& window) : game_(game), window_(window) {}

    // Sleeps until a frame is due, runs all that are, and draws if anything has changed.
    void turn();

private:
    using Clock = std::chrono::steady_clock;

    Game& game_;
    Window& window_;
    Clock::time_point nextFrame_ = Clock::now();
    Seconds lastTurn_ = steadyTime();
    DrawList list_;
};
