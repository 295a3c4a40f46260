#pragma once

#include "base/Life.h"
#include "platform/InputEvent.h"
#include "platform/Platform.h"

// What the game does when it is started, put away, brought back, opened through a link, and ended.
class AppLifecycle {
public:
    AppLifecycle();

private:
    void handle(const SystemEvent& event);
    void suspend();
    void resume();
    void reloadAfterAbsence();

    Life life_;
    // By the device's clock. An absence begins with it, for a machine that sleeps tells of it only when it wakes.
    Seconds lastFrameAt_ = 0;
};
