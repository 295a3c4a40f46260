/*
 * Tests the mentor's dialog: when its pages turn, who gets the touches, and what remains after it
 * is closed or removed. The fixture writes signals, callbacks and touches that reach the screen
 * behind into one string, so a single comparison checks both what happened and in which order.
 * Tests change the shared options, open a dialog and move the clock to a chosen moment of its
 * animation.
 */
#include "core/Language.h"
#include "tests/TestGame.h"
#include "ui/ZNDialogView.h"

#include <gtest/gtest.h>

namespace {

// A few frames of slack, so that an animation is surely over when a test looks at its result.
constexpr double frames = 3 * Stage::frameTime;
constexpr double appearTime = 300 + frames;
constexpr double turnTime = 1200 + frames;

class Mentor : public testing::Test {
protected:
    Mentor()
    {
        mentorDialogs.dialogShown.connect(stage.life, [this] { heard += "shown "; });
        mentorDialogs.hideDialogWithAnimation.connect(stage.life, [this] { heard += "hides "; });
        // Covers the whole stage below the dialog, so a touch that the dialog doesn't take is
        // heard as "screen ".
        Group& screen = stage.sceneLayer.add<Group>();
        screen.touchArea = Rect::around(stage.centre(), Stage::fullScreen);
        screen.onTap = [this] { heard += "screen "; };
    }

    void touch() { game.tapAt({20, 20}); }

    // Declared before the game and so destroyed after it: a callback during the game's end still
    // finds its string.
    std::string heard;
    TestGame game;
    ZNDialogView::Options options{.mentorImage = "Tutorial/GV-Olive.png",
                                  .mentorWidth = 111,
                                  .mentorHeight = 115,
                                  .texts = {"one", "two"},
                                  .callBackFunction = [this] { heard += "callback "; }};
};

} // namespace

TEST_F(Mentor, TouchesTurnThePagesOnlyWhileOneIsFullyShown)
{
    ZNDialogView::open(options);
    // Too early, as the page is only appearing. It must neither turn the page nor reach the
    // screen, so it leaves no trace in the string.
    touch();
    game.advance(appearTime);
    EXPECT_EQ(game.text("dialogText"), "one");

    touch();
    game.advance(600);
    // In the middle of the turn, 600 after the first touch. A second "hides " below would mean
    // that it had counted.
    touch();
    game.advance(turnTime - 600);
    EXPECT_EQ(game.text("dialogText"), "two");
    EXPECT_EQ(heard, "shown hides ");

    touch();
    touch();
    game.advance(1100);
    EXPECT_EQ(heard, "shown hides hides ");
    // 1100 after the last touch the callback is still due, and at 1200 it has come. From then on
    // touches reach the screen again.
    game.advance(100);
    touch();
    EXPECT_EQ(heard, "shown hides hides callback screen ");
}

TEST_F(Mentor, HeldBackHeLetsTouchesThroughAndAfterwardsNobodyLeavesBeforeHeSpeaks)
{
    options.delay = 2000;
    // In an optional, so that the test can end this Life, and with it the holding back, while the
    // dialog waits.
    auto busy = std::make_optional<Life>();
    mentorDialogs.holdBack(*busy);
    ZNDialogView::open(options);
    game.advance(200);
    touch();
    EXPECT_EQ(heard, "screen ");

    busy.reset();
    game.advance(frames);
    // Nothing new is heard: once he is no longer held back, the dialog takes touches even before
    // its first page shows.
    touch();
    EXPECT_EQ(heard, "screen ");
    game.advance(options.delay);
    EXPECT_EQ(heard, "screen shown ");
}

TEST_F(Mentor, WithAButtonNothingElseTurnsThePage)
{
    options.hasButton = true;
    for (const bool letsThrough : {false, true}) {
        options.isBackInteractive = letsThrough;
        heard.clear();
        ZNDialogView::open(options);
        game.advance(appearTime);
        touch();
        game.tap("gotItButton");
        game.advance(turnTime);
        EXPECT_EQ(game.text("dialogText"), "two");
        // The touch beside the button is either swallowed or let through, but never turns the
        // page. The one "hides " comes from the button.
        EXPECT_EQ(heard, letsThrough ? "shown screen hides " : "shown hides ");
        // Leaves no dialog over for the next round, where the names would otherwise be found
        // twice.
        ZNDialogView::removeCurrentDialog();
    }
}

TEST_F(Mentor, ACompleteDialogCallsBackAtEachPageAndAtItsEnd)
{
    options.isComplete = true;
    ZNDialogView::open(options);
    for (int page = 0; page < 3; ++page) {
        game.advance(turnTime);
        touch();
    }
    // Two pages give three callbacks, one as each page is shown and one at the end. The third
    // touch finds no dialog and falls to the screen.
    EXPECT_EQ(heard, "shown callback hides callback hides callback screen ");
}

