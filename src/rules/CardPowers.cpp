/*
 * Sums over the consumed cards in floating point, scales that sum by tuning factors, and turns it
 * into whole power only at the end, so that fractions of single cards add up before rounding.
 */
#include "rules/CardPowers.h"

#include "core/Tuning.h"
#include "rules/Amounts.h"

std::int64_t CardPowers::enhancement(const Tuning& tuning, const BaseCard& card,
                                     const std::vector<CardWithPower>& sacrifices)
{
    double given = 0;
    for (const auto& [base, power] : sacrifices)
        given += base.veteran_level > 0 ? double(power) * tuning.Card_Vet_SacrificePowerModifier * base.veteran_level
                                        : double(power);

    if (card.veteran_level > 0)
        return wholeAmount(given * tuning.Card_Vet_EnhancementModifier *
                           std::pow(card.virtualRarity / card.veteran_level, tuning.Card_Vet_EnhanceRarityModifier));
    return wholeAmount(given * tuning.Card_EnhancementModifier *
                       std::pow(card.virtualRarity, tuning.Card_EnhanceRarityModifier));
}

std::int64_t CardPowers::evolution(const Tuning& tuning, const BaseCard& next, const std::vector<CardWithPower>& cards)
{
    double gained = 0;
    // Only power above a card's base counts. Two cards of base 100 with powers 150 and 130 gain
    // 80; at a modifier of 0.5, a next card of power 300 starts at 340, unless its limit is lower.
    for (const auto& [base, power] : cards)
        gained += double(power) - double(base.power);
    return std::min(wholeAmount(double(next.power) + gained * tuning.Card_EvolutionEnhancePowerModifier),
                    next.powerLimit);
}
