/*
 * Compares the built-in card catalogue with known rows and with rules that hold from one level to
 * the next, then checks the prices that follow from a card's power limit. The tests reach a hero's
 * card by working out its id from fruit and level, and judge growth by the ratio of two
 * neighbouring power limits. Other cards are looked up by id or by walking from a fruit's lowest
 * level along its evolutions.
 */
#include "core/Tuning.h"
#include "data/BaseCards.h"
#include "rules/CardPrices.h"

#include <gtest/gtest.h>

namespace {

// The four ids must stay consecutive, because hero() uses the distance from the first to find a
// block of cards.
constexpr int xakhmi = 145;
constexpr int xebelus = 146;
constexpr int zadovavo = 147;
constexpr int sibilu = 148;

class CatalogueTest : public testing::Test {
protected:
    const BaseCard& card(int id) const { return catalogue.baseCards.at(id); }
    // Each hero has a block of 100 ids, one for each level, and the first block starts at 415.
    // Xebelus at level 38 is 415 + 100 * 1 + 38 - 1 = 552. A level outside 1 to 100 leaves the
    // hero's block.
    const BaseCard& hero(int fruitId, int level) const { return card(415 + 100 * (fruitId - xakhmi) + level - 1); }
    // The factor by which the power limit has grown on reaching this level.
    double growth(int fruitId, int level) const
    {
        // Needs a level of at least 2: for Xebelus at level 1, the level below would be id 514,
        // which is Xakhmi's level 100. The conversion to double keeps the fraction, which a
        // division of whole numbers would drop.
        return double(hero(fruitId, level).powerLimit) / double(hero(fruitId, level - 1).powerLimit);
    }

    // Each test has a copy of its own, so it may replace the cards without disturbing the others.
    Catalogue catalogue = Catalogue::builtIn();
};

} // namespace

TEST_F(CatalogueTest, EveryFruitEvolvesThroughAllItsLevelsAndNoCardIsLeftOver)
{
    size_t visited = 0;
    for (const auto& [fruitId, fruit] : catalogue.fruits) {
        SCOPED_TRACE(fruit.name);
        EXPECT_FALSE(catalogue.baseCardFromFruitAndLevel(fruitId, fruit.minLevel - 1));
        const BaseCard* card = catalogue.baseCardFromFruitAndLevel(fruitId, fruit.minLevel);
        ASSERT_TRUE(card);
        // The first card is counted on entry and each successor as the walk moves on to it. When
        // nothing follows, card is still the last one, and its rarity must be the fruit's highest
        // level.
        for (++visited; const BaseCard* next = catalogue.evolvesTo(*card); card = next, ++visited) {
            EXPECT_GT(next->power, card->power) << next->name;
            EXPECT_GT(next->powerLimit, card->powerLimit) << next->name;
            EXPECT_GT(next->virtualRarity, card->virtualRarity) << next->name;
            EXPECT_GT(next->cooldown, card->cooldown) << next->name;
        }
        EXPECT_EQ(card->rarity, fruit.maxLevel);
    }
    EXPECT_EQ(catalogue.fruits.size(), 49u);
    // The walks must meet as many cards as the catalogue holds; a card outside every chain would
    // make the two counts differ.
    EXPECT_EQ(visited, 690u);
    EXPECT_EQ(catalogue.baseCards.size(), 690u);
    // These ids lie at the edges of gaps. From 100 to 824 there are 725 ids, and without the 35
    // from 345 to 379 there remain 690, which agrees with the count above.
    for (const int id : {99, 345, 379, 825})
        EXPECT_FALSE(findRow(catalogue.baseCards, id)) << id;
}

