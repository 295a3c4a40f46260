/*
 * Plays three improvements in one game by pressing buttons: a hero is sacrificed to enhance a
 * monster, twin cards are merged, and a hero is evolved. The steps note what a screen promises or
 * what the player holds, then compare that with the closing scene and with `mainPlayer`. They run
 * in a fixed order on the same player, so each starts from what the one before has left. At the
 * end the holdings are written to a string, a second game is built on the same world, and its
 * holdings must give the same string.
 */
#include "Improving.h"
#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "features/cards/CardView.h"
#include "features/navigation/CardScenes.h"

// The sample player makes his cards stronger in every way, by buttons alone, and starts the game again.

namespace {

struct StrongerCards : testing::TestWithParam<const char*> {
    // Must stand above `game`, which is built from it. It also keeps the shared world alive for
    // the second game.
    const TestGame::Options options{.scene = CardsParams::scenePath, .language = GetParam()};
    std::optional<TestGame> game{options};

    void choose(const UserCard& card, const char* action)
    {
        game->tap(scrollToCard(game->get<CardList>("cardList"), card.id)->id);
        game->advance(600);
        game->tap(action);
    }

    // A failed ASSERT leaves just this helper and the caller runs on. ASSERT_NO_FATAL_FAILURE in
    // the test then stops it before the next improvement.
    void agreeTo(const char* button, const char* title)
    {
        game->tap(button);
        ASSERT_TRUE(showsAlert(*game, title));
        closeAlert(*game);
    }

    // Gives the power on that card at the end.
    std::string watch(const char* card)
    {
        EXPECT_TRUE(game->advanceUntil([this] { return game->shows("continueLabel"); }));
        // Read before the tap, which leads back to the cards.
        const std::string power = game->get<CardView>(card).power->label->text();
        tapStage(*game);
        EXPECT_EQ(scenes.currentPath(), CardsParams::scenePath);
        return power;
    }

    std::int64_t figure(const char* name) const { return game->get<ZNNumberLabelView>(name).value(); }

    void sacrificeAHero()
    {
        const UserCard monster = ownedCard("CherryE", 1);
        const UserCard hero = ownedCard("Xebelus", 5);
        choose(monster, "Enhance");
        tapSacrifice(*game, hero.id);
        // Worked out from the preview, before anything is spent: a monster of 100 with an increase
        // of 20 must end at 120.
        const std::int64_t power = monster.power + figure("powerIncrease");
        const std::int64_t gold = mainPlayer.gold - figure("cost");

        // The first try is refused, so the game has to show the failure and let the same button
        // work the second time.
        game->answer(API_EnhanceCard, standin::Refusal{ErrorCode::Inconsistency});
        agreeTo("enhanceButton", "Alert");
        ASSERT_TRUE(showsAlert(*game, "Card Enhance"));
        closeAlert(*game);
        agreeTo("enhanceButton", "Alert");

        EXPECT_EQ(watch("enhancedCard"), Language.mediumAmount(power));
        EXPECT_EQ(mainPlayer.card(monster.id)->power, power);
        EXPECT_EQ(mainPlayer.gold, gold);
        EXPECT_FALSE(mainPlayer.card(hero.id));
    }

    void mergeTheLemons()
    {
        const std::int64_t gold = mainPlayer.gold;
        choose(ownedCard("Lemon", 2), "Evolve");
        tapTwin(*game, 0);
        tapTwin(*game, 1);
        const std::string power = game->text("newPower");
        const std::string cost = game->text("cost");
        game->tap("evolveButton");

        EXPECT_EQ(watch("evolvedCard"), power);
        EXPECT_EQ(Language.amount(ownedCard("Lemon", 3).power), power);
        EXPECT_EQ(Language.amount(gold - mainPlayer.gold), cost);
        EXPECT_FALSE(mainPlayer.haveCardWithId(kindOf("Lemon", 2).id));
    }

    void evolveAHero()
    {
        const std::int64_t nectar = mainPlayer.nectar;
        choose(ownedCard("Zadovavo", 3), "Evolve");
        agreeTo("fillOutButton", "Instant Filling Out");
        ASSERT_TRUE(game->advanceUntil([this] { return game->canReach("evolveButton"); }));
        game->tap("evolveButton");

        const std::string power = watch("evolvedCard");
        EXPECT_EQ(Language.amount(ownedCard("Zadovavo", 4).power), power);
        // The active hero is kept by the id of its kind, so it must be the fourth level's id after
        // the evolving.
        EXPECT_EQ(mainPlayer.activeHeroID, kindOf("Zadovavo", 4).id);
        EXPECT_LT(mainPlayer.nectar, nectar);
    }

    static std::string holdings()
    {
        Json all{{"gold", mainPlayer.gold},
                 {"nectar", mainPlayer.nectar},
                 {"cards", Json::from(mainPlayer.cards)},
                 {"heroes", Json::from(mainPlayer.heroSet)},
                 {"activeHero", mainPlayer.activeHeroID}};
        // An item that nobody wears is written as 0, so it counts in the comparison too.
        for (const auto& [id, item] : mainPlayer.heroItems)
            all.set(concat("wearer", id), item.assignedHeroID.value_or(0));
        return all.dump();
    }
};

} // namespace

TEST_P(StrongerCards, EndAsPreviewedAndStaySoAfterARestart)
{
    ASSERT_NO_FATAL_FAILURE(sacrificeAHero());
    ASSERT_NO_FATAL_FAILURE(mergeTheLemons());
    ASSERT_NO_FATAL_FAILURE(evolveAHero());
    game->advance(1000);
    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
    const std::string shown = holdings();

    // `emplace` ends the old game before it builds the new one. Without a scene no player is
    // loaded in advance, so `start` has to bring him back from what the world has kept.
    game.emplace(TestGame::Options{.language = GetParam(), .world = options.world});
    game->start();
    ASSERT_TRUE(comesHome(*game));
    EXPECT_EQ(holdings(), shown);
}

// The language also ends the test's name, where GoogleTest takes only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Languages, StrongerCards, testing::Values("fa", "en"),
                         [](const auto& info) { return info.param; });
