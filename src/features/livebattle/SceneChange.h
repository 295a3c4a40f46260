#pragma once

#include "base/Global.h"
#include "base/Signal.h"

// Says at every change of screen whether the live-battle ticket bar may be seen.
class SceneChange {
public:
    SceneChange();

    // The ticket bar listens to this.
    Signal<bool> ticketBarAllowed;

    // Says it again for the current screen; with `force` the bar is allowed wherever the game is.
    void refresh(bool force = false);

private:
    Life life_;
};

inline SceneChange& sceneChange = globalPlace<SceneChange>.object;
