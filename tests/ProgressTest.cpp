/*
 * Checks the bar, the ring and the round timer by advancing the game's clock and reading what is
 * drawn. The Bar tests turn the edges of a fill into text such as "0-50". The Round tests read how
 * much of an image is wiped in, and count how often the callback has run. Many of them interrupt
 * an animation or a countdown, since a leftover one would move the display or call back a second
 * time.
 */
#include "core/Language.h"
#include "tests/TestGame.h"
#include "ui/CircleTimer.h"
#include "ui/ZNCircularProgressBarView.h"
#include "ui/ZNProgressBarView.h"

#include <gtest/gtest.h>

namespace {

class Bar : public testing::Test {
protected:
    // Its fill has one point for each percent.
    static ZNProgressBarView& make(ZNProgressBarView::Options options = {})
    {
        // With a length of 104 around the point 50, a full bar reads 0-100, so the edges can be
        // read as percents.
        options.size = options.isVertical ? Size{15, 104} : Size{104, 15};
        options.id = "bar";
        return stage.sceneLayer.add<ZNProgressBarView>(options.isVertical ? Point{0, 50} : Point{50, 0}, options);
    }

    // Where a part begins and ends on the screen.
    std::string span(const std::string& part) const
    {
        // An empty fill would otherwise round to something like "0-0".
        const Rect box = game.get("bar." + part).contentBounds();
        return box.width < 0.01 ? "none" : concat(std::lround(box.left()), '-', std::lround(box.right()));
    }

    TestGame game;
};

class Round : public testing::Test {
protected:
    Action count()
    {
        return [this] { ++calls; };
    }

    double slice() const { return game.get<Image>("timer.slice").wipe; }

    TestGame game;
    int calls = 0;
    // Comes last because members are built in the order of their declaration, and this one needs
    // the stage of a running game.
    CircleTimer& timer =
        stage.sceneLayer.add<CircleTimer>({}, {.counter = 3, .nextRoundFunction = count(), .id = "timer"});
};

} // namespace

TEST_F(Bar, StaysWithinItsGroove)
{
    // 1 of 5 is 20 percent, 150 of 100 stops at the end, and a negative value or a maximum of 0
    // leaves the bar empty. The value given at the start and the one set later must agree.
    const struct {
        double value;
        double maxValue;
        const char* filled;
    } cases[] = {{50, 100, "0-50"}, {1, 5, "0-20"}, {150, 100, "0-100"}, {-5, 100, "none"}, {3, 0, "none"}};
    for (const auto& [value, maxValue, filled] : cases) {
        auto& bar = make({.initialValue = value, .maxValue = maxValue});
        EXPECT_EQ(span("filled"), filled);
        bar.setValue(value, Pace::AtOnce);
        EXPECT_EQ(span("filled"), filled);
    }
}

TEST_F(Bar, FillsFromTheRightInPersianAndUpwardsWhenItStands)
{
    Language.setLanguagePrefrence("fa");
    make({.initialValue = 30});
    EXPECT_EQ(span("filled"), "70-100");

    // Coordinates grow downwards, so 30 percent from the foot of the bar lies between 70 and 100.
    make({.initialValue = 30, .isVertical = true});
    EXPECT_NEAR(game.get("bar.filled").contentBounds().top(), 70, 1e-6);
    EXPECT_NEAR(game.get("bar.filled").contentBounds().bottom(), 100, 1e-6);
}

TEST_F(Bar, TheLatestValueWinsOverOneThatIsUnderWay)
{
    auto& bar = make();
    std::string heard;
    bar.setValue(90, Pace::Animated, 900, [&] { heard += "first"; });
    game.advance(300);
    bar.setValue(10, Pace::Animated, 200, [&] { heard += "second"; });
    // By now 1300 ms have passed, more than the 900 of the first change. Its callback stays silent
    // because the second change has replaced it.
    game.advance(1000);
    EXPECT_EQ(span("filled"), "0-10");
    EXPECT_EQ(heard, "second");
}

TEST_F(Bar, AnIncrementPastTheEndBeginsAgain)
{
    // From 80, an increment of 20 just fills the bar and keeps the old part. With 30 it comes to
    // 110, so the old part goes and 10 is left in the new round. What is left over from 500 stops
    // at 100.
    const struct {
        double increment;
        const char* filled;
        const char* increased;
    } cases[] = {{5, "0-80", "80-85"}, {20, "0-80", "80-100"}, {30, "none", "0-10"}, {500, "none", "0-100"}};
    for (const auto& [increment, filled, increased] : cases) {
        for (const Pace pace : {Pace::AtOnce, Pace::Animated}) {
            make({.initialValue = 80}).increaseBar(increment, pace);
            game.advance(pace == Pace::Animated ? 3000 : 0);
            EXPECT_EQ(span("filled"), filled) << increment;
            EXPECT_EQ(span("increased"), increased) << increment;
        }
    }
}

