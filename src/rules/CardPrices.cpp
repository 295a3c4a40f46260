#include "rules/CardPrices.h"

#include <algorithm>
#include <cmath>

namespace {

// Rounds down. A hero's level or a server's factor can give more than any integer holds, or no number at all.
std::int64_t wholeAmount(double amount)
{
    constexpr double largest = 1e18;
    return amount > 0 ? std::int64_t(std::min(amount, largest)) : 0;
}

double rarityWeight(int rarity)
{
    return std::floor(std::exp2(rarityExponent * rarity));
}

} // namespace

std::int64_t CardPrices::cost(const Tuning& tuning, const BaseCard& card)
{
    return wholeAmount(tuning.Card_PriceModifier / tuning.Card_MaxEnhanceModifier * double(card.powerLimit));
}

std::int64_t CardPrices::costForRarity(int rarity)
{
    return wholeAmount(rarityWeight(rarity) * 100);
}

std::int64_t CardPrices::enhancementLimit(const Tuning& tuning, const BaseCard& card)
{
    if (card.powerLimit > 0)
        return card.powerLimit;
    return std::min<std::int64_t>(wholeAmount(rarityWeight(card.rarity) * tuning.Card_MaxEnhanceModifier),
                                  tuning.Card_EnhanceMaximumCardPower);
}