TEST_F(Mentor, ClosedAtAnyMomentItShowsNoFurtherPageAndCallsBackOnce)
{
    options.delay = 100;
    // Waiting, sliding in, popping up, shown, and twice in the turn of the page.
    for (const int moment : {0, 150, 250, 500, 850, 1400}) {
        heard.clear();
        const Ref<ZNDialogView> dialog = ZNDialogView::open(options);
        // The new value comes at 600: after the closing for the moments 0 to 500, before it for
        // 850 and 1400. In neither case may "two" appear.
        stage.after(dialog->life, 600, [&] { dialog->setValue("two"); });
        game.advance(moment);
        dialog->hideWithAnimation();
        // A second closing, this time by name, must not lead to a second callback.
        dialog->perform("hideWithAnimation");
        game.advance(1000);
        EXPECT_EQ(game.text("dialogText"), "one") << moment;
        EXPECT_EQ(game.get("balloon").parent()->alpha, 0) << moment;
        game.advance(2000);
        EXPECT_FALSE(dialog) << moment;
        // "callback " has nine characters. Its first occurrence at size() - 9 means that it was
        // heard once, and last of all.
        EXPECT_EQ(heard.find("callback"), heard.size() - 9) << moment << ": " << heard;
    }
}

TEST_F(Mentor, RemovedInTheTurnOfAPageItLeavesNothingBehind)
{
    options.hasButton = true;
    ZNDialogView::open(options);
    game.advance(appearTime);
    game.tap("gotItButton");
    // The touch is begun but not ended, so the button still holds the focus when the dialog goes.
    game.send(Touch{TouchPhase::Began, game.get("gotItButton").contentBounds().centre()});
    ZNDialogView::removeCurrentDialog();
    game.advance(1);
    // None of the counts can be negative, so a sum of 0 means that each is 0.
    EXPECT_EQ(stage.timerCount() + stage.transitionCount() + stage.topLayer.childCount(), 0);
    EXPECT_EQ(stage.input.focus(), nullptr);
    // Long enough for the rest of the turn. Unlike closing, removal makes no callback.
    game.advance(3000);
    EXPECT_EQ(heard, "shown hides ");
}

TEST_F(Mentor, TheCurrentDialogIsTheLastToShowAPageUntilAnyCloses)
{
    options.delay = 200;
    const Ref<ZNDialogView> late = ZNDialogView::open(options);
    options.delay = 1;
    const Ref<ZNDialogView> early = ZNDialogView::open(options);
    game.advance(600);
    ZNDialogView::removeCurrentDialog();
    // The dialog opened first waits 200 and the other only 1, so the first is the last to show its
    // page, and it is the one removed.
    EXPECT_TRUE(early && !late);

    const Ref<ZNDialogView> third = ZNDialogView::open(options);
    game.advance(600);
    early->hideWithAnimation();
    // After early has begun to close there is no current dialog, so third stays although it was
    // the last to show a page.
    ZNDialogView::removeCurrentDialog();
    EXPECT_TRUE(third);
}

TEST_F(Mentor, TutorialDataReachesOperationsByNameAndNothingElse)
{
    options.isBackInteractive = true;
    ZNDialogView& dialog = ZNDialogView::open(options);
    game.advance(appearTime);
    // Not a name that the dialog answers to: it must still be there afterwards to say "hides ".
    dialog.perform("removeSelf");
    touch();
    dialog.perform("hideDialogWithTouch");
    touch();
    dialog.perform("hideWithAnimation");
    game.advance(turnTime);
    // The first 19 characters are exactly these three words. What is heard between them and the
    // final callback is left open.
    EXPECT_EQ(heard.substr(0, 19), "shown screen hides ");
    EXPECT_TRUE(heard.ends_with("callback "));
}

TEST_F(Mentor, EvenAVeryLongPageStaysOnTheScreenAndInItsBalloon)
{
    options.texts = {Language["tipText1"] + Language["tipText2"] + Language["tipText3"] + Language["tipText4"]};
    options.hasButton = true;
    options.mode = ZNDialogView::Mode::semi;
    // Two opposite corners are enough, as the rectangles are not rotated.
    const auto holds = [](const Rect& outer, const Rect& inner) {
        return outer.contains({inner.left(), inner.top()}) && outer.contains({inner.right(), inner.bottom()});
    };
    for (const auto side : {ZNDialogView::Side::left, ZNDialogView::Side::right}) {
        options.mentorAlignment = side;
        ZNDialogView::open(options);
        game.advance(appearTime);
        const Rect balloon = game.get("balloon").contentBounds();
        EXPECT_TRUE(holds({0, 0, stage.width(), stage.height()}, balloon));
        EXPECT_TRUE(holds(balloon, game.get("dialogText").contentBounds()));
        EXPECT_TRUE(holds(balloon, game.get("gotItButton").contentBounds()));
        ZNDialogView::removeCurrentDialog();
    }
}
