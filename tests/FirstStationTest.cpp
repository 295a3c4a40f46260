// The whole road of a fight, from the start of the game and by its buttons alone.
#include "server/Account.h"
#include "tests/Questing.h"

namespace {

// Runs once for each language, since buttons and verdicts are compared with that language's texts.
class FirstStation : public testing::TestWithParam<std::string> {
protected:
    // Expects the quest to be open already and leaves by gotoButton, so that the next one can
    // follow.
    void winQuest(int quest)
    {
        SCOPED_TRACE(quest);
        const bool isBoss = quest == 10;
        // Tasks pay out during a fight too, but the label shows only what the fight brought. If
        // gold goes from 100 to 190 and 60 of that is from tasks, the label must say +30.
        const std::int64_t gold = mainPlayer.gold - goldFromTasks();
        ASSERT_EQ(game.shows("bossBattleAlert"), isBoss);
        // Asked anew for each quest, because the cards and their power change on the way.
        const std::vector<int> cards = freeCardsByPower();
        fightWith(game, {cards[0], cards[1]}, isBoss);
        ASSERT_EQ(game.text("verdict"), Language["Victory"]);
        EXPECT_EQ(game.text("subtitle"),
                  isBoss ? Language["Boss beaten"] : Language.localizedString("Quest done", {{"num", quest}}));
        EXPECT_EQ(game.text("goldLabel"), "+" + Language.amount(mainPlayer.gold - goldFromTasks() - gold));
        press(game, "gotoButton");
    }

    TestGame game{{.language = GetParam()}};
};

} // namespace

TEST_P(FirstStation, ANewPlayerWinsItAndThenLosesAQuestHeShouldNotHaveTried)
{
    game.start();
    ASSERT_TRUE(comesHome(game));
    const int firstLevel = mainPlayer.level;
    const std::size_t firstCards = mainPlayer.cards.size();

    for (const char* door : {"quest", "world1", "station1"})
        press(game, door);
    // An ASSERT inside winQuest leaves only winQuest. The wrapper stops the test as well, instead
    // of fighting on from the wrong screen.
    for (int quest = 1; quest <= 10; ++quest)
        ASSERT_NO_FATAL_FAILURE(winQuest(quest));
    EXPECT_TRUE(game.advanceUntil([&] { return game.shows("station1.star") && game.shows("station2.plate"); }));
    EXPECT_GT(mainPlayer.level, firstLevel);
    EXPECT_GT(mainPlayer.cards.size(), firstCards);

    const std::int64_t gold = mainPlayer.gold;
    press(game, "station2");
    // The last in order of power goes alone, so that the fight is lost.
    ASSERT_NO_FATAL_FAILURE(fightWith(game, {freeCardsByPower().back()}, true));
    EXPECT_FALSE(game.get("attacker0.card").parent()->alpha > 0) << "his card still stands";
    EXPECT_EQ(game.text("verdict"), Language["Defeat"]);
    EXPECT_EQ(std::ranges::count(game.sounds(), "Audio/GV-win.wav"), 10);
    EXPECT_EQ(std::ranges::count(game.sounds(), "Audio/GV-lose.wav"), 1);

    press(game, "homeButton");
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
    // The lost quest counts as the eleventh but brings and costs no gold, and client and server
    // must agree on both.
    EXPECT_EQ(std::tuple(mainPlayer.totalQuests, mainPlayer.gold), std::tuple(11, gold));
    EXPECT_EQ(std::pair(game.account().totalQuests, game.account().gold), std::pair(11, gold));
    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
}

INSTANTIATE_TEST_SUITE_P(Language, FirstStation, testing::Values("en", "fa"),
                         [](const auto& language) { return language.param; });
