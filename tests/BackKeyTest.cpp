/*
 * Checks who answers the back key when alerts, mentors, overlays and screens lie above each other.
 * The game starts at home, where a key that nobody takes sets platform.wantsExit, so that flag
 * shows whether a press got through. reachesHome() reads the flag and clears it; a press that gets
 * through anywhere else fails the test at its end. Actions write into one string, which shows both
 * what was called and in which order.
 */
#include "core/BackKey.h"
#include "core/CommonScenes.h"
#include "core/Dialogs.h"
#include "features/battle/BattleOutComeView2.h"
#include "features/battle/FightScenes.h"
#include "features/rewards/LevelUpView.h"
#include "model/Player.h"
#include "tests/TestGame.h"
#include "tests/TutorialPlace.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/EffectsManager.h"
#include "ui/ZNDialogView.h"

#include <gtest/gtest.h>

namespace {

// At home, where a key that gets through ends the game.
class BackKeyAtHome : public testing::Test {
protected:
    // Runs after each test, while the game still exists. An exit that a test expects has to be
    // taken with reachesHome(), or it is counted as a failure here.
    ~BackKeyAtHome() override { EXPECT_FALSE(platform.wantsExit); }

    // And waits for whatever is leaving.
    void back()
    {
        game.pressBack();
        game.advance(1500);
    }

    bool reachesHome()
    {
        game.pressBack();
        return std::exchange(platform.wantsExit, false);
    }

    Action note(const char* what)
    {
        return [this, what] { heard += what; };
    }

    ZNDialogView& openMentor(ZNDialogView::Options options = {})
    {
        options.mentorImage = "Tutorial/GV-Olive.png";
        options.mentorWidth = options.mentorHeight = 100;
        // Two texts, so that the first press turns the page and the second sends the mentor away.
        options.texts = {"one", "two"};
        options.callBackFunction = note("left");
        ZNDialogView& mentor = ZNDialogView::open(options);
        game.advance(500);
        return mentor;
    }

