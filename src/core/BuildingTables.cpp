/*
 * Builds the default tables of upgrade costs, benefits and slots, with a row for each level and a
 * column for each building type. `setColumn` writes the chosen first figures from level 0, then
 * `continueColumn` fills the empty rows behind them by a fixed step, so it must come second. Each
 * call makes a new table, and no state is shared.
 */
#include "core/BuildingTables.h"

namespace {

using enum BuildingType;

// Benefits run up to and including these levels, while the costs that are carried on stop one row
// earlier.
constexpr int lastMilitaryLevel = 44;
constexpr int lastCooldownLevel = 25;
constexpr int lastMainHallLevel = 10;

// Fills a column from level 0.
template <class Number>
void setColumn(BuildingTable<Number>& table, BuildingType type, std::initializer_list<int> values)
{
    // The position in the list is the level, so a figure inserted in the middle moves all later
    // ones up a level.
    int level = 0;
    for (const int value : values)
        table[level++][type] = value;
}

// Carries a column on from its last figure, each level `step` above the one before.
template <class Number>
void continueColumn(BuildingTable<Number>& table, BuildingType type, int step, int lastRow)
{
    // Starts at 1 because each row builds on the one before, so level 0 must already have a
    // figure. The test asks whether a cell is filled, not whether it is zero: a figure of 0 stays.
    for (int level = 1; level <= lastRow; ++level)
        if (!table[level][type])
            table[level][type] = *table[level - 1][type] + step;
}

} // namespace

BuildingTable<std::int64_t> builtInUpgradeCosts()
{
    BuildingTable<std::int64_t> costs;
    setColumn(costs, gold, {0, 20'000, 40'000, 80'000, 300'000, 1'500'000, 3'500'000, 9'000'000});
    setColumn(costs, offensive,
              {20'000, 50'000, 75'000, 110'000, 170'000, 250'000, 380'000, 570'000, 850'000, 1'300'000, 2'000'000,
               4'000'000, 8'000'000, 16'000'000, 32'000'000, 64'000'000, 128'000'000, 256'000'000, 400'000'000});
    setColumn(costs, defensive,
              {0, 40'000, 60'000, 90'000, 135'000, 200'000, 300'000, 455'000, 680'000, 1'025'000, 1'800'000, 3'600'000,
               7'200'000, 14'400'000, 28'800'000, 32'000'000, 64'000'000, 128'000'000, 256'000'000});
    setColumn(costs, cooldown,
              {15'000, 40'000, 60'000, 90'000, 135'000, 200'000, 300'000, 450'000, 680'000, 1'025'000, 1'250'000,
               1'500'000, 1'750'000, 2'000'000, 2'250'000, 2'500'000, 2'750'000, 3'000'000, 3'500'000});
    setColumn(costs, mainhall, {0, 30'000, 80'000, 120'000, 180'000, 270'000, 400'000, 600'000, 910'000, 1'350'000});
    setColumn(costs, bank, {0, 2'000, 5'000, 30'000, 100'000, 250'000, 1'000'000});

    // The mine stops at `Mine_Building_Max_Upgrade_level`, which the server may raise.
    continueColumn(costs, gold, 0, 18);
    // The list ends at level 18 with 400'000'000. The 25 rows up to level 43 each add 50'000'000,
    // which ends at 1'650'000'000.
    continueColumn(costs, offensive, 50'000'000, lastMilitaryLevel - 1);
    continueColumn(costs, defensive, 50'000'000, lastMilitaryLevel - 1);
    // Six more rows take the cost from 3'500'000 at level 18 to 9'500'000 at level 24.
    continueColumn(costs, cooldown, 1'000'000, lastCooldownLevel - 1);
    return costs;
}

BuildingTable<double> builtInBenefits()
{
    BuildingTable<double> benefits;
    setColumn(benefits, gold, {0, 3'000, 10'000, 25'000, 60'000, 180'000, 600'000, 1'500'000, 4'000'000});
    setColumn(benefits, bank, {0, 10'000, 25'000, 75'000, 300'000, 1'000'000, 3'000'000, 12'000'000});
    // The first levels give most, so that a young tribe feels each of them.
    for (const BuildingType type : {offensive, defensive}) {
        setColumn(benefits, type, {0, 10, 18, 25, 31, 36});
        // From 36 at level 5, 39 steps of 4 lead to 192 at level 44.
        continueColumn(benefits, type, 4, lastMilitaryLevel);
    }
    setColumn(benefits, cooldown, {0, 5, 10, 14, 18, 21, 24, 27, 30});
    // From 30 at level 8, 17 steps of 2 lead to 64 at level 25.
    continueColumn(benefits, cooldown, 2, lastCooldownLevel);
    setColumn(benefits, mainhall, {5});
    // Only level 0 is given, so the whole column is 5 * (level + 1), up to 55 at level 10.
    continueColumn(benefits, mainhall, 5, lastMainHallLevel);
    return benefits;
}

BuildingTable<int> builtInMaxAssign()
{
    BuildingTable<int> slots;
    // The first upgrade brings a slot, for a beginner's cards hardly fill the mine in a day.
    setColumn(slots, gold, {0, 2, 3, 3, 4, 4, 4, 4, 4});
    for (const BuildingType type : {offensive, defensive}) {
        setColumn(slots, type, {2, 2, 3, 3, 4});
        // A step of 0 repeats the last figure, so there are 4 slots from level 4 on.
        continueColumn(slots, type, 0, lastMilitaryLevel);
    }
    return slots;
}
