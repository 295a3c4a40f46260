#pragma once

#include "data/BaseCards.h"
#include "rules/Amounts.h"

namespace Cooldowns {

// Whole seconds until a card that was used at `lastUse` is ready. `factor` is the benefit of the tribe's cooldown
// building, or 1.
inline std::int64_t remaining(const BaseCard& card, double factor, std::int64_t lastUse, std::int64_t now)
{
    return wholeAmount(double(timesRoundedUp(card.cooldown, factor)) - (double(now) - double(lastUse)));
}

} // namespace Cooldowns
