/*
 * Reckons what buildings cost, hold and yield, from the tuning's tables by type and level.
 * `benefitFigure` reads the plain figure, which `benefitFromLevel` makes a factor for some types
 * and `capacity` a whole amount. Workers bring a benefit of their own from their power and their
 * heroes' attributes, and `supportedPower` joins it to the deck's.
 */
#include "rules/Buildings.h"

#include "base/Seconds.h"
#include "core/Tuning.h"
#include "rules/Amounts.h"

#include <set>

namespace {

using enum BuildingType;

// In the order of the enumeration.
constexpr std::array typeCodes{1001, 1002, 1003, 1004, 1005, 1007};

// The costs of some types run on past their last level.
std::optional<int> lastLevel(const Tuning& tuning, BuildingType type)
{
    switch (type) {
    case gold: return tuning.Mine_Building_Max_Upgrade_level;
    case bank: return tuning.Bank_Building_Max_Upgrade_level;
    case offensive: return tuning.Offence_Building_Max_Upgrade_level;
    case defensive: return tuning.Defence_Building_Max_Upgrade_level;
    default: return {};
    }
}

double raisedByHeroes(const Tuning& tuning, double power, double attribute, double multiplier)
{
    // With a share of 0.2, a power of 1000 becomes 1200.
    return power + power * Heroes::share(tuning, attribute, multiplier);
}

} // namespace

int Buildings::typeCode(BuildingType type)
{
    // The codes skip 1006, so they can't be had by adding to the enumeration's value.
    return typeCodes[std::size_t(type)];
}

std::optional<BuildingType> Buildings::typeWithCode(int code)
{
    const auto found = std::ranges::find(typeCodes, code);
    return found == typeCodes.end() ? std::nullopt : std::optional(BuildingType(found - typeCodes.begin()));
}

bool Buildings::belongsToTribe(BuildingType type)
{
    return type != gold && type != bank;
}

bool Buildings::lendsFort(const Tuning& tuning, int playerLevel)
{
    // With the tribe unlocked at level 5, levels 5 and 6 get the fort. If it unlocks at 7 or
    // later, no level does.
    constexpr int closingLevel = 7;
    return playerLevel >= tuning.UnlockLevel_Tribe && playerLevel < closingLevel;
}

std::optional<std::int64_t> Buildings::upgradeCost(const Tuning& tuning, BuildingType type, int level)
{
    // At the last level there is nothing left to buy. For types without a limit, the table of
    // costs alone decides.
    if (const auto last = lastLevel(tuning, type); last && level >= *last)
        return {};
    return buildingGet(tuning.Building_UpgradeCosts, level)[type];
}

double Buildings::benefitFigure(const Tuning& tuning, BuildingType type, int level)
{
    return buildingGet(tuning.Building_Benefits, level)[type].value_or(0);
}

double Buildings::benefitFromLevel(const Tuning& tuning, BuildingType type, int level)
{
    // A figure of 20 gives 1.2 for the offensive and defensive types, 0.8 for the cooldown, and
    // stays 20 for the rest.
    const double figure = benefitFigure(tuning, type, level);
    if (type == offensive || type == defensive)
        return 1 + figure / 100;
    return type == cooldown ? 1 - figure / 100 : figure;
}

std::int64_t Buildings::capacity(const Tuning& tuning, BuildingType type, int level)
{
    return wholeAmount(benefitFigure(tuning, type, level));
}

int Buildings::cardSlots(const Tuning& tuning, BuildingType type, int level)
{
    return std::clamp(buildingGet(tuning.Building_MaxAssign, level)[type].value_or(0), 0, mostWorkers);
}

std::int64_t Buildings::benefitOfWorkers(const Tuning& tuning, BuildingType type, std::int64_t power,
                                         const HeroAttributes& heroes)
{
    if (type == gold) {
        // The heroes raise the power before the exponent is applied, so their share doesn't carry
        // over to the gold one to one.
        const double blessed =
            raisedByHeroes(tuning, double(power), heroes.blessingValue, tuning.Hero_Benefit_BlessingMaxMultiplier);
        return wholeAmount(std::pow(blessed, tuning.Building_GoldMinePowerModifier1) *
                           tuning.Building_GoldMinePowerModifier2);
    }
    if (type != offensive && type != defensive)
        return 0;
    const double share =
        type == offensive ? tuning.Building_OffensePowerModifier : tuning.Building_DefensePowerModifier;
    return wholeAmount(
        raisedByHeroes(tuning, double(power), heroes.powerValue, tuning.Hero_Benefit_PowerMaxMultiplier) * share);
}

std::int64_t Buildings::benefitOfWorkers(const Tuning& tuning, BuildingType type,
                                         const std::vector<CardWithPower>& workers, const Table<Hero>& heroes,
                                         const Table<BaseHeroItem>& items)
{
    double power = 0;
    HeroAttributes attributes;
    // Two cards of the same hero both add their power, but the hero's attributes count once.
    std::set<int> counted;
    for (const CardWithPower& worker : workers) {
        power += double(worker.power);
        if (const Hero* hero = findRow(heroes, worker.base.id); hero && counted.insert(worker.base.id).second)
            attributes += Heroes::attributes(tuning, worker.base, hero->items, items);
    }
    return benefitOfWorkers(tuning, type, wholeAmount(power), attributes);
}

std::int64_t Buildings::supportedPower(const Tuning& tuning, BuildingType type, int level, std::int64_t deckPower,
                                       std::int64_t workersBenefit)
{
    // The factor applies to the deck alone: 1000 x 1.2 with a workers' benefit of 50 gives 1250.
    return wholeAmount(double(deckPower) * benefitFromLevel(tuning, type, level) + double(workersBenefit));
}

std::int64_t Buildings::minedGold(std::int64_t goldPerHour, std::int64_t seconds)
{
    // Parts of an hour count: 5400 seconds at 100 an hour give 150.
    return wholeAmount(double(seconds) * double(goldPerHour) / hour);
}

Buildings::Deposit Buildings::deposit(const Tuning& tuning, int level, std::int64_t balance, std::int64_t purse)
{
    // At least 1 percent is kept, so the division below never meets zero.
    const double keptPercent = 100 - std::clamp(tuning.Wage_Percent, 0, 99);
    const double room = double(capacity(tuning, bank, level) - balance);
    // Rounded up so that the wage doesn't leave the bank short of full. With a wage of 10 percent
    // and room for 100, the player pays 112 and 100 are credited. A bank filled past its capacity
    // makes the room negative, and nothing is paid.
    const std::int64_t paid = std::min(purse, wholeAmount(std::ceil(room * 100 / keptPercent)));
    return {.paid = paid, .credited = wholeAmount(double(paid) * keptPercent / 100)};
}
