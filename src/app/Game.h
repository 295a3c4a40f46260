#pragma once

#include "base/Life.h"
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

    // While the window is put away no frames run.
    bool isSuspended() const { return isSuspended_; }

private:
    struct Globals;

    void handleSystemEvent(const SystemEvent& event);

    std::unique_ptr<Globals> globals_;
    Life life_;
    bool isSuspended_ = false;
};
