#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "platform/InputEvent.h"
#include "platform/Platform.h"

// What the game does when it is started, put away, brought back, opened through a link, and ended.
class AppLifecycle {
public:
    AppLifecycle();

    // The game goes on after so many seconds away. No frames ran meanwhile, so what counts down by them must catch up.
    Signal<Seconds> resumed;

private:
    void handle(const SystemEvent& event);
    void suspend();
    void resume();
    void reloadAfterAbsence();

    Life life_;
    // By the device's clock.
    Seconds suspendTime_ = 0;
};

inline AppLifecycle& appLifecycle = globalPlace<AppLifecycle>.object;