TEST_F(CatalogueTest, CardsHaveTheServersIdsAndNumbers)
{
    const struct {
        int id;
        const char* image;
        std::int64_t power;
        std::int64_t powerLimit;
        int cooldown;
        double virtualRarity;
        // Rows that give no seventh value expect 0.
        int veteranLevel = 0;
    } rows[] = {
        {100, "Almond lvl1", 15, 135, 15, 0.93},
        {110, "Apple lvl4", 862, 4995, 285, 4},
        {309, "Watermelon lvl7", 22269, 171945, 2520, 7},
        {313, "CherryE lvl2", 700000, 4141845, 5760, 9.7},
        {323, "KiwiC lvl5", 2171, 16290, 360, 5},
        {336, "MushroomE lvl3", 2400000, 13456980, 6300, 10.7},
        {340, "OrangeE lvl5", 38000000, 200000000, 7200, 12.99},
        {815, "BlackberryE lvl6", 61750000, 325000000, 7350, 13.4},
        {400, "Caqui lvl7", 217593942, 700000000, 41400, 14.5, 1},
        {820, "Caqui lvl8", 682721599, 1700000000, 42300, 15.08, 1},
        {821, "Dragon lvl8", 652431226, 1700000000, 42300, 15.08, 1},
        {822, "Pumpkin lvl8", 647145508, 1700000000, 42300, 15.08, 1},
        {823, "Star lvl8", 670283574, 1700000000, 42300, 15.08, 1},
        {415, "Xakhmi lvl1", 55, 558, 60, 2.14},
        {467, "Xakhmi lvl53", 12025275, 120252752, 3721, 12.56},
        {514, "Xakhmi lvl100", 144361799, 1450000000, 11664, 14.67},
        {552, "Xebelus lvl38", 3642241, 36422414, 2660, 11.54},
        {555, "Xebelus lvl41", 4878131, 48781311, 2870, 11.79},
        {556, "Xebelus lvl42", 5353132, 53531323, 2916, 11.87},
        {614, "Xebelus lvl100", 162299730, 1600000000, 13608, 14.76},
        {689, "Zadovavo lvl75", 46281190, 462811906, 5740, 13.7},
        {813, "Sibilu lvl99", 167810999, 1678109996, 11449, 14.8},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.id);
        EXPECT_EQ(card(row.id).image, row.image);
        EXPECT_EQ(card(row.id).power, row.power);
        EXPECT_EQ(card(row.id).powerLimit, row.powerLimit);
        EXPECT_EQ(card(row.id).cooldown, row.cooldown);
        // The comparison has no tolerance, so the catalogue must hold the very double that the
        // literal gives.
        EXPECT_EQ(card(row.id).virtualRarity, row.virtualRarity);
        EXPECT_EQ(card(row.id).veteran_level, row.veteranLevel);
    }
}

TEST_F(CatalogueTest, HeroAttributesAndPotionFollowTheLevel)
{
    const std::array<int, 6> rows[] = {
        // hero, level, power, wisdom, blessing, potion
        {xakhmi, 1, 18, 11, 13, 50},           {xakhmi, 53, 159, 70, 75, 26500},  {xakhmi, 60, 177, 78, 83, 33400},
        {xebelus, 5, 23, 16, 26, 1550},        {xebelus, 50, 99, 74, 148, 23800}, {zadovavo, 1, 9, 21, 9, 50},
        {zadovavo, 100, 118, 288, 128, 88250}, {sibilu, 43, 98, 98, 98, 18400},   {sibilu, 44, 100, 100, 100, 18800},
    };
    for (const auto& row : rows) {
        const BaseCard& card = hero(row[0], row[1]);
        // Fruit and level are compared along with the attributes, which also proves that hero()
        // has found the right card. Comparing whole arrays shows all six values when one of them
        // is wrong.
        EXPECT_EQ(row, (std::array{card.fruitId, card.rarity, card.powerAttribute, card.wisdomAttribute,
                                   card.blessingAttribute, card.potion_limit}));
    }
    EXPECT_EQ(hero(xebelus, 7).heroType, HeroType::Blessing);
    EXPECT_EQ(hero(xebelus, 7).hero_type, 3);
}

