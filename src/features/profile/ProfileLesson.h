#pragma once

#include "base/Life.h"
#include "scene/Group.h"

// Leads the player through his own profile page: avatar, mood and private details.
class ProfileLesson {
public:
    enum class Step { greeting, avatar, mood, pane, farewell };

    explicit ProfileLesson(Group& page) : page_(page) {}

    // Begins with the step that the player has got to.
    void run();
    // He has left the page.
    void pause();
    // Until then nothing may slide away what the lesson points at.
    bool isBefore(Step step) const { return isRunning_ && step_ < step; }
    // These count only in that step. Whoever comes back a second time without a choice may go on all the same.
    void finish(Step step);
    void retry(Step step);

private:
    void goTo(Step step);
    void point(const char* id, const char* message = "");

    Group& page_;
    Step step_ = Step::greeting;
    bool isRunning_ = false;
    bool hasRetried_ = false;
    // Of the step's timers.
    Life shown_;
};
