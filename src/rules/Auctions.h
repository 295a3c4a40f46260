#pragma once

#include "base/Seconds.h"

struct Tuning;

// The gold that cards fetch at the auction, by their power without a boost.
namespace Auctions {

// From a lot's creation until it closes by itself.
inline constexpr Seconds openTime = day;

// Where the bidding begins.
std::int64_t auctionPriceForCard(const Tuning& tuning, std::int64_t power);
// What each bid adds.
std::int64_t bidPriceForCardWithPower(const Tuning& tuning, std::int64_t power);
// The price at which the bidding ends. Not rounded.
double maxAuctionPriceForCardWithPower(const Tuning& tuning, std::int64_t power);

} // namespace Auctions
