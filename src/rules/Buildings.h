#pragma once

#include "core/BuildingTables.h"
#include "rules/CardPowers.h"
#include "rules/Heroes.h"

// What buildings cost and give. A figure that the tables lack counts as 0: no bonus, no room, no slot.
namespace Buildings {

// No building has more card slots.
inline constexpr int mostWorkers = 4;

// The number by which requests name a type.
int typeCode(BuildingType type);
std::optional<BuildingType> typeWithCode(int code);
// The mine and the bank are a player's own.
bool belongsToTribe(BuildingType type);

// Whether the newcomers' room lends its fort to a player of this level.
bool lendsFort(const Tuning& tuning, int playerLevel);

// The gold that leads from this level to the next. Nothing at the last level.
std::optional<std::int64_t> upgradeCost(const Tuning& tuning, BuildingType type, int level);
// The figure that screens show: the gold that the mine or the bank holds, the members of the main hall, and percent for
// the other three.
double benefitFigure(const Tuning& tuning, BuildingType type, int level);
// The same, but for those three a factor on attack power, defence power and cooldowns.
double benefitFromLevel(const Tuning& tuning, BuildingType type, int level);
// Of the mine, the bank or the main hall.
std::int64_t capacity(const Tuning& tuning, BuildingType type, int level);
int cardSlots(const Tuning& tuning, BuildingType type, int level);

// What cards of this total power give, with these attributes of the heroes among them: gold per hour in the mine, power
// in the two military buildings, nothing elsewhere.
std::int64_t benefitOfWorkers(const Tuning& tuning, BuildingType type, std::int64_t power,
                              const HeroAttributes& heroes = {});
// The same for these cards of a player who has those heroes. Two cards of one hero count its attributes once.
std::int64_t benefitOfWorkers(const Tuning& tuning, BuildingType type, const std::vector<CardWithPower>& workers,
                              const Table<Hero>& heroes, const Table<BaseHeroItem>& items);
// The power of a deck with a military building of this level behind it, whose workers give `workersBenefit`.
std::int64_t supportedPower(const Tuning& tuning, BuildingType type, int level, std::int64_t deckPower,
                            std::int64_t workersBenefit);
// What is dug in so many seconds, whether or not the mine has room for it.
std::int64_t minedGold(std::int64_t goldPerHour, std::int64_t seconds);

struct Deposit {
    // Leaves the purse.
    std::int64_t paid = 0;
    // Reaches the account; the rest is the bank's wage.
    std::int64_t credited = 0;
};
// As much of the purse as a bank of this level has room for.
Deposit deposit(const Tuning& tuning, int level, std::int64_t balance, std::int64_t purse);

} // namespace Buildings
