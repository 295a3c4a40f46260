#pragma once

#include "core/Tuning.h"
#include "rules/Amounts.h"

namespace Rewards {

// In gold.
inline std::int64_t chanceBoxPrice(const Tuning& tuning, int playerLevel)
{
    return wholeAmount(tuning.getShopMultiplier(playerLevel) * tuning.WheelOfFortune_GoldPriceModifier);
}

} // namespace Rewards
