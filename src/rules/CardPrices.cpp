/*
 * Derives most prices from a card's worth, which `cost` takes from its power limit. `totalCost`
 * adds those worths up for enhancing and merging, while the nectar price of enhancing works
 * backwards from missing power to the worth of cards that would supply it. Rests and hero potions
 * are priced apart from that worth. The gold for enhancing stays fractional for the caller; the
 * other prices are made whole here.
 */
#include "rules/CardPrices.h"

#include "core/Tuning.h"
#include "rules/Amounts.h"

namespace {

double rarityWeight(int rarity)
{
    return std::floor(std::exp2(rarityExponent * rarity));
}

double totalCost(const Tuning& tuning, const std::vector<CardWithPower>& cards)
{
    double total = 0;
    for (const CardWithPower& card : cards)
        total += double(CardPrices::cost(tuning, card.base));
    return total;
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
    // The maximum applies only to this computed limit; one that the card brings itself is returned
    // as it is.
    return std::min(wholeAmount(rarityWeight(card.rarity) * tuning.Card_MaxEnhanceModifier),
                    tuning.Card_EnhanceMaximumCardPower);
}

std::int64_t CardPrices::coolOff(const Tuning& tuning, const BaseCard& card, std::int64_t remaining, double factor,
                                 int boughtToday)
{
    // One is added so that the first purchase of a day, with a count of 0, has a step of one times
    // the modifier instead of 0.
    const auto step = double(timesRoundedUp(boughtToday + 1.0, tuning.Card_CooldownIncreaseModifier));
    // Only this branch needs `factor`: it starts from the card's full cooldown, whereas
    // Cooldowns::remaining has already applied the factor to what is left.
    if (card.veteran_level > 0)
        return wholeAmount(std::ceil(card.cooldown * step * tuning.Card_CooldownCostModifier *
                                     tuning.Veteran_Cooldown_Modifier * factor * card.veteran_level));
    return wholeAmount(std::ceil(double(remaining) * step * tuning.Card_CooldownCostModifier));
}

double CardPrices::enhancement(const Tuning& tuning, const std::vector<CardWithPower>& sacrifices)
{
    return totalCost(tuning, sacrifices) * tuning.Card_EnhancementCostModifier;
}

std::int64_t CardPrices::enhancementInNectar(const Tuning& tuning, const CardWithPower& card, double nectarPrice)
{
    // What the sacrifices would cost that give the missing power, and the fee for using them up.
    const double missing = double(card.base.powerLimit) - double(card.power);
    // Turns the regular formula of CardPowers::enhancement around: power is divided by the same
    // product that multiplies it there.
    const double neededPower =
        std::floor(missing / (tuning.Card_EnhancementModifier *
                              std::pow(card.base.virtualRarity, tuning.Card_EnhanceRarityModifier)));
    const double worth =
        neededPower * tuning.Card_EnhanceNectarModifier * (tuning.Card_PriceModifier / tuning.Card_MaxEnhanceModifier);
    const double gold = worth * tuning.Card_EnhancementCostModifier + worth;
    // A card already at its limit misses nothing, yet the minimum is charged.
    return std::max(tuning.MinimumNectarCostForEnhancement, wholeAmount(gold / nectarPrice));
}

std::int64_t CardPrices::evolution(const Tuning& tuning, const Catalogue& catalogue, const BaseCard& card,
                                   const std::vector<CardWithPower>& merged)
{
    const BaseCard* next = catalogue.evolvesTo(card);
    if (!next || merged.size() < 2)
        return 0;
    const double difference = double(cost(tuning, *next)) - totalCost(tuning, merged);
    if (card.veteran_level > 0)
        return wholeAmount(difference * tuning.Card_Vet_EvolutionCostModifier * card.veteran_level);
    // With a minimum level of 5 and a minimum cost of 1000, a level 7 monster costs 3 * 1000 =
    // 3000, whatever the merged cards are worth.
    if (catalogue.categoryOf(card) == FruitCategory::Monster && card.rarity >= tuning.Card_MonsterEvolutionMinRarity)
        return wholeAmount(double(tuning.Card_MonsterEvolutionMinCost) *
                           (card.rarity - tuning.Card_MonsterEvolutionMinRarity + 1));
    // Two cards that are worth more than the next don't evolve for nothing: the correction is negative too.
    const double price = std::floor(difference * tuning.Card_EvolutionCostModifier);
    return wholeAmount(price < 0 ? price * tuning.Card_EvolutionCostCorrectionModifier : price);
}

std::int64_t CardPrices::potionInNectar(const Tuning& tuning, int missing)
{
    // One nectar is the least, even when nothing is missing.
    return std::max<std::int64_t>(wholeAmount(tuning.Hero_EvolveBaseNectar * missing) - 1, 1);
}
