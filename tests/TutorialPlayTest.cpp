#include "server/Account.h"
#include "tests/Learner.h"

#include <gtest/gtest.h>

// From an empty device through all lessons, as one who only follows. Levels that take long are granted.
TEST(TutorialPlay, WhoeverFollowsTheFingerComesToTheEnd)
{
    for (const std::string language : {"en", "fa"}) {
        TestGame game({.language = language});
        game.server().welcome(standin::Newcomers::Beginners);
        game.start();
        Learner learner(game);
        const auto reaches = [&](int step) {
            const bool hasCome = learner.playUntil([step] { return TutorialManager2.tutorialId >= step; });
            EXPECT_TRUE(hasCome) << "stuck on the way to " << step << '\n'
                                 << learner.diary.substr(learner.diary.size() -
                                                         std::min<size_t>(learner.diary.size(), 20000))
                                 << game.tree();
            return hasCome;
        };
        for (const int lesson : {1000, 1100, 1200, 1300, 1400, 1500, 1550, 1600, 1610, 1700})
            ASSERT_TRUE(reaches(lesson));
    }
}
