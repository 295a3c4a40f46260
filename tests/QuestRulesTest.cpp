/*
 * Checks the arithmetic of quests and fights by calling the rules directly, with no game running.
 * strengthOf builds a deck from sample cards and plays it by the catalogue and the combo table,
 * and combosOf reduces the result to ids that can be compared.
 */
#include "core/Tuning.h"
#include "rules/Quests.h"
#include "server/Catalogue.h"

#include <gtest/gtest.h>

namespace {

const Tuning tuning;

// Cards by their kind and power; their ids count from 1.
Fights::Strength strengthOf(const std::vector<CardCombo::Sample>& cards, Fights::Deck deck)
{
    for (const auto& card : cards)
        deck.cards.push_back({int(deck.cards.size()) + 1, card.base_card_id, card.power, card.power});
    return Fights::strength(tuning, standin::catalogue(), standin::comboTable(), deck);
}

std::vector<int> combosOf(const Fights::Strength& strength)
{
    std::vector<int> ids;
    for (const Fights::PlayedCombo& combo : strength.combos)
        ids.push_back(combo.id);
    // The order in which combos are played does not matter here, but one played twice would still
    // show twice.
    std::ranges::sort(ids);
    return ids;
}

TEST(QuestRules, CountGivesThePlaceOnTheMap)
{
    // Places count from 1: for 130, (130 - 1) / 10 = 12 stations lie behind, which gives station
    // 13, place 10. Past 390 the map starts over, and counts below 1 give the first place.
    const std::pair<int, Quests::MapPosition> cases[] = {{0, {1, 1, 1}},     {1, {1, 1, 1}},     {10, {1, 1, 10}},
                                                         {11, {1, 2, 1}},    {130, {1, 13, 10}}, {131, {2, 1, 1}},
                                                         {390, {3, 13, 10}}, {391, {1, 1, 1}},   {-5, {1, 1, 1}}};
    for (const auto& [quest, position] : cases)
        EXPECT_EQ(Quests::findPlayerQuestMapInfo(quest), position) << quest;
}

TEST(QuestRules, PowerFollowsTheCounterAndDoublesForBosses)
{
    // The last row is a boss: 104 is twice the 52 of an ordinary quest at counter 100. Between
    // levels 79 and 80 the growth changes, so the same counter gives 52 and then 68.
    const struct {
        int quest, level, q, power;
    } cases[] = {{1, 1, 0, 35},   {1, 1, 1, 35},   {15, 1, 10, 36},  {1, 79, 100, 52},   {1, 79, 1000, 263},
                 {1, 80, 62, 40}, {1, 80, 63, 41}, {1, 80, 100, 68}, {1, 80, 1000, 819}, {20, 5, 100, 104}};
    for (const auto& each : cases)
        EXPECT_EQ(Quests::power(tuning, each.quest, each.level, each.q), each.power) << each.level << " " << each.q;

    EXPECT_EQ(Fights::scoutCost(tuning, 0), 80);
    EXPECT_EQ(Fights::scoutCost(tuning, 1000), 130);
    EXPECT_EQ(Fights::scoutCost(tuning, 900'000), 20'080);
}

TEST(FightRules, EverySampleOfTheComboListMakesItsCombo)
{
    for (const auto& [id, combo] : standin::comboTable()) {
        const auto strength = strengthOf(combo.sample, {.potion = 50});
        EXPECT_EQ(combosOf(strength), std::vector{id});
        EXPECT_EQ(strength.potionUsed, combo.cost);
        // One potion short, the sample must make no combo at all, not even a cheaper one.
        EXPECT_EQ(combosOf(strengthOf(combo.sample, {.potion = combo.cost - 1})), std::vector<int>()) << id;
    }
}

TEST(FightRules, CombosShareNoCardAndGoByWhatThePotionPays)
{
    constexpr int corn3 = 151, corn4 = 152, fig6 = 182;
    const std::vector<CardCombo::Sample> pairs{{corn3, 1000}, {fig6, 6000}, {corn4, 1000}, {fig6, 6000}};

    const auto both = strengthOf(pairs, {.potion = 2});
    EXPECT_EQ(combosOf(both), (std::vector{1, 2}));
    EXPECT_EQ(both.total, 2 * 1800 + 2 * 12'000);
    // The figs get the only potion, as doubling them gains 12,000 and the corn would gain 1,600.
    EXPECT_EQ(combosOf(strengthOf(pairs, {.potion = 1})), std::vector{2});
    // A third fig finds no partner and counts once: 2 * 12,000 + 6,000. In the next line a
    // difference of 1 in power prevents the combo.
    EXPECT_EQ(strengthOf({{fig6, 6000}, {fig6, 6000}, {fig6, 6000}}, {.potion = 9}).total, 30'000);
    EXPECT_EQ(strengthOf({{fig6, 6000}, {fig6, 6001}}, {.potion = 9}).total, 12'001);
}

TEST(FightRules, TheHeroRaisesTheOthersAfterTheirCombo)
{
    constexpr int fig6 = 182, hero = 615;
    const auto strength =
        strengthOf({{hero, 500}, {fig6, 6000}, {fig6, 6000}}, {.hero{.powerValue = 30}, .potion = 1, .bonusPower = 70});
    ASSERT_EQ(strength.hero.affectedCardsInfo.size(), 2U);
    // The combo lifts each fig from 6,000 to 12,000 and the hero adds another 6,000; powerBenefit
    // sums this over both figs.
    EXPECT_EQ(strength.hero.affectedCardsInfo[0].power, 18'000);
    EXPECT_EQ(strength.hero.powerBenefit, 12'000);
    EXPECT_EQ(strength.total, 500 + 2 * 18'000 + 70);
    EXPECT_LT(Fights::cooldownBenefit(tuning, {.wisdomValue = 5000}, 100), 100);
}

} // namespace
