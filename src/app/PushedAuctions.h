#pragma once

#include "base/Json.h"

// What the server pushes of the auction. Both tell the auction's screens of the lot, and bring in the gold that is due
// to the player.

// Somebody has outbid the others.
void takeAuctionBid(const Json& record);
// A lot is closed. "max_bidder_id" has its card, or 0 if nobody wanted it.
void takeAuctionSale(const Json& record);
