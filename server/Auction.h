#pragma once

#include "rules/Auctions.h"
#include "server/Account.h"

// Players sell cards to each other for gold. Until a lot closes, its card stays with the seller, marked as on sale, and
// the leader's gold lies with the lot.
namespace standin {

// Clients get the record as it is.
struct Lot {
    enum class Status { Closed, Open };

    static constexpr Sql table = "lots";
    static constexpr Sql indexes[] = {"owner_id",
                                      "max_bidder_id, activity_status",
                                      "activity_status, closes_at",
                                      "activity_status, power",
                                      "activity_status, base_card_id",
                                      "activity_status, category, rarity, max_bid"};

    int id = 0;
    Status status = Status::Open;
    int cardId = 0;
    int baseId = 0;
    FruitCategory category = FruitCategory::Regular;
    int level = 1;
    std::int64_t power = 0;
    int ownerId = 0;
    std::string ownerName{};
    Seconds createdAt = 0;
    // Once it is closed, when that was.
    Seconds closesAt = 0;

    // What the leader has paid, or where the bidding begins.
    std::int64_t price = 0;
    int bidCount = 0;
    // Who leads, or has won. 0 for nobody.
    int bidderId = 0;
    std::string bidderName{};
    Seconds lastBidAt = 0;

    bool isOpen(const Call& call) const { return status == Status::Open && call.now < closesAt; }
    std::int64_t nextPrice(const Call& call) const;
    // No further bid fits below the highest price for such a card.
    bool isAtTopPrice(const Call& call) const;

    void fields(auto& f)
    {
        f("id", id);
        f("activity_status", status);
        f("card_id", cardId);
        f("base_card_id", baseId);
        f("category", category);
        f("rarity", level);
        f("power", power);
        f("owner_id", ownerId);
        f("owner_name", ownerName);
        f("created_at", createdAt);
        f("closes_at", closesAt);
        f("max_bid", price);
        f("bid_count", bidCount);
        f("max_bidder_id", bidderId);
        f("max_bidder_name", bidderName);
        f("last_bid_at", lastBidAt);
    }
};

// A kind of card that somebody has looked for in vain. Its id is the kind's.
struct WantedKind {
    static constexpr Sql table = "wanted_kinds";
    int id = 0;

    void fields(auto& f) { f("id", id); }
};

// His own, and those for which he leads.
int cardsIfAllAreWon(const Call& call, const Account& account);

// The accounts have to be saved by whoever calls.

// Puts up a free card of that player.
Lot openLot(Call& call, Account& seller, OwnedCard& card, Seconds timeLeft = Auctions::openTime);
// Hands card and gold over, or without a buyer frees the card, and tells all who are concerned.
void closeLot(Call& call, Lot& lot, Account& seller, Account* buyer);

// Handlers for the lot that is the request's "auction_id".
Answer bidForLot(Call& call);
Answer sellLotNow(Call& call);

} // namespace standin