TEST_F(CatalogueTest, HeroPowerGrowsEverMoreSlowly)
{
    for (const int fruitId : {xakhmi, xebelus, zadovavo, sibilu}) {
        // Level 100 is left out because its limit is not ten times its power: Xakhmi has 144361799
        // and 1450000000 there.
        for (int level = 1; level <= 99; ++level) {
            const BaseCard& card = hero(fruitId, level);
            EXPECT_EQ(card.power, card.powerLimit / 10) << card.name;
            // Card 552, Xebelus at level 38, has 11.54, while the formula gives just over 11.545
            // and so rounds to 11.55. An ordinary case is Xakhmi at level 1: 558 / 45 = 12.4,
            // whose logarithm to the base 3.249 is about 2.137, rounded to 2.14.
            if (card.id != 552) {
                EXPECT_EQ(card.virtualRarity,
                          std::round(100 * std::log(card.powerLimit / 45.0) / std::log(3.249)) / 100)
                    << card.name;
            }
            // Growth at level 2 has no earlier growth to be compared with, since that would need a
            // level 0. Xakhmi is excluded because his growth sometimes rises again, as the next
            // test shows.
            if (level > 2 && fruitId != xakhmi) {
                EXPECT_LT(growth(fruitId, level), growth(fruitId, level - 1)) << card.name;
            }
        }
        EXPECT_NEAR(growth(fruitId, 99), fruitId == xakhmi ? 1.042 : 1.041, 0.0005);
    }
}

TEST_F(CatalogueTest, XakhmisGrowthDipsWhereHisPowerAttributeTakesASmallStep)
{
    std::vector<int> dips;
    // A dip is a level that grows by a smaller factor than the level after it. The loop ends at 98
    // because it looks one level ahead and level 100 follows another rule. The dips found are 3 or
    // 4 levels apart.
    for (int level = 53; level < 99; ++level)
        if (growth(xakhmi, level) < growth(xakhmi, level + 1))
            dips.push_back(level);
    EXPECT_EQ(dips, (std::vector{54, 57, 60, 64, 67, 70, 74, 77, 80, 84, 87, 90, 94, 97}));
}

TEST_F(CatalogueTest, ACardWhoseFruitIsUnknownIsKeptButCannotEvolve)
{
    catalogue.setBaseCards(
        {{900, {.id = 900, .fruitId = 500, .rarity = 1}}, {901, {.id = 901, .fruitId = 500, .rarity = 2}}});
    // By its numbers card 901 would be the next level of 900, yet without a known fruit there is
    // no evolution, and the category falls back to Regular.
    EXPECT_FALSE(catalogue.evolvesTo(card(900)));
    EXPECT_EQ(catalogue.categoryOf(card(900)), FruitCategory::Regular);
}

TEST(CardPrices, RoundDownAndNeverOverflow)
{
    Tuning tuning;
    // With the default tuning the cost is 20/9 of the limit, rounded down: 134 gives 297.8 and so
    // 297. The L in the first pair makes every cost a long, since the last one is too large for a
    // 32-bit int.
    for (const auto& [limit, cost] : {std::pair{134, 297L}, {135, 300}, {450, 1000}, {1'750'000'000, 3'888'888'888}})
        EXPECT_EQ(CardPrices::cost(tuning, {.powerLimit = limit}), cost);
    EXPECT_EQ(CardPrices::costForRarity(3), 3400);
    // A card's own limit comes first. Without one, the limit follows from the rarity, and the 1530
    // for rarity 3 costs 1530 * 20 / 9 = 3400, the same as costForRarity(3).
    EXPECT_EQ(CardPrices::enhancementLimit(tuning, {.rarity = 3, .powerLimit = 77}), 77);
    EXPECT_EQ(CardPrices::enhancementLimit(tuning, {.rarity = 3}), 1530);
    EXPECT_EQ(CardPrices::enhancementLimit(tuning, {.rarity = 100}), 1'450'000'000);

    tuning.Card_MaxEnhanceModifier = 0;
    // A modifier of 0 must neither break the calculation nor make a card with a limit free.
    EXPECT_GT(CardPrices::cost(tuning, {.powerLimit = 135}), 0);
    EXPECT_EQ(CardPrices::cost(tuning, {.powerLimit = 0}), 0);
}
