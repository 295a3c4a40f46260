/*
 * Checks the rules for cards by worked numbers: prices and powers, the orders in which cards are
 * listed, the power of a player and the benefit of workers. Price rules mostly get their cards and
 * a default Tuning as arguments. The orders and powers read mainPlayer, which own fills with a
 * handful of cards. Tests that look up kinds by fruit start a TestGame first, because the
 * catalogue comes with it.
 */
#include "OwnedCards.h"
#include "TestGame.h"
#include "core/Tuning.h"
#include "model/CardUtils.h"
#include "rules/CardPrices.h"

#include <gtest/gtest.h>

namespace {

using Ids = std::vector<int>;

const Tuning tuning;

CardWithPower fresh(const BaseCard& kind)
{
    return {kind, kind.power};
}

// The tests fill this by position: {5, 0, true} is a ready hero with a power of 5, {99, 0, false,
// true} a fruit at work.
struct Given {
    std::int64_t power = 0;
    Seconds resting = 0;
    bool isHero = false;
    bool isAtWork = false;
};

// Makes them the player's only cards, with ids from 1.
Ids own(const std::vector<Given>& cards)
{
    // Heroes made here share one kind, so two such cards stand for the same hero. The lookup needs
    // a running game.
    const int heroId = kindOf("Xakhmi", 1).id;
    mainPlayer.heroSet = {{heroId, {.id = heroId}}};
    mainPlayer.cards.clear();
    Ids ids;
    for (const Given& given : cards) {
        const int id = ids.emplace_back(int(ids.size()) + 1);
        mainPlayer.cards[id] = {.id = id,
                                .baseId = given.isHero ? heroId : kindOf("Apple", 1).id,
                                .power = given.power,
                                .cooldownRemainingTime = given.resting,
                                .cardUsedForBuilding = given.isAtWork};
    }
    return ids;
}

} // namespace

