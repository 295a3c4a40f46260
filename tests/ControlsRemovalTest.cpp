/*
 * Puts busy controls on the stage one by one, lays a finger on them and removes them at different
 * moments of their animations. What runs on the stage is counted before, during and after, and
 * must return to its first value with the removal. The rest of the touch must then reach whatever
 * lies beneath, and no callback may come later. A new control that animates belongs in the table,
 * where it gets the same treatment.
 */
#include "core/ClockEvents.h"
#include "core/ServerTime.h"
#include "tests/TestGame.h"
#include "ui/CircleTimer.h"
#include "ui/ParticleDesigner.h"
#include "ui/ZNCircularProgressBarView.h"
#include "ui/ZNCurrencyHUDView.h"
#include "ui/ZNMultilineButtonView.h"
#include "ui/ZNProgressBarView.h"
#include "ui/ZNTimerIndicator.h"

#include <gtest/gtest.h>

namespace {

// Timers, transitions, and the listeners to frames and to the clock's ticks. Comparing the four
// numbers shows a leftover without asking the control about it.
std::array<int, 4> allThatRuns()
{
    return {stage.timerCount(), stage.transitionCount(), stage.enterFrame.listenerCount(), clickEvent.listenerCount()};
}

// Each makes a control at the group's origin and sets it going. `onEnd` is for whatever it would report.
const std::map<std::string, void (*)(Group& group, const Action& onEnd)> busyControls{
    {"number label",
     [](Group& group, const Action&) {
         auto& label = group.add<ZNGoldLabelView>();
         label.setValue(500);
         label.setValue(900);
     }},
    {"currency",
     [](Group& group, const Action&) {
         group.add<ZNCurrencyHUDView>({}, {.nectarValue = 5}).changeCurrencyTo(ZNCurrencyHUDView::Currency::nectar);
         group.add<ZNCurrencyHUDView>().setCurrency(ZNCurrencyHUDView::Currency::gold, 500);
     }},
    {"bar",
     [](Group& group, const Action& onEnd) {
         auto& bar = group.add<ZNProgressBarView>();
         bar.setValue(80, Pace::Animated, 2000, onEnd);
         // Begins while the first animation still has almost all of its 2000 ms to go, so the bar
         // is removed with one change on top of another.
         bar.increaseBar(50, Pace::Animated, 1000);
     }},
    {"ring", [](Group& group,
                const Action& onEnd) { group.add<ZNCircularProgressBarView>().setValue(110, Pace::Animated, onEnd); }},
    {"coin",
     [](Group& group, const Action& onEnd) {
         group.add<CircleTimer>({}, {.counter = 2, .nextRoundFunction = onEnd}).startCoinTimer();
     }},
    {"pie", [](Group& group, const Action&) { group.add<CircleTimer>().resetPieTimer(0.9); }},
    {"price button",
     [](Group& group, const Action& onEnd) {
         group.add<ZNMultilineButtonView>({}, {.button = {.onRelease = onEnd}}).setSubText(70, Pace::Animated);
     }},
    {"countdown button",
     [](Group& group, const Action& onEnd) {
         // Ends two seconds from now, after the latest removal at 1300 ms, so a timer left behind
         // would fire during the wait at the end.
         auto& button =
             group.add<ZNTimeIndicatorButton>({}, {.button = {.onRelease = onEnd}, .endTime = serverNow() + 2});
         button.onEnded = onEnd;
         button.setBadge({.text = "3", .animate = true, .loop = true});
         button.startPulsating();
     }},
    {"particles",
     [](Group& group, const Action&) { ParticleDesigner::newEmitter(group, {}, "Effects/fireworks.json"); }},
};

} // namespace

TEST(Controls, RemovedUnderTheFingerInTheMiddleOfAnAnimationTheyLeaveNothingBehind)
{
    TestGame game;
    const Point place{200, 150};
    // Taken once the game stands but before the first control, so the game's own timers and
    // listeners are part of the measure.
    const auto before = allThatRuns();
    for (const auto& [name, start] : busyControls) {
        for (const int time : {20, 350, 1050, 1300}) {
            SCOPED_TRACE(concat(name, " after ", time));
            auto& group = stage.sceneLayer.add<Group>(place);
            // No control may report an end here: the finger isn't lifted until the control is
            // gone, and the wait that follows would bring out a late timer.
            start(group, [] { ADD_FAILURE() << "A removed control called back"; });
            game.send(Touch{TouchPhase::Began, place});
            game.advance(time);
            // Proves that the control was really busy; otherwise the equality after the removal
            // would say nothing.
            EXPECT_NE(allThatRuns(), before);

            group.removeSelf();
            EXPECT_EQ(allThatRuns(), before);
            // A focus that stayed would keep the rest of this touch from what lies beneath.
            bool isHeard = false;
            auto& beneath = stage.sceneLayer.add<Group>(place);
            beneath.touchArea = Rect::around({}, {20, 20});
            // The assignment also returns true, so the group claims the touch as it notes it.
            beneath.onTouch = [&](const Touch&) { return isHeard = true; };
            game.send(Touch{TouchPhase::Ended, place});
            EXPECT_TRUE(isHeard);
            beneath.removeSelf();
            // Longer than the two seconds of the countdown and of the slow bar, so whatever was
            // left behind has time to call back.
            game.advance(2500);
        }
    }
}
