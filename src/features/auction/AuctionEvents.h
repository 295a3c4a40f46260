#pragma once

#include "base/Global.h"
#include "base/Json.h"
#include "base/Signal.h"

// What the hub tells of the lots that the player sells or bids for.
struct AuctionEvents {
    // Somebody else leads now, or the lot is closed: its record, as the server lists it.
    Signal<const Json&> auctionBid;
};

inline AuctionEvents& auctionEvents = globalPlace<AuctionEvents>.object;
