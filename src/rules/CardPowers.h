#pragma once

#include "data/BaseCards.h"

struct Tuning;

// What the rules need to know of an owned card. Enhancing and evolving go by its power without any boost.
struct CardWithPower {
    const BaseCard& base;
    std::int64_t power;
};

namespace CardPowers {

// The cards that go into a battle.
inline constexpr int deckSize = 4;

// What these sacrifices add to a card of that kind, whatever its limit.
std::int64_t enhancement(const Tuning& tuning, const BaseCard& card, const std::vector<CardWithPower>& sacrifices);
// The power of the card of kind `next` that these evolve into. It keeps what they have gained, up to its limit.
std::int64_t evolution(const Tuning& tuning, const BaseCard& next, const std::vector<CardWithPower>& cards);

} // namespace CardPowers
