#pragma once

#include "base/Global.h"
#include "scene/Group.h"

struct TutorialStep;
class TaskBanner;

// The player's task in the tutorial, with a box that is ticked when he has done it: a strip along the lower edge of a
// screen's bar. It lies above all screens and takes no touches. Whatever it is told ends what it was still showing.
class TaskOverlay {
public:
    // Runs what a task step names: "show", "completeTask" or "hide". "completeTask" ticks the task that shows, and then
    // shows the step's own as the next one.
    void perform(const TutorialStep& step);
    // At once, and for good: a task that is only hidden may still be ticked.
    void drop();
    bool isShowing() const;
    // The player has a task that takes several fights.
    bool isLasting() const;

private:
    // Hides the banner if the step has no task.
    void show(const TutorialStep& step);
    void hide();
    void completeTask(const TutorialStep& step);
    void tick(const TutorialStep& step);

    Ref<TaskBanner> banner_;
    // Of the last operation.
    Life running_;
};

inline TaskOverlay& taskOverlay = globalPlace<TaskOverlay>.object;
