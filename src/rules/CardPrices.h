#pragma once

#include "rules/CardPowers.h"

namespace CardPrices {

// The worth of a kind of card in gold. The prices of enhancing and evolving build on it.
std::int64_t cost(const Tuning& tuning, const BaseCard& card);

// Gold for ending a rest of so many seconds; a crystal card always pays for its whole rest. `factor` is the benefit of
// the tribe's cooldown building, or 1. The price rises with the cool-offs that were bought that day.
std::int64_t coolOff(const Tuning& tuning, const BaseCard& card, std::int64_t remaining, double factor,
                     int boughtToday);
// Gold for using up these cards. Its whole part is paid.
double enhancement(const Tuning& tuning, const std::vector<CardWithPower>& sacrifices);
// Nectar for raising a card to its limit, where one nectar is worth `nectarPrice` gold.
std::int64_t enhancementInNectar(const Tuning& tuning, const CardWithPower& card, double nectarPrice);
// Gold for merging cards of that kind. 0 for fewer than two, and at the top level.
std::int64_t evolution(const Tuning& tuning, const Catalogue& catalogue, const BaseCard& card,
                       const std::vector<CardWithPower>& merged);
// Nectar for the potion that a hero lacks to evolve.
std::int64_t potionInNectar(const Tuning& tuning, int missing);

// ---- Nothing in the game or its server calls these.

std::int64_t costForRarity(int rarity);
// The card's power limit, or for a card without one, that of a regular card of its level.
std::int64_t enhancementLimit(const Tuning& tuning, const BaseCard& card);

} // namespace CardPrices
