#include "rules/CardPrices.h"

#include "rules/Amounts.h"

namespace {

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
