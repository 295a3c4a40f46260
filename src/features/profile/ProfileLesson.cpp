/*
 * Runs the steps of the profile tutorial, one at a time and in the order of `Step`. `run` shows
 * the current step, and `goTo` moves to another and runs it. The two message steps move on by
 * their own buttons, while the three between them wait for the page to call `finish` or `retry`.
 * `pause` clears the screen but keeps `step_`, so a later `run` takes up the same step.
 */
#include "features/profile/ProfileLesson.h"

#include "base/Log.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialOverlays.h"
#include "scene/Stage.h"
#include "ui/Spotlight.h"

namespace {

// For the sparks that begin the lesson.
constexpr int greetingDelay = 2000;

} // namespace

void ProfileLesson::run()
{
    // Clears what the step before has left on the screen. On a first run, or after a pause, there
    // is nothing to clear and this does nothing.
    pause();
    isRunning_ = true;
    switch (step_) {
    case Step::greeting: {
        const auto greet = [this] {
            VerticalOverlayView::open({.title = Language["Profile"],
                                       .text = Language["Profile Greetings"],
                                       .button1Text = Language["OK"],
                                       .button1Action = shown_.guard([this] { goTo(Step::avatar); })});
        };
        stage.after(shown_, greetingDelay, [this, greet] { afterOverlay(shown_, greet); });
        break;
    }
    case Step::avatar: return point("avatar", "ProfileStep2");
    case Step::mood: return point("Mood", "ProfileStep3");
    case Step::pane: return point("privatePageButton");
    case Step::farewell:
        HorizontalOverlayView::open({.message = Language["Private Descriptions"],
                                     .position = HorizontalOverlayView::Position::top,
                                     .buttonText = Language["OK"],
                                     .buttonAction = shown_.guard([this] {
                                         // From here on `finish`, `retry` and `isBefore` have no
                                         // effect, so the page behaves as it does without a
                                         // lesson.
                                         isRunning_ = false;
                                         warningLog("Profile Tutorial Finished");
                                         TutorialManager::finishedTutorial(ProfileCourse::name);
                                     })});
    }
}

void ProfileLesson::pause()
{
    if (!std::exchange(isRunning_, false))
        return;
    // Ends the old step's timer and guarded callbacks, so that a late one can't move the lesson on
    // from a step it doesn't belong to.
    shown_.renew();
    spotlight.remove();
    TutorialBox::removeCurrentOverlay();
}

// Must not be called with `farewell`, which has no step after it. The check of the step makes a
// second call harmless: once `avatar` has led to `mood`, another `finish(avatar)` is ignored.
void ProfileLesson::finish(Step step)
{
    if (isRunning_ && step_ == step)
        goTo(Step(int(step) + 1));
}

void ProfileLesson::retry(Step step)
{
    if (!isRunning_ || step_ != step)
        return;
    // The first time in a step this is false, and the step is shown again. The second time the
    // lesson goes on as if a choice had been made.
    if (std::exchange(hasRetried_, true))
        finish(step);
    else
        run();
}

void ProfileLesson::goTo(Step step)
{
    step_ = step;
    // Each step has a retry of its own.
    hasRetried_ = false;
    run();
}

void ProfileLesson::point(const char* id, const char* message)
{
    const auto find = [this, id] { return page_.descendant(id); };
    spotlight.shineOn(page_, find, shown_.guard([] { TutorialBox::removeCurrentOverlay(); }));
    if (*message)
        HorizontalOverlayView::open({.message = Language[message],
                                     .position = HorizontalOverlayView::Position::bottom,
                                     .backdrop = {.bgAlpha = 0, .touchEnabled = true}});
}