TEST(CardPrices, CoolOffsGetDearerAfterEveryFiveOfADay)
{
    const BaseCard fruit{.cooldown = 500};
    const BaseCard crystal{.cooldown = 36'900, .veteran_level = 1};
    // A fruit pays a quarter of the seconds left, rounded up: 13 gives 4. The price grows by its
    // base amount with every five bought, so 100 seconds cost 25, then 50 from the fifth on and
    // 100 from the fifteenth. A crystal pays for its whole cooldown, however little is left:
    // 36'900 / 40 = 922.5, so 923. Rounding comes last, which makes it 1845 and not 1846 after
    // five. The factor halves the crystal's price but not the fruit's.
    const struct {
        const BaseCard& card;
        Seconds remaining;
        double factor;
        int bought;
        std::int64_t price;
    } cases[] = {
        {fruit, 1, 1, 0, 1},       {fruit, 13, 1, 0, 4},     {fruit, 100, 0.5, 4, 25}, {fruit, 100, 1, 5, 50},
        {fruit, 100, 1, 14, 75},   {fruit, 100, 1, 15, 100}, {crystal, 1, 1, 0, 923},  {crystal, 36'900, 1, 0, 923},
        {crystal, 1, 0.5, 0, 462}, {crystal, 1, 1, 5, 1845},
    };
    for (const auto& [card, remaining, factor, bought, price] : cases)
        EXPECT_EQ(CardPrices::coolOff(tuning, card, remaining, factor, bought), price) << remaining << " " << bought;
}

TEST(CardPrices, OfEnhancing)
{
    TestGame game;
    const BaseCard& almond = kindOf("Almond", 1);
    const BaseCard crystal{.virtualRarity = 64, .veteran_level = 2};
    EXPECT_DOUBLE_EQ(CardPrices::enhancement(tuning, {fresh(almond), fresh(kindOf("Apple", 2))}), 130);
    EXPECT_EQ(CardPowers::enhancement(tuning, almond, {{almond, 15}, {almond, 15}}), 5);
    // A crystal card gives more, and takes less.
    EXPECT_EQ(CardPowers::enhancement(tuning, almond, {{crystal, 10}}), 5);
    EXPECT_EQ(CardPowers::enhancement(tuning, crystal, {{almond, 1010}}), 80);

    const BaseCard monster{.virtualRarity = 1, .powerLimit = 100'000};
    // The price falls as the power nears the limit, but not to nothing: 89'999 short costs 2199,
    // and 1 short still costs 100. Likewise a single potion costs a whole nectar.
    EXPECT_EQ(CardPrices::enhancementInNectar(tuning, {monster, 10'001}, 500), 2199);
    EXPECT_EQ(CardPrices::enhancementInNectar(tuning, {monster, 99'999}, 500), 100);
    EXPECT_EQ(CardPrices::potionInNectar(tuning, 250), 19);
    EXPECT_EQ(CardPrices::potionInNectar(tuning, 1), 1);
}

TEST(CardPrices, OfEvolving)
{
    TestGame game;
    const auto price = [](const BaseCard& kind, int count = 2) {
        return CardPrices::evolution(tuning, Card.catalogue(), kind, std::vector(count, fresh(kind)));
    };
    const auto cost = [](const char* fruit, int level) { return CardPrices::cost(tuning, kindOf(fruit, level)); };
    EXPECT_EQ(price(kindOf("Almond", 1)), 400);
    // No price without a second card, nor at level 7, which has no next level.
    EXPECT_EQ(price(kindOf("Almond", 1), 1), 0);
    EXPECT_EQ(price(kindOf("Almond", 7)), 0);
    // Four cards are worth 200 more than the next.
    EXPECT_EQ(price(kindOf("Almond", 1), 4), 400);
    // Where the next card is worth more, the price starts from its cost less that of the cards
    // given up.
    EXPECT_EQ(price(kindOf("CherryE", 4)), cost("CherryE", 5) - 2 * cost("CherryE", 4));
    EXPECT_EQ(price(kindOf("CherryE", 5)), 400'000'000);
    const BaseCard& crystal = kindOf("Dragon", 2);
    // With a level of 0 the expected price below would be 0 and the check would say nothing about
    // crystals.
    ASSERT_GT(crystal.veteran_level, 0);
    EXPECT_EQ(price(crystal), (cost("Dragon", 3) - 2 * cost("Dragon", 2)) * 2 * crystal.veteran_level);

    const BaseCard& almond = kindOf("Almond", 1);
    const BaseCard& next = kindOf("Almond", 2);
    // What the cards have gained above their kind's power is carried over: 7 + 30 = 37. The sum is
    // cut off at the limit of the new kind, as the 5000 shows.
    EXPECT_EQ(CardPowers::evolution(tuning, next, {{almond, almond.power + 7}, {almond, almond.power + 30}}),
              next.power + 37);
    EXPECT_EQ(CardPowers::evolution(tuning, next, {{almond, 5000}}), next.powerLimit);
}

TEST(CardOrders, PutHeroesFirstOnceTheyAreUnlocked)
{
    TestGame game;
    // The ids follow the order here, so 2 and 5 are heroes. Card 4 is at work and missing from
    // both sorted lists, though it is the strongest; card 3 rests and is still listed.
    own({{10}, {5, 0, true}, {30, 500}, {99, 0, false, true}, {7, 0, true}});
    mainPlayer.level = 1;
    EXPECT_EQ(CardUtils::sortCardsWithPower(mainPlayer.cards), (Ids{3, 1, 5, 2}));
    // This order puts heroes first even at level 1, and drops 77, which the player does not own.
    EXPECT_EQ(CardUtils::sortCardKeysWithHeroesFirst({1, 2, 77}), (Ids{2, 1}));
    mainPlayer.level = 2;
    EXPECT_EQ(CardUtils::sortCardsWithPower(mainPlayer.cards), (Ids{5, 2, 3, 1}));
}

TEST(CardOrders, CountNearlyReadyCardsAsReady)
{
    TestGame game;
    // Nine seconds of rest count as ready, ten do not. So 4, 2 and 1 come first, with the hero in
    // front, and then 6, 3 and 5 by power alone: a resting hero has no precedence.
    EXPECT_EQ(
        CardUtils::sortCardKeysWithCooldown(own({{10}, {20, 9}, {90, 10}, {1, 0, true}, {2, 10, true}, {95, 900}})),
        (Ids{4, 2, 1, 6, 3, 5}));
    // Here the weakest come first, ready cards still before resting ones. Card 2 needs 5 more
    // seconds and counts as ready, as there is just one other ready card.
    EXPECT_EQ(CardUtils::reverseSortCardKeysWithCooldown(own({{30}, {20, 5}, {2, 10}, {1, 99, true}})),
              (Ids{2, 1, 4, 3}));
    // Not where two others are.
    EXPECT_EQ(CardUtils::reverseSortCardKeysWithCooldown(own({{30}, {20, 5}, {25}})), (Ids{3, 1, 2}));
}

TEST(CardOrders, FoldIntoTwoRows)
{
    // The first half, with the odd card, makes the upper row; the rest runs backwards below it.
    // Five cards give 1, 2, 3 above 5, 4, so the last stands under the first.
    const std::array<Ids, 3> cases[] = {
        {{{}, {}, {}}},
        {{{1}, {1}, {}}},
        {{{1, 2, 3, 4, 5}, {1, 2, 3}, {5, 4}}},
        {{{1, 2, 3, 4, 5, 6}, {1, 2, 3}, {6, 5, 4}}},
    };
    for (const auto& [ids, upper, lower] : cases) {
        EXPECT_EQ(CardUtils::splitIntoRows(ids).upper, upper);
        EXPECT_EQ(CardUtils::splitIntoRows(ids).lower, lower);
    }
}

TEST(PlayerPower, CountsFreeCardsAndTheTribesBuildings)
{
    TestGame game;
    // Powers of two tell from a sum which cards are in it. The attack takes the four strongest: 32
    // + 16 + 8 + 4 = 60, or 16 + 8 + 4 + 2 = 30 without the resting one. The defence of 31 is the
    // sum of the five that are ready. The two at work add nothing yet.
    own({{1}, {2}, {4}, {8}, {16}, {32, 60}, {1000, 0, false, true}, {3000, 0, false, true}});
    EXPECT_EQ(Card.maxAttackPowerOfPlayer(mainPlayer), 60);
    EXPECT_EQ(Card.currentMaxPowerOfPlayer(mainPlayer), 30);
    EXPECT_EQ(Card.maxDefensePowerOfPlayer(mainPlayer), 31);

    auto& buildings = mainPlayer.tribe.emplace(Tribe{.id = 1}).buildings;
    buildings.offense = {.buildingType = BuildingType::offensive, .level = 4, .assignedCards = {7}};
    buildings.defense = {.buildingType = BuildingType::defensive, .level = 9, .assignedCards = {8}};
    // Makes sure that the level shows after rounding down: 60 * 1.02 is already 61.
    ASSERT_GT(buildings.offense.benefitFromLevel(), 1.02);
    // The level multiplies the cards, and a tenth of the worker's power is added afterwards: 1000
    // gives 100 here, 3000 gives 300 for the defence.
    EXPECT_EQ(Card.maxAttackPowerOfPlayer(mainPlayer), int(60 * buildings.offense.benefitFromLevel()) + 100);
    EXPECT_EQ(Card.maxDefensePowerOfPlayer(mainPlayer), int(31 * buildings.defense.benefitFromLevel()) + 300);
    // The workers' share is there even without a card.
    EXPECT_EQ(Card.powerOfCards({}), 100);
}

TEST(Workers, AreRaisedByEachHeroAmongThemOnce)
{
    TestGame game;
    own({{1000}, {600}, {200, 0, true}, {200, 0, true}});
    const BaseCard& hero = kindOf("Xakhmi", 1);
    const Building mine{BuildingType::gold};
    const Building attack{BuildingType::offensive};
    EXPECT_EQ(mine.benefitFromAssignedCards(), 0);
    // Three times 1000 to the power of 0.7 is 377.7, cut to 377. The offensive building takes a
    // tenth instead.
    EXPECT_EQ(mine.benefitWithAssignedCards({1}), 377);
    EXPECT_EQ(attack.benefitWithAssignedCards({1}), 100);
    // The three workers also add up to 1000, so the difference from the first sums is the hero's
    // doing. Two of them are cards of the same hero, and its attribute enters once.
    EXPECT_EQ(mine.benefitWithAssignedCards({2, 3, 4}),
              int(3 * std::pow(1000 * (1 + hero.blessingAttribute * 0.04 / 3), 0.7)));
    EXPECT_NEAR(attack.benefitWithAssignedCards({2, 3, 4}), 100 * (1 + hero.powerAttribute * 0.05 / 3), 1);
}
