#pragma once

#include "core/Failure.h"
#include "data/BaseCards.h"
#include "platform/Platform.h"

struct AuctionSearch;

// A card that somebody sells at the auction. Players bid for it until it closes: after a day, at its highest price, or
// when its owner sells. The record is that of the server's lists, and of what it pushes about lots.
struct AuctionItem {
    enum class Status { Closed, Open };

    int id = 0;
    int baseId = 0;
    std::int64_t cardPower = 0;
    Seconds createdAt = 0;
    int bidCount = 0;
    // Who leads, or has won. No name and 0 before the first bid.
    std::string lastBidderName{};
    int lastBidderId = 0;
    std::int64_t bidPrice = 0;
    std::string ownerName{};
    int ownerId = 0;
    // The server's word. `isOpen` also knows the time.
    Status status = Status::Open;

    // Nothing, and a line in the log, if it has no price or its card is of an unknown kind.
    static std::optional<AuctionItem> fromRecord(const Json& record);

    // 0 once its day is over.
    Seconds remainingTime() const;
    bool isOpen() const { return status == Status::Open && remainingTime() > 0; }
    // What the next bid adds to `bidPrice`.
    std::int64_t bidStep() const;
    // What the player offers by a bid.
    std::int64_t nextPrice() const { return bidPrice + bidStep(); }

    // ---- Calls. A lot is a copy of what the server said, so each hands over the lot as it is afterwards.

    using OnItem = std::function<void(const AuctionItem& item)>;
    using OnItems = std::function<void(const std::map<int, AuctionItem>& items)>;

    // Holds the player's gold until somebody bids more. If somebody has done so already, the lot comes back with
    // another leader, and he pays nothing. If the reply is lost, only a load can tell whether he has paid.
    void bid(OnItem onSuccess, FailureCallback onFailure) const;
    // Lists it among the player's deals.
    void follow(OnItem onSuccess, FailureCallback onFailure) const;
    // For its owner: closes it at once. What a lost reply means is as uncertain as for a bid.
    void sellNow(OnItem onSuccess, FailureCallback onFailure) const;

    // Lots come by their ids; those that `fromRecord` refuses are left out.

    static void searchAuctions(const AuctionSearch& search, OnItems onSuccess, FailureCallback onFailure);
    // What the player sells, and what he bids for or follows. Closed ones are listed too.
    static void loadMyAuctionItems(OnItems onSuccess, FailureCallback onFailure);
    static void loadMyParticipatingAuctionItems(OnItems onSuccess, FailureCallback onFailure);

    void fields(auto& f)
    {
        f("id", id);
        f("base_card_id", baseId);
        f("power", cardPower);
        f("created_at", createdAt);
        f("bid_count", bidCount);
        f("max_bidder_name", lastBidderName);
        f("max_bidder_id", lastBidderId);
        f("max_bid", bidPrice);
        f("owner_name", ownerName);
        f("owner_id", ownerId);
        f("activity_status", status);
    }
};

// Which of the others' open lots to list.
struct AuctionSearch {
    enum class By { Power = 1, Card = 2, Time = 3, Price = 6 };

    By by = By::Power;
    // By card.
    int baseCardId = 0;
    // By price.
    FruitCategory category = FruitCategory::Regular;
    int level = 1;
    bool isHighestFirst = true;
};
