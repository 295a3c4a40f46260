#pragma once

#include "base/Life.h"
#include "platform/DrawList.h"
#include "platform/InputEvent.h"
#include "platform/Platform.h"

#include <memory>

// The running game. It owns all that looks global (`stage`, `network`, `Language`, ...), so there is one at a time.
class Game {
public:
    explicit Game(Platform outside);
    ~Game();

    // Starts the outside services and goes to the loading screen.
    void start();

    // A frame has one order: input, then replies, timers, transitions and the frame event, then drawing.
    void handle(const InputEvent& event);
    void step();
    // The machine has slept, of which no system tells: for a game in front that is an absence like any other.
    void wake(Seconds sleep);
    // Replaces the list with the stage, and the phone above it.
    void paint(DrawList& list) const;

    // While the window is put away or a browser lies before it, only the phone has frames.
    bool isSuspended() const { return isSuspended_; }
    // Whether not even the phone has a use for them.
    bool isAsleep() const;

private:
    struct Globals;

    void deliver(const InputEvent& event);
    void handleSystemEvent(const SystemEvent& event);

    std::unique_ptr<Globals> globals_;
    Life life_;
    bool isSuspended_ = false;
};
