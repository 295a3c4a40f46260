#pragma once

#include "base/Life.h"
#include "platform/InputEvent.h"
#include "platform/Platform.h"

// What the game does when it is started, put away, brought back, opened through a link, and ended.
class AppLifecycle {
public:
    AppLifecycle();

    // The absence that has just begun lasts so long already.
    void addSleep(Seconds sleep) { suspendTime_ -= sleep; }

private:
    void handle(const SystemEvent& event);
    void suspend();
    void resume();
    void reloadAfterAbsence();

    Life life_;
    // By the device's clock.
    Seconds suspendTime_ = 0;
};
