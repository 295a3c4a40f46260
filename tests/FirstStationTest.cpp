// The whole road of a fight, from the start of the game and by its buttons alone.
#include "model/CardUtils.h"
#include "model/Player.h"
#include "server/Account.h"
#include "tests/Launch.h"

namespace {

class FirstStation : public testing::TestWithParam<std::string> {
protected:
    // Waits until a finger can reach it.
    void press(const std::string& name)
    {
        ASSERT_TRUE(game.advanceUntil([&] { return game.canReach(name); })) << name << " is out of reach\n"
                                                                            << game.tree();
        game.tap(name);
    }

    // The strongest first.
    static std::vector<int> freeCards()
    {
        auto ids = CardUtils::freeCards(mainPlayer.cards);
        std::ranges::stable_sort(ids, std::greater(), [](int id) { return mainPlayer.card(id)->power; });
        return ids;
    }

    // From the deck screen to the outcome, which he reads for so long that all his cards have rested.
    void fightWith(const std::vector<int>& cardIds, bool watchesReplay)
    {
        for (const int id : cardIds)
            press(concat("card", id));
        press("attack");
        ASSERT_TRUE(game.advanceUntil([&] { return game.shows(watchesReplay ? "continueLabel" : "arena"); }));
        press("arena");
        game.skip(100);
        game.advanceUntil([&] { return !game.shows("levelUp"); });
        game.tapAt(stage.centre());
        game.advance(1000);
    }

    void winQuest(int quest)
    {
        SCOPED_TRACE(quest);
        const bool isBoss = quest == 10;
        const std::int64_t gold = mainPlayer.gold;
        ASSERT_EQ(game.shows("bossBattleAlert"), isBoss);
        const std::vector<int> cards = freeCards();
        fightWith({cards[0], cards[1]}, isBoss);
        ASSERT_EQ(game.text("verdict"), Language["Victory"]);
        EXPECT_EQ(game.text("subtitle"),
                  isBoss ? Language["Boss beaten"] : Language.localizedString("Quest done", {{"num", quest}}));
        EXPECT_EQ(game.text("goldLabel"), "+" + Language.amount(mainPlayer.gold - gold));
        press("gotoButton");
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
        press(door);
    for (int quest = 1; quest <= 10; ++quest)
        ASSERT_NO_FATAL_FAILURE(winQuest(quest));
    EXPECT_TRUE(game.advanceUntil([&] { return game.shows("station1.star") && game.shows("station2.plate"); }));
    EXPECT_GT(mainPlayer.level, firstLevel);
    EXPECT_GT(mainPlayer.cards.size(), firstCards);

    const std::int64_t gold = mainPlayer.gold;
    press("station2");
    ASSERT_NO_FATAL_FAILURE(fightWith({freeCards().back()}, true));
    EXPECT_FALSE(game.get("attacker0.card").parent()->alpha > 0) << "his card still stands";
    EXPECT_EQ(game.text("verdict"), Language["Defeat"]);
    EXPECT_EQ(std::ranges::count(game.sounds(), "Audio/GV-win.wav"), 10);
    EXPECT_EQ(std::ranges::count(game.sounds(), "Audio/GV-lose.wav"), 1);

    press("homeButton");
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
    EXPECT_EQ(std::pair(mainPlayer.totalQuests, mainPlayer.gold), std::pair(11, gold));
    EXPECT_EQ(std::pair(game.account().totalQuests, game.account().gold), std::pair(11, gold));
    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
}

INSTANTIATE_TEST_SUITE_P(Language, FirstStation, testing::Values("en", "fa"),
                         [](const auto& language) { return language.param; });
