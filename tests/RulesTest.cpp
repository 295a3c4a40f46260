/*
 * Checks the arithmetic of levels, cooldowns, boosts, buildings, heroes and deposits by calling
 * the rule functions directly, without starting a game. The tables come from a default Tuning and
 * the time is handed in as a number, so results depend on the arguments alone. Most expectations
 * sit on an edge: the last point before a level, the second a boost ends, or a level beyond the
 * tables.
 */
#include "core/Tuning.h"
#include "rules/Boosts.h"
#include "rules/Buildings.h"
#include "rules/Cooldowns.h"
#include "rules/Levels.h"

#include <gtest/gtest.h>

using enum BuildingType;

TEST(Rules, LevelsFollowTheCurve)
{
    const Tuning tuning;
    // The points are totals from the start, not amounts per level: with 8 a player is at level 2,
    // and with 9 at level 3.
    for (const auto& [level, xp] : {std::pair(1, 2), {2, 9}, {3, 26}, {4, 55}, {5, 101}, {10, 652}}) {
        EXPECT_EQ(Levels::xpForNextLevel(tuning, level), xp);
        EXPECT_EQ(Levels::levelForXP(tuning, xp - 1), level);
        EXPECT_EQ(Levels::levelForXP(tuning, xp), level + 1);
    }
    // Level 2 runs from 2 to 9 points, so 5 points are 3/7, cut from 42.8 to 42. Points outside
    // the level are not clamped: 16 gives 14/7 or 200, and 0 gives -2/7, rounded down to -29.
    // Level 0 gives 0.
    const std::array<int, 3> cases[] = {{1, 0, 0},    {1, 1, 50},  {2, 5, 42}, {5, 101, 100},
                                        {2, 16, 200}, {2, 0, -29}, {0, 0, 0}};
    for (const auto& [level, xp, percent] : cases)
        EXPECT_EQ(Levels::levelProgressForLevelAndXP(tuning, level, xp), percent) << level << ' ' << xp;
}

TEST(Rules, ACooldownIsShortenedAndThenRoundedUp)
{
    const BaseCard card{.cooldown = 15};
    // 15 times 0.9 is 13.5, which rounds up to 14 at the start; after 13 seconds 0.5 is left and
    // counts as 1. The result never goes below 0, but a start that lies 10 seconds ahead lengthens
    // the wait to 24.
    for (const auto& [elapsed, left] : {std::pair(0, 14), {13, 1}, {14, 0}, {5000, 0}, {-10, 24}})
        EXPECT_EQ(Cooldowns::remaining(card, 0.9, 1000, 1000 + elapsed), left) << elapsed;
}

TEST(Rules, BoostedPowersAreExact)
{
    // The percentages give the expected result in whole numbers. A plain ceiling of the floating
    // product would fail: 100 times 1.1 comes out slightly above 110 and would become 111.
    for (const auto& [factor, percent] : {std::pair(1.05, 105), {1.1, 110}, {1.2, 120}})
        for (std::int64_t power = 1; power <= 20'000; ++power)
            ASSERT_EQ(timesRoundedUp(double(power), factor), (power * percent + 99) / 100) << power;
}

TEST(Rules, ABoostRunsForItsTimeIfItIsKnown)
{
    const auto at = [](int id, int now) { return Boosts::multiplier({}, Boost::Kind::Power, Boost{id, 1000}, now); };
    // Started at 1000, the boost still counts at 18,999 and is over at 19,000, so the end itself
    // is excluded.
    EXPECT_EQ(at(23, 18'999), 1.1);
    EXPECT_EQ(at(23, 19'000), std::nullopt);
    EXPECT_EQ(at(99, 1000), std::nullopt);
}

TEST(Rules, EveryLevelThatCanBeBoughtGivesMoreThanTheOneBefore)
{
    const Tuning tuning;
    for (const auto& [type, last] :
         {std::pair(gold, 8), {bank, 7}, {mainhall, 10}, {cooldown, 25}, {offensive, 44}, {defensive, 44}}) {
        int level = 0;
        // An upgrade without a cost ends the loop, so level stops at the highest one that can be
        // bought.
        for (; Buildings::upgradeCost(tuning, type, level); ++level)
            EXPECT_GT(Buildings::benefitFigure(tuning, type, level + 1), Buildings::benefitFigure(tuning, type, level));
        EXPECT_EQ(level, last) << buildingTypeNames[int(type)];
    }
}

TEST(Rules, ALevelThatTheTablesLackGivesNothingAndHarmsNothing)
{
    const Tuning tuning;
    // The neutral value depends on the use: 1 where the result is a factor, 0 where it is a
    // capacity or a number of slots.
    EXPECT_EQ(Buildings::benefitFromLevel(tuning, offensive, 500), 1);
    EXPECT_EQ(Buildings::benefitFromLevel(tuning, cooldown, 500), 1);
    EXPECT_EQ(Buildings::capacity(tuning, bank, 500), 0);
    EXPECT_EQ(Buildings::cardSlots(tuning, gold, 500), 0);
}

TEST(Rules, WorkersYieldByTheirPowerAndTheirHeroes)
{
    const Tuning tuning;
    EXPECT_EQ(Buildings::benefitOfWorkers(tuning, gold, 0), 0);
    EXPECT_EQ(Buildings::benefitOfWorkers(tuning, gold, 1000), 377);
    EXPECT_EQ(Buildings::benefitOfWorkers(tuning, gold, 1000, {.powerValue = 50, .blessingValue = 13}), 422);
    EXPECT_EQ(Buildings::benefitOfWorkers(tuning, offensive, 1000, {.powerValue = 18, .blessingValue = 50}), 130);
    EXPECT_EQ(Buildings::benefitOfWorkers(tuning, bank, 1000), 0);

    // Half an hour of 377 an hour is 188.5, cut to 188. A negative time yields nothing instead of
    // taking gold away.
    EXPECT_EQ(Buildings::minedGold(377, 1800), 188);
    EXPECT_EQ(Buildings::minedGold(377, -3600), 0);
}

TEST(Rules, ItemsCountDoubleForTheHerosOwnAttribute)
{
    const BaseCard hero{.heroType = HeroType::Wisdom, .powerAttribute = 10, .wisdomAttribute = 20};
    const auto all = Heroes::attributes({}, hero, {{1}, {4}, {99}}, builtInTable<BaseHeroItem>());
    // Wisdom is this hero's own attribute, so the 9 that the items bring count as 18 on top of 20.
    // Power and blessing gain 4 and 2 singly.
    EXPECT_EQ(std::tuple(all.powerValue, all.wisdomValue, all.blessingValue), std::tuple(14, 38, 2));
}

TEST(Rules, ADepositFillsTheBankExactlyAndNeverMakesGold)
{
    const Tuning tuning;
    // A level 1 bank holds 10,000. At a balance of 9,000 it takes 1,000, for which at least 1,099
    // must be paid, as no more than 91 in 100 are credited. A full bank takes nothing.
    for (std::int64_t balance = 9'000; balance <= 10'000; ++balance) {
        const auto [paid, credited] = Buildings::deposit(tuning, 1, balance, 1'000'000);
        ASSERT_EQ(balance + credited, 10'000);
        ASSERT_GE(paid * 91, credited * 100);
    }
    const auto [paid, credited] = Buildings::deposit(tuning, 1, 0, 1000);
    EXPECT_EQ(std::pair(paid, credited), (std::pair<std::int64_t, std::int64_t>(1000, 910)));
}
