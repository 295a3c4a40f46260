#pragma once

#include "base/Seconds.h"
#include "core/Tuning.h"
#include "rules/Amounts.h"

#include <algorithm>

namespace Rewards {

// From one opening of the chance box to the next.
inline constexpr Seconds chanceBoxRest = day;

// From this level on a player redeems gift codes, and no longer a friend's invite code.
inline constexpr int rewardCodeLevel = 6;

// What gold of the first levels comes to at that level: gifts grow as the shop's packs do.
inline std::int64_t goldAtLevel(const Tuning& tuning, int playerLevel, std::int64_t baseGold)
{
    return wholeAmount(double(baseGold) * tuning.getShopMultiplier(playerLevel));
}

// In gold.
inline std::int64_t chanceBoxPrice(const Tuning& tuning, int playerLevel)
{
    return wholeAmount(tuning.getShopMultiplier(playerLevel) * tuning.WheelOfFortune_GoldPriceModifier);
}

// The daily reward of that day in a row, from 1. Every fourth day counts twice.
inline constexpr int richDay = 4;
inline std::int64_t calculateRewardsWithDayNumber(int day, std::int64_t baseGold)
{
    return wholeAmount((double(day / richDay) + day) * double(baseGold));
}

// How many more potions a player who holds so many can take.
inline int potionRoom(const Tuning& tuning, std::int64_t held)
{
    return int(std::clamp<std::int64_t>(tuning.Potion_Capacity - held, 0, tuning.Potion_Capacity));
}

// A trainer rises by those who have finished with him. Each level asks for as many more as the first.
inline int getLevelOfTrainerProgression(const Tuning& tuning, int trainedPlayers)
{
    return std::max(trainedPlayers, 0) / tuning.Maximum_Trainees_Per_Level + 1;
}

// How many he has trained when he completes that level.
inline std::int64_t getCapacityOfTrainerProgression(const Tuning& tuning, int level)
{
    return std::int64_t(level) * tuning.Maximum_Trainees_Per_Level;
}

// In gold, for completing it.
inline std::int64_t trainerReward(const Tuning& tuning, int level)
{
    return wholeAmount(double(tuning.Coach_base_reward) * level);
}

} // namespace Rewards