TEST_F(Bar, CancellingTheTagStopsALevelUpWhereItStands)
{
    make({.initialValue = 80}).increaseBar(30);
    // The new part is halfway from 80 to 100 here. Left alone, it would go on into the next round
    // and end at 0-10.
    game.advance(750);
    stage.cancel(ZNProgressBarView::tag);
    game.advance(3000);
    EXPECT_EQ(span("filled"), "0-80");
    EXPECT_EQ(span("increased"), "80-90");
}

TEST_F(Round, TheRingMovesOneAFrameAndCallsBackAfterAnimatedChangesOnly)
{
    auto& ring = stage.sceneLayer.add<ZNCircularProgressBarView>({}, {.id = "ring"});
    const auto& fill = game.get<Image>("ring.fill");
    // The ring counts up to 110 although its fill stops at 1, so the callback comes in the frame
    // after the 110th.
    ring.setValue(110, Pace::Animated, count());
    game.advance(110 * Stage::frameTime);
    EXPECT_EQ(calls, 0);
    game.advance(Stage::frameTime);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(fill.wipe, 1);

    // The callback given earlier is kept and runs for this change too.
    ring.setValue(50);
    game.advance(2000);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(fill.wipe, 0.5);

    ring.setValue(100);
    // Takes the place of the animation towards 100, so neither of the two calls back.
    ring.setValue(-10, Pace::AtOnce);
    game.advance(2000);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(fill.wipe, 0);
}

TEST_F(Round, TheCoinCountsDownAndCallsBackOnce)
{
    timer.startCoinTimer();
    // Half a second puts the checks midway between two ticks.
    game.advance(500);
    for (const char* number : {"3", "2", "1"}) {
        EXPECT_EQ(game.text("timer"), number);
        EXPECT_EQ(calls, 0);
        game.advance(1000);
    }
    EXPECT_EQ(calls, 1);

    // An ended round can't be brought back to life by the battle's pause.
    timer.pauseCoinTimer();
    timer.resumeCoinTimer();
    game.advance(3000);
    EXPECT_EQ(game.text("timer"), "0");
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(timer.state(), CircleTimer::State::Ended);
}

TEST_F(Round, APauseKeepsTheRestOfTheSecond)
{
    timer.startCoinTimer();
    game.advance(400);
    timer.pauseCoinTimer();
    game.advance(5000);
    timer.resumeCoinTimer();
    // 400 ms before the pause and 550 after it make 950, just short of a tick. The next 100
    // complete it.
    game.advance(550);
    EXPECT_EQ(timer.counter, 3);
    game.advance(100);
    EXPECT_EQ(timer.counter, 2);

    timer.pauseCoinTimer();
    timer.stopCoinTimer(true);
    // A stopped timer must not resume, or the callback would run a second time.
    timer.resumeCoinTimer();
    game.advance(5000);
    EXPECT_EQ(calls, 1);
}

TEST_F(Round, TheCoinGoesOnFromWhatItsOwnerWrites)
{
    timer.counter = 250;
    timer.startCoinTimer();
    // A second start must not add a second tick. After one second the coin reads 199, so 250 was
    // more than it takes.
    timer.startCoinTimer();
    game.advance(1500);
    EXPECT_EQ(game.text("timer"), "199");

    timer.counter = 0;
    game.advance(1000);
    EXPECT_EQ(game.text("timer"), "0");
    EXPECT_EQ(calls, 1);

    // With nothing left to count, a start calls back at once.
    timer.startCoinTimer();
    EXPECT_EQ(calls, 2);
}

TEST_F(Round, ThePieSweepsBothWaysInItsTime)
{
    // A quarter and three quarters both take 1600 ms, and 0.9 takes 1900. The sweep is complete 50
    // ms before the end, while the pie is still settling back to its width of 34.
    for (const auto& [fraction, time] : {std::pair{0.25, 1600}, {0.75, 1600}, {0.9, 1900}}) {
        timer.startPieTimer(fraction);
        EXPECT_EQ(slice(), 0);
        game.advance(time - 50);
        EXPECT_EQ(slice(), fraction);
        EXPECT_GT(timer.width(), 34);
        game.advance(50);
        EXPECT_EQ(timer.width(), 34);
    }
    timer.resetPieTimer(0.9);
    EXPECT_EQ(slice(), 0.9);
    game.advance(1900);
    EXPECT_EQ(slice(), 0);
}

TEST_F(Round, ACancelledSweepLeavesThePieAtItsOwnSize)
{
    timer.startPieTimer(0.4, Pace::Animated, "quest_trans");
    game.advance(500);
    // The slice stays where it was, but the pie, which is swollen during a sweep, must still
    // return to 34.
    stage.cancel("quest_trans");
    const double reached = slice();
    game.advance(2000);
    EXPECT_EQ(slice(), reached);
    EXPECT_EQ(timer.width(), 34);
}
