#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "features/auction/AuctionItem.h"

// What outlasts a visit to the auction.
struct AuctionEvents {
    // The hub has told of a lot that the player sells or bids for: somebody else leads now, or it is closed. With its
    // record, as the server lists it. A refusal may also tell that a lot is closed, and no more of it.
    Signal<const Json&> auctionBid;
    // The last one of its kind, on which its picker opens.
    AuctionSearch searchByPrice{.by = AuctionSearch::By::Price};
};

inline AuctionEvents& auctionEvents = globalPlace<AuctionEvents>.object;
