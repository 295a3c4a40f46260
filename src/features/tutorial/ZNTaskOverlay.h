#pragma once

#include "base/Global.h"
#include "scene/Group.h"

struct TutorialStep;

// The strip along the upper edge of the screen with the player's task and a box that is ticked when he has done it. It
// lies above all screens and takes no touches.
class TaskOverlay {
public:
    // Runs what a task step names: "show", "completeTask" or "hide".
    void perform(const TutorialStep& step);
    void hide(bool isAnimated);
};

inline TaskOverlay& taskOverlay = globalPlace<TaskOverlay>.object;
