#pragma once

#include "core/Tuning.h"
#include "data/BaseCards.h"

namespace CardPrices {

// The worth of a kind of card in gold. The prices of enhancing and evolving build on it.
std::int64_t cost(const Tuning& tuning, const BaseCard& card);
std::int64_t costForRarity(int rarity);
// The card's power limit, or for a card without one, that of a regular card of its level.
std::int64_t enhancementLimit(const Tuning& tuning, const BaseCard& card);

} // namespace CardPrices
