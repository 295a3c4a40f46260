/*
 * Fetches lists of lots and sends the player's actions on a single lot. The requests go through
 * two helpers: loadItems turns an array of records into a map by id, and act sends the lot's id
 * and hands back an updated copy, with the player's gold already set. The lot that was acted on
 * doesn't change itself, so callers must go on with the one they are given.
 */
#include "features/auction/AuctionItem.h"

#include "base/Log.h"
#include "core/Constants.h"
#include "core/ErrorCode.h"
#include "core/Network.h"
#include "core/ServerTime.h"
#include "features/auction/AuctionEndpoints.h"
#include "features/auction/AuctionEvents.h"
#include "model/Card.h"
#include "model/Player.h"
#include "rules/Auctions.h"

namespace {

// This only reads, so the request is marked repeatable, unlike that of `act`, where a second bid
// could cost gold. A reply that isn't an array counts as a failure; a bad record in a good array
// is merely left out.
void loadItems(std::string_view path, Json body, AuctionItem::OnItems onSuccess, FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        if (!data.isArray())
            return callIfSet(onFailure, incompleteReply());
        std::map<int, AuctionItem> items;
        for (const Json& record : data.items())
            if (const auto item = AuctionItem::fromRecord(record))
                items.insert_or_assign(item->id, *item);
        callIfSet(onSuccess, items);
    };
    network.request(
        {.path = path, .body = std::move(body), .onFailure = onFailure, .onReply = take, .isRepeatable = true});
}

void act(std::string_view path, const AuctionItem& item, AuctionItem::OnItem onSuccess, FailureCallback onFailure,
         Json body = Json::object())
{
    const auto take = [item, onSuccess](const Json& data) {
        data["player_gold"].into(mainPlayer.gold);
        AuctionItem changed = item;
        data["auction"].into(changed);
        callIfSet(onSuccess, changed);
    };
    // Listeners hear that the lot is closed before the caller hears of the failure.
    const auto fail = [id = item.id, onFailure](const Failure& failure) {
        // It was sold while it stood in a list.
        if (failure.code == ErrorCode::LotClosed || failure.code == ErrorCode::LotAtTopPrice)
            auctionEvents.auctionBid.emit({{"id", id}, {"activity_status", 0}});
        callIfSet(onFailure, failure);
    };
    body.set("auction_id", item.id);
    network.request({.path = path, .body = std::move(body), .onFailure = fail, .onReply = take});
}

} // namespace

std::optional<AuctionItem> AuctionItem::fromRecord(const Json& record)
{
    const auto item = record.as<AuctionItem>();
    // The price is looked for in the record, because in the lot a missing one would look like 0.
    if (record["max_bid"].asNumber() && Card.baseCardWithId(item.baseId))
        return item;
    log("Skipped a lot without a price or of an unknown kind:", item.id);
    return {};
}

Seconds AuctionItem::remainingTime() const
{
    // A lot whose time ran out an hour ago would come to -3600, hence the floor.
    return std::max<Seconds>(secondsLeft(createdAt + Auctions::openTime), 0);
}

std::int64_t AuctionItem::bidStep() const
{
    return Auctions::bidPriceForCardWithPower(Constants, cardPower);
}

void AuctionItem::bid(OnItem onSuccess, FailureCallback onFailure) const
{
    // The server gets the whole price, not the step: 520 for a lot at 500 with a step of 20.
    act(API_AuctionBid, *this, std::move(onSuccess), std::move(onFailure), {{"price", nextPrice()}});
}

void AuctionItem::follow(OnItem onSuccess, FailureCallback onFailure) const
{
    act(API_AuctionFollow, *this, std::move(onSuccess), std::move(onFailure));
}

void AuctionItem::sellNow(OnItem onSuccess, FailureCallback onFailure) const
{
    act(API_AuctionSell, *this, std::move(onSuccess), std::move(onFailure));
}

void AuctionItem::searchAuctions(const AuctionSearch& search, OnItems onSuccess, FailureCallback onFailure)
{
    Json body{{"query_type", int(search.by)}};
    if (search.by == AuctionSearch::By::Card)
        body.set("base_card_id", search.baseCardId);
    if (search.by == AuctionSearch::By::Price) {
        body.set("category", int(search.category));
        body.set("rarity", search.level);
        // The server's names are the wrong way round.
        body.set("cheapest", search.isHighestFirst ? 1 : 2);
    }
    loadItems(API_AuctionSearch, std::move(body), std::move(onSuccess), std::move(onFailure));
}

void AuctionItem::loadMyAuctionItems(OnItems onSuccess, FailureCallback onFailure)
{
    // The server doesn't name the owner.
    const auto own = [onSuccess](std::map<int, AuctionItem> items) {
        // The map is this callback's own copy, so the lots in it can be changed.
        for (auto& [id, item] : items) {
            item.ownerId = mainPlayer.id;
            item.ownerName = mainPlayer.name;
        }
        callIfSet(onSuccess, items);
    };
    loadItems(API_AuctionUserSales, {}, own, std::move(onFailure));
}

void AuctionItem::loadMyParticipatingAuctionItems(OnItems onSuccess, FailureCallback onFailure)
{
    loadItems(API_AuctionUserInvolved, {}, std::move(onSuccess), std::move(onFailure));
}
