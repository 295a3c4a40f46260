/*
 * The tests follow the profile lesson from the home screen to its end, and once with choices
 * refused. The fixture makes the lesson due, starts it and taps its way to the social screen, so
 * each test begins at the greeting. From there the tests compare the message in the lesson's box
 * after each step and check which buttons can be reached.
 */
#include "core/CommonScenes.h"
#include "core/Language.h"
#include "data/BaseAchievements.h"
#include "features/tutorial/TutorialManager.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "tests/ProfileSteps.h"

#include <gtest/gtest.h>

namespace {

class ProfileLessonTest : public testing::Test {
protected:
    ProfileLessonTest()
    {
        // With the battle lesson finished and the achievement for the profile lesson taken away,
        // the profile lesson is the one due. Both must be done before the check that starts it.
        settings.saveSetting("liveBattleTutorialFinished", true);
        mainPlayer.achievements.erase(AchievementId::ProfileTutorial);
        TutorialManager::checkForTutorial("Home");
        game.advance(1000);
        game.tap("levelButton");
        game.advance(3000);
    }

    bool says(const char* key) const
    {
        // The box is looked for first, since its text can be read only while it is shown.
        return game.shows("tutorialMessage") && game.text("tutorialMessage") == Language[key];
    }

    // Opens the picker, chooses, and waits for the answer.
    void pick(const char* opener, const char* choice)
    {
        push(game, opener);
        push(game, choice);
        push(game, "accept");
        game.advance(500);
    }

    TestGame game{"Scenes.Home"};
};

} // namespace

TEST_F(ProfileLessonTest, LeadsFromTheHomeScreenThroughAvatarMoodAndPrivateDetails)
{
    EXPECT_EQ(scenes.currentPath(), "Scenes.SocialScene");
    EXPECT_TRUE(says("Profile Greetings"));
    // The back key must not end the greeting, so the OK button is still there to push.
    game.pressBack();
    push(game, "OK");

    EXPECT_TRUE(says("ProfileStep2"));
    // The step lets him reach the avatar but not the mood.
    EXPECT_FALSE(game.canReach("Mood"));
    push(game, "avatar");
    EXPECT_FALSE(says("ProfileStep2"));
    // Closing the picker once without a choice brings the same step back.
    push(game, "close");
    EXPECT_TRUE(says("ProfileStep2")) << "he hasn't chosen";
    pick("avatar", "avatar1");

    EXPECT_TRUE(says("ProfileStep3"));
    pick("Mood", "choice1");

    EXPECT_FALSE(game.shows("tutorialMessage"));
    // The lesson is still running though no message is shown, and the back key must not leave the
    // page.
    game.pressBack();
    movePane(game);
    EXPECT_TRUE(says("Private Descriptions"));
    EXPECT_TRUE(TutorialManager::isRunning("profile"));
    push(game, "OK");
    EXPECT_TRUE(TutorialManager::isFinished("profile"));
    EXPECT_TRUE(mainPlayer.achievements.contains(AchievementId::ProfileTutorial));
    EXPECT_FALSE(game.shows("spotlight"));
    game.pressBack();
    game.advance(500);
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    EXPECT_FALSE(game.shows("spotlight"));
}

TEST_F(ProfileLessonTest, ARefusedChoiceHoldsNobodyUp)
{
    push(game, "OK");
    // The step is shown again after the first refusal. After the second the lesson goes on to the
    // mood.
    for (int attempt = 0; attempt < 2; ++attempt) {
        EXPECT_TRUE(says("ProfileStep2"));
        push(game, "avatar");
        push(game, "close");
    }
    EXPECT_TRUE(says("ProfileStep3"));
    // Leaving takes the lesson's box away, and it goes on at the next visit.
    scenes.gotoScene(HomeParams{});
    game.advance(500);
    EXPECT_FALSE(game.shows("tutorialMessage"));
    // The new visit takes up the lesson at the step where it was left, not at the greeting.
    game.tap("levelButton");
    game.advance(500);
    EXPECT_TRUE(says("ProfileStep3"));
}