    TestGame game{HomeParams::scenePath};
    std::string heard;
};

TEST_F(BackKeyAtHome, NoLetterIsTheKey)
{
    game.press({"n"});
    EXPECT_FALSE(platform.wantsExit);
    EXPECT_TRUE(reachesHome());
}

TEST_F(BackKeyAtHome, TakesOffOneLayerAtATime)
{
    BattleOutComeView2::open({.outcome = true});
    // He would wait for the alert.
    openMentor();
    showSimpleDialog({.title = "Shop", .text = "Shop", .action = note(" ok")});

    // The mentor is first in line although the alert was opened after him: two presses for his
    // texts, one for the alert's only button, one for the outcome, and the fifth reaches home.
    back();
    EXPECT_EQ(game.text("dialogText"), "two");
    back();
    EXPECT_EQ(heard, "left");
    EXPECT_TRUE(scenes.overlay());
    back();
    EXPECT_EQ(heard, "left ok");
    EXPECT_TRUE(!scenes.overlay() && game.shows("outcome"));
    back();
    EXPECT_FALSE(game.shows("outcome") || platform.wantsExit);
    EXPECT_TRUE(reachesHome());
}

TEST_F(BackKeyAtHome, RestsWhileThePlayerHasToWait)
{
    ActivityIndicatorView::Hold busy;
    Life step;
    // The first action of a pair starts a wait and the second ends it. The alert opened in between
    // is the probe: the key must leave it alone during the wait and close it afterwards.
    const std::pair<Action, Action> waits[] = {
        {[&] { busy = activityIndicator.hold(); }, [&] { busy = {}; }},
        {[] { EffectsManager.disableTouch(); }, [] { EffectsManager.enableTouch(); }},
        {LevelUpView::show, [&] { game.advance(1500); }},
        {[&] { openMentor({.isBackInteractive = true}); }, ZNDialogView::removeCurrentDialog},
        {[&] { backKey.switchOff(step); }, [&] { step.end(); }},
    };
    for (const auto& wait : waits) {
        // The index comes from the element's address, so the loop has to go by reference.
        SCOPED_TRACE(&wait - waits);
        wait.first();
        showSimpleDialog("Shop", "Shop");
        back();
        EXPECT_TRUE(scenes.overlay());
        wait.second();
        game.advance(200);
        back();
        EXPECT_FALSE(scenes.overlay());
    }
}

TEST_F(BackKeyAtHome, PressesAnAlertsOnlyButtonAndNeverChoosesForThePlayer)
{
    // onBack goes before the buttons. Without it a single button is pressed, while of two buttons
    // neither is, and the alert just closes. A tutorial's alert stays and does nothing.
    const struct {
        AlertParams alert;
        const char* heard;
        bool stays = false;
    } cases[] = {
        {{.action = note("first")}, "first"},
        {{.action = note("first"), .onBack = note("back")}, "back"},
        {{.action = note("first"), .buttonText2 = "No", .action2 = note("second")}, ""},
        {{.action = note("first"), .buttonText2 = "No", .action2 = note("second"), .onBack = note("back")}, "back"},
        {{.action = note("first"), .isTutorial = true}, "", true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        scenes.showOverlay(each.alert);
        game.advance(300);
        // Neither a second press nor a finger that was already on the button acts on an alert that is leaving.
        const Point button = game.get("Done Button").localToContent();
        game.send(Touch{TouchPhase::Began, button});
        game.pressBack();
        // The alert that stays would rightly take a finished touch as a press of its button, so
        // there the touch is cancelled.
        game.send(Touch{each.stays ? TouchPhase::Cancelled : TouchPhase::Ended, button});
        back();
        EXPECT_EQ(std::exchange(heard, {}), each.heard);
        EXPECT_EQ(scenes.overlay() != nullptr, each.stays);
    }
}

// Also for somebody who is still in his first lessons.
TEST_F(BackKeyAtHome, LeavesAScreenWheneverItsArrowWould)
{
    mainPlayer.level = 3;
    placeAtStep(1615);
    for (const char* path : {"Scenes.ChooseDeck", "Scenes.MessagesScene"}) {
        game.open(path);
        TutorialManager2.resetTutorialState();
        // Without an arrow within reach the key would have nothing to match, and the test would
        // prove nothing.
        ASSERT_TRUE(game.canReach("back")) << path;
        game.pressBack();
        game.advance(500);
        EXPECT_NE(scenes.currentPath(), path);
    }
}

TEST_F(BackKeyAtHome, GetsThroughNoOverlay)
{
    // The overlay that asks for a first name doesn't stay for a player who has one.
    mainPlayer.name = "NEWBIE7";
    // Goes through the scene table, so an overlay added there is tested too.
    for (const SceneRow& row : scenes.table()) {
        if (row.kind != SceneRow::Kind::Overlay)
            continue;
        scenes.showOverlay(row.path, row.sampleParams());
        game.advance(300);
        // Otherwise a focused text field could take the key in place of the overlay.
        stage.input.setKeyboardFocus(nullptr);
        EXPECT_FALSE(reachesHome()) << row.path;
    }
}

TEST_F(BackKeyAtHome, IsTheReplaysAgainWhenTheOutcomeHasClosedAboveIt)
{
    const Action ways[] = {
        [&] { game.tap("homeButton"); },
        [&] { game.pressBack(); },
        [&] {
            game.tap("gotoButton");
            game.advance(300);
            game.tap("Done Button");
            game.tap("Close");
        },
    };
    // A lesson that is to go on elsewhere keeps the player where he is.
    mainPlayer.level = 1;
    placeAtStep(1005);
    mainPlayer.wonBattleNum = 9;
    for (const Action& close : ways) {
        SCOPED_TRACE(&close - ways);
        game.open(BattleAnimationParams::scenePath,
                  BattleAnimationParams{Operation{.operationType = OperationType::battle, .outcome = true}});
        game.tapAt({5, 5});
        game.tapAt({5, 5});
        close();
        game.advance(600);
        EXPECT_FALSE(game.shows("outcome") || scenes.overlay());
        // The key must go to the replay again and not through it to the exit, whichever way the
        // outcome was closed.
        EXPECT_FALSE(reachesHome());
        EXPECT_EQ(scenes.currentPath(), BattleAnimationParams::scenePath);
    }
}

} // namespace
