/*
 * Plays the quest map scene through taps, back presses and passing time, and checks which stars,
 * locks, chests and plates it shows for a given quest count. A test sets the count and opens the
 * scene with openAt, lets the animations run with advance or advanceUntil, then reads the scene
 * through having and pie. The globals mainPlayer and questManager feed the scene, so they are set
 * before it opens.
 */
#include "features/battle/QuestManager.h"
#include "model/Player.h"
#include "scene/Image.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

constexpr auto mapPath = WorldMapParams::scenePath;

class QuestMap : public testing::Test {
protected:
    void openAt(int quest, WorldMapParams params = {})
    {
        mainPlayer.totalQuests = quest;
        game.open(mapPath, params);
    }

    double pie() const { return game.get<Image>("pie.slice").wipe; }

    // Of those numbered from 1 that show this part.
    std::vector<int> having(const char* kind, const char* part) const
    {
        std::vector<int> numbers;
        // The same bound serves the worlds, which end at a lower number; the numbers past their
        // end just do not show.
        for (int number = 1; number <= Quests::numberOfSubWorlds; ++number)
            if (game.shows(concat(kind, number, ".", part)))
                numbers.push_back(number);
        return numbers;
    }

    TestGame game{{.player = TestGame::Who::Fresh}};
};

TEST_F(QuestMap, LeadsFromTheOverviewToTheDeckOnlyByTheCurrentWorldAndStation)
{
    openAt(25);
    EXPECT_EQ(having("world", "lock"), (std::vector{2, 3}));
    game.tap("world2");
    game.advance(2000);
    EXPECT_FALSE(game.shows("branch"));

    const Point world = game.get("world1").localToContent();
    // The point is taken beforehand, as the second tap falls while the world is already opening.
    // It must not build a second branch, hence the child count of 1 below.
    game.tapAt(world);
    game.tapAt(world);
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("station1.star"); }));
    EXPECT_FALSE(game.shows("station2.star") || game.shows("world1"));
    game.advance(3000);
    EXPECT_EQ(game.get<Group>("branch").parent()->childCount(), 1);
    EXPECT_EQ(having("station", "star"), (std::vector{1, 2}));
    EXPECT_EQ(having("station", "gold"), std::vector{2});
    EXPECT_EQ(having("station", "chest"), (std::vector{5, 8, 11}));
    EXPECT_EQ(having("station", "lock").front(), 4);
    // 25 = 2 * 10 + 5 is the fifth quest of station 3, so four of ten are done.
    EXPECT_DOUBLE_EQ(pie(), 0.4);
    EXPECT_EQ(game.text("station3.plate"), "5 of 10");

    game.tap("station2");
    game.tap("station4");
    EXPECT_EQ(scenes.currentPath(), mapPath);
    game.tap("station3");
    EXPECT_EQ(scenes.currentPath(), ChooseDeckParams::scenePath);
}

TEST_F(QuestMap, StaysInTheWorldUntilItsButtonLeadsOut)
{
    openAt(1);
    game.tap("world1");
    game.advance(300);
    game.pressBack();
    game.advance(3000);

    mainPlayer.improveQuestMap = false;
    // The stations show without a tap on the world: neither the back press during the opening nor
    // the reopening has led out.
    openAt(10);
    EXPECT_EQ(game.text("station1.plate"), "Boss!");
    EXPECT_DOUBLE_EQ(pie(), 0.9);
    EXPECT_FALSE(game.shows("villain") || game.shows("station2.chest"));

    game.tap("toWorlds");
    game.advance(300);
    EXPECT_TRUE(game.shows("world1") && !game.shows("branch"));
    EXPECT_EQ(questManager.mapState, 0);
}

TEST_F(QuestMap, ShowsWhatABossQuestHasChanged)
{
    questManager.mapState = 1;
    // 21 is the count after boss 20 is won, so station 2 gets its star first and station 3 then
    // loses its lock.
    openAt(21, {.isNextSubWorld = true});
    EXPECT_EQ(having("station", "star"), std::vector{1});
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("station2.star"); }));
    EXPECT_TRUE(game.shows("station3.lock"));
    game.advance(1500);
    EXPECT_FALSE(game.shows("station3.lock") || game.shows("pie"));

    // A lost boss 30 falls back to 21 as well; here the pie starts at nine tenths and drains.
    openAt(21, {.isBackSubWorld = true});
    EXPECT_DOUBLE_EQ(pie(), 0.9);
    game.advance(2500);
    EXPECT_DOUBLE_EQ(pie(), 0);
    EXPECT_EQ(game.text("station3.plate"), "1 of 10");

    // No station lies before the first.
    openAt(1, {.isNextSubWorld = true});
    game.advance(1500);
    EXPECT_EQ(game.text("station1.plate"), "1 of 10");
}

TEST_F(QuestMap, UnlocksANewWorldOnlyOnce)
{
    openAt(261);
    EXPECT_TRUE(having("world", "star").empty());
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("world2.star"); }));
    EXPECT_EQ(having("world", "lock"), std::vector{3});
    game.advance(2000);
    EXPECT_TRUE(having("world", "lock").empty());

    openAt(261);
    EXPECT_EQ(having("world", "star"), (std::vector{1, 2}));
    EXPECT_TRUE(having("world", "lock").empty());
    game.tap("world3");
    game.advance(3000);
    // Seeing station13 proves that the stations have come in, so the chests are not merely late.
    EXPECT_TRUE(game.shows("station13") && having("station", "chest").empty());
}

} // namespace
