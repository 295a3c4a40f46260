/*
 * Turns a card's power into gold prices: each multiplies it by the same ratio and then by a
 * modifier of its own.
 */
#include "rules/Auctions.h"

#include "core/Tuning.h"
#include "rules/Amounts.h"

std::int64_t Auctions::auctionPriceForCard(const Tuning& tuning, std::int64_t power)
{
    return wholeAmount(double(power) * tuning.Auction_PowerToGoldRatio * tuning.Auction_MinPriceModifier);
}

std::int64_t Auctions::bidPriceForCardWithPower(const Tuning& tuning, std::int64_t power)
{
    return wholeAmount(double(power) * tuning.Auction_PowerToGoldRatio * tuning.Auction_BidModifier);
}

double Auctions::maxAuctionPriceForCardWithPower(const Tuning& tuning, std::int64_t power)
{
    // Stays a `double`, so the cap in `wholeAmount` doesn't apply.
    return double(power) * tuning.Auction_PowerToGoldRatio * tuning.Auction_MaxPriceModifier;
}
