#pragma once

#include "app/Game.h"
#include "app/MainLoop.h"
#include "app/RunOptions.h"
#include "platform/Folders.h"

// The program that players get: the game in its window, with the network, the sound and the clock of this machine.
class Client {
public:
    Client(const RunOptions& options, BuildSettings settings);

    // Until the player leaves. Without a window it never is, and the log says why.
    bool isRunning() const { return loop_ && !platform.wantsExit; }
    void turn() { loop_->turn(); }

private:
    const Folders folders_;
    const std::unique_ptr<Window> window_;
    std::optional<Game> game_;
    std::optional<MainLoop> loop_;
};
