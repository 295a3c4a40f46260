#include "app/Launcher.h"
#include "features/tutorial/TutorialManager.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "tests/Learner.h"

#include <gtest/gtest.h>

namespace {

// From an empty device through the lessons, as one who only follows.
class TutorialPlay : public testing::TestWithParam<const char*> {
protected:
    TutorialPlay()
    {
        game.server().welcome(standin::Newcomers::Beginners);
        game.start();
    }

    void reach(int step)
    {
        ASSERT_TRUE(learner.playUntil([step] { return TutorialManager2.tutorialId >= step; }))
            << "stuck on the way to " << step << '\n'
            << learner.lastEntries() << game.tree();
    }

    void grantLevel(int level)
    {
        game.setLevel(level);
        launcher.reload();
        ASSERT_TRUE(comesHome(game));
    }

    TestGame game{{.language = GetParam(), .others = standin::Others::Still}};
    Learner learner{game};
};

} // namespace

INSTANTIATE_TEST_SUITE_P(Languages, TutorialPlay, testing::Values("en", "fa"));

TEST_P(TutorialPlay, WhoeverFollowsTheFingerComesToTheEnd)
{
    std::set<std::string> visited;
    scenes.willChange.connect(stage.life, [&](const std::string& scene) { visited.insert(scene); });
    for (const int lesson : {1000, 1100, 1200, 1300, 1400, 1500, 1550, 1600, 1610, 1700})
        ASSERT_NO_FATAL_FAILURE(reach(lesson));
    EXPECT_TRUE(visited.contains("Scenes.Enhance"));
    EXPECT_TRUE(visited.contains("Scenes.Battle"));

    // Levels that take long are granted.
    const std::pair<int, int> lessons[] = {{4, 1800}, {5, 1815},  {6, 2100}, {8, 2200},
                                           {9, 2300}, {12, 2400}, {15, 2500}};
    for (const auto& [level, next] : lessons) {
        ASSERT_NO_FATAL_FAILURE(grantLevel(level));
        ASSERT_NO_FATAL_FAILURE(reach(next));
        if (level == 9)
            ASSERT_TRUE(learner.playUntil([] { return TutorialManager::isFinished("profile"); }))
                << learner.lastEntries() << game.tree();
    }
    ASSERT_NO_FATAL_FAILURE(grantLevel(50));
    ASSERT_NO_FATAL_FAILURE(reach(9999));
    game.advance(1000);
    EXPECT_EQ(game.account().tutorialId, 9999);
    EXPECT_EQ(game.account().heroes.size(), 1U);
}
