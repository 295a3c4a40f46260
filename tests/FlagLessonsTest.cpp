/*
 * Plays the tutorial lessons on the home screen and follows them through the settings, where the
 * active lesson, its state and a finished flag for each are kept. A lesson is started by a check
 * or directly, moves on when the player opens a screen or presses a button, and ends by setting
 * its flag. The tests look at the state between these steps, and at how lessons behave when they
 * are interrupted, ended twice or reset.
 */
#include "core/Language.h"
#include "data/BaseAchievements.h"
#include "features/navigation/HomeScenes.h"
#include "features/tutorial/RetiredLessons.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialManager2.h"
#include "features/tutorial/TutorialOverlays.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

constexpr char endpoint[] = "player/registerachievement";

// The state belongs to whichever lesson is active, as there is only one such setting for all of
// them.
std::string state()
{
    return settings[Setting::activeTutorialState].text();
}

// Anybody on the home screen, who has had neither the lesson on live battles nor that on the profile.
class FlagLessons : public testing::Test {
protected:
    // The flags are reset by hand because the game may start with the lessons done. The
    // achievements go too, so that finishing a lesson can earn its own anew.
    FlagLessons()
    {
        for (const char* name : {"liveBattle", "profile"})
            settings.saveSetting(concat(name, "TutorialFinished"), false);
        mainPlayer.achievements.clear();
    }

    // Taps a corner of the screen, away from any button, with time before and after for the
    // greeting to come and go.
    void leaveMentor()
    {
        game.advance(2000);
        game.tapAt({20, 20});
        game.advance(2000);
    }

    // Takes the key of a text, not the text itself.
    void press(const char* label)
    {
        game.tap(Language[label]);
        game.advance(300);
    }

    TestGame game{"Scenes.Home"};
};

} // namespace

TEST_F(FlagLessons, LiveBattlesAreTaughtFromTheirLevelOnEvenIfTheGreetingIsCutShort)
{
    // Level 8 is the last without the lesson, 9 the first with it.
    mainPlayer.level = 8;
    TutorialManager::checkForTutorial("Home");
    EXPECT_FALSE(TutorialManager::isRunning("liveBattle"));

    mainPlayer.level = 9;
    TutorialManager::checkForTutorial("Home");
    game.advance(1000);
    // Takes the greeting away before the player has answered it. The lesson must start again at
    // the next check, and the second check right after must not disturb it.
    ZNDialogView::removeCurrentDialog();
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
    TutorialManager::checkForTutorial("Home");
    TutorialManager::checkForTutorial("Home");
    leaveMentor();
    EXPECT_EQ(scenes.currentPath(), "Scenes.Battle");
    EXPECT_EQ(state(), "liveBattleState1");
}

TEST_F(FlagLessons, TheEndOfOneLessonLeavesAnotherRunning)
{
    TutorialManager::startTutorialWithInitialState("profile", "showProfile");
    TutorialManager::finishedTutorial("liveBattle");
    // Lets the first ending go through before the second, which must then send nothing more: one
    // request is expected in all.
    game.advance(200);
    TutorialManager::finishedTutorial("liveBattle");
    game.advance(200);
    EXPECT_TRUE(TutorialManager::isRunning("profile"));
    EXPECT_EQ(state(), "showProfile");
    EXPECT_TRUE(settings[Setting::liveBattleIsOn].boolean());
    EXPECT_EQ(std::ranges::count_if(game.requests(endpoint),
                                    [](const Json& body) {
                                        return body["achievement_id"].integer() == AchievementId::LiveBattleTutorial;
                                    }),
              1);
}

TEST_F(FlagLessons, NobodyLosesHisLiveBattlesForWantOfTheLesson)
{
    struct Case {
        // The first three are what the player comes with, the last is what unlockLiveBattles must
        // make of it.
        int level;
        bool isRunning;
        bool isFinished;
        bool isOn;
    };
    // These players are past the end of the script.
    for (const Case& test : {Case{8, false, false, false},
                             {8, false, true, true},
                             {9, false, false, true},
                             {9, true, false, false},
                             {10, true, false, true}}) {
        // Below level 9 only a finished lesson switches live battles on. At 9 they are on unless
        // the lesson is still running, and at 10 they are on even then.
        mainPlayer.level = test.level;
        settings.setSettingForKey("liveBattleTutorialFinished", test.isFinished);
        settings.setSettingForKey(Setting::activeTutorial, test.isRunning ? Json("liveBattle") : Json());
        TutorialManager::unlockLiveBattles();
        EXPECT_EQ(settings[Setting::liveBattleIsOn].boolean(), test.isOn) << test.level;
    }
}

TEST_F(FlagLessons, ANewPlayerIsToldOfTheGameAndShownHisCards)
{
    RetiredLessons::startNewPlayerTutorial();
    // While a message is up, the button for the cards is out of reach. Only the third Continue
    // frees it.
    for (const char* text : {"Tutorial intro text", "Game aim", "Game mechanics"}) {
        EXPECT_EQ(game.text("tutorialMessage"), Language[text]);
        EXPECT_FALSE(game.canReach("cards"));
        press("Continue");
    }
    EXPECT_FALSE(game.shows("tutorialBox"));
    game.tap("cards");
    game.advance(500);
    EXPECT_EQ(scenes.currentPath(), "Scenes.Cards");
    EXPECT_EQ(state(), "goBackHome");
    // Coming home is the last step, so the lesson is finished without another press.
    scenes.gotoScene(HomeParams{});
    game.advance(500);
    EXPECT_TRUE(TutorialManager::isFinished("start"));
    EXPECT_FALSE(TutorialManager::isRunning("start"));
}

TEST_F(FlagLessons, TheMineLeadsToTheBankAndThereTheLessonEnds)
{
    TutorialManager::startTutorialWithInitialState("mine", "showcaseMine");
    // Opening the screen is enough to move the lesson from the mine to the bank.
    scenes.gotoScene(LaborParams{});
    game.advance(500);
    EXPECT_EQ(state(), "showcaseBank");
    game.tap(Language["Bank"]);
    game.advance(2500);
    press("Done");
    EXPECT_TRUE(TutorialManager::isFinished("mine"));
    EXPECT_FALSE(game.shows("tutorialBox"));
}

TEST_F(FlagLessons, AReloadLeavesNoBoxBehind)
{
    int presses = 0;
    const auto count = [&] { ++presses; };
    VerticalOverlayView::open({.title = "first", .text = "text", .button1Text = "one"});
    // Without an action the button is left out, so there is no "two" to be seen.
    HorizontalOverlayView::open({.message = "no button without an action", .buttonText = "two"});
    EXPECT_FALSE(game.shows("two"));
    EXPECT_FALSE(game.canReach("cards"));
    // Both boxes are open at this point, and one reset must remove them and free the buttons
    // beneath.
    TutorialManager2.resetTutorialState();
    game.advance(100);
    EXPECT_TRUE(game.canReach("cards"));

    // A box closes itself after its button's action, without a reset.
    VerticalOverlayView::open({.text = "text", .button1Text = "one", .button2Text = "two", .button2Action = count});
    game.tap("two");
    game.advance(100);
    EXPECT_EQ(presses, 1);
    EXPECT_TRUE(game.canReach("cards"));
}
