/*
 * Sells players' cards to the highest bidder. A lot begins in openLot, rises in bid and ends in
 * closeLot, which is reached by a bid at the top price, by the seller's wish or by the clock. A
 * bidder pays at once, and his gold stays with the lot until he is outbid or the seller gets it.
 * The card stays among the seller's until the lot closes. closeLot saves the lot but neither
 * account, so its callers have to see to those. Interests link players to lots for news and lists,
 * and go when the lot is forgotten.
 */
#include "server/Auction.h"

#include "core/Endpoints.h"
#include "core/Tuning.h"
#include "features/auction/AuctionEndpoints.h"
#include "rules/Packs.h"
#include "server/Catalogue.h"
#include "server/ComputerPlayers.h"
#include "server/Presence.h"

namespace standin {

namespace {

constexpr int searchLength = 30;
// Those who took part can look a closed lot up for so long.
constexpr Seconds memory = 3 * day;

// That a player has bid for a lot, or follows it.
struct Interest {
    static constexpr Sql table = "auction_interests";
    // The first index serves lookups by lot, with or without a player, and the second the list of
    // one player's deals.
    static constexpr Sql indexes[] = {"lot_id, player_id", "player_id"};
    int id = 0;
    int lotId = 0;
    int playerId = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("lot_id", lotId);
        f("player_id", playerId);
    }
};

// Keeps one record for each player and lot, however often he bids or follows. Otherwise closeLot
// would send him the same news several times, and his list would repeat the lot.
void noteInterest(Call& call, const Lot& lot, const Account& player)
{
    if (call.database.count<Interest>("WHERE lot_id = ? AND player_id = ?", lot.id, player.id) > 0)
        return;
    Interest interest{.lotId = lot.id, .playerId = player.id};
    call.database.save(interest);
}

// ---- What is pushed. Whoever sells or was outbid learns his gold by it.

Json news(const char* kind, const Lot& lot)
{
    return Json::from(lot).set("push_message_type", kind);
}

// The id and gold are those of whoever is told, even when he is the seller and has bid for
// nothing. His gold must be up to date before this is called. The news is a copy, so one player's
// gold doesn't end up in another's message.
void tell(Call& call, const Account& player, Json news)
{
    call.publish(channelOf(player.id), news.set("last_bidder_id", player.id).set("last_bidder_gold", player.gold));
}

// Computer players trade with gold that they don't carry, or whoever outbids one could then rob him of it.
void credit(Account& player, std::int64_t gold)
{
    if (!player.isComputer)
        player.gold += gold;
}

// ---- Routes.

using LotHandler = std::function<Answer(Call&, Account&, Lot&)>;

Routes::Handler forTraders(std::function<Answer(Call&, Account&)> handler)
{
    return withAccount([handler = std::move(handler)](Call& call, Account& account) -> Answer {
        if (account.level < call.tuning.UnlockLevel_Auction)
            return Refusal{ErrorCode::LevelTooLow, {call.tuning.UnlockLevel_Auction}};
        return handler(call, account);
    });
}

// On the lot that the request names.
Routes::Handler onLot(LotHandler handler)
{
    // The handler works on a lot that lives only for this call, so it must save what it changes.
    return forTraders([handler = std::move(handler)](Call& call, Account& account) -> Answer {
        auto lot = call.database.find<Lot>(call.body["auction_id"].integer());
        return lot ? handler(call, account, *lot) : Refusal{ErrorCode::LotNotFound};
    });
}

Answer describe(const Account& account, const Lot& lot)
{
    return {{"player_gold", account.gold}, {"auction", Json::from(lot)}};
}

Answer putUp(Call& call, Account& account)
{
    const int cardId = call.body["card_id"].integer();
    if (const auto refusal = account.checkFree({cardId}))
        return *refusal;
    OwnedCard& card = *account.card(cardId);
    if (card.base().isHero || card.base().veteran_level > 0)
        return Refusal{ErrorCode::NotForSale};
    // The card still counts as free here, as it isn't marked for sale yet. With a deck of five, a
    // player with five free cards is refused, and one with six keeps five.
    if (account.freeCardCount() <= Account::deckSize)
        return Refusal{ErrorCode::TooFewCardsLeft};
    openLot(call, account, card);
    return {};
}

// The price is set by the lot and not by the bidder. If the next price is 120, an offer of 150
// pays 120, an offer of 110 just gets the lot's present state, and a request without a price is
// taken as a bid of 120.
Answer bid(Call& call, Account& account, Lot& lot)
{
    if (lot.ownerId == account.id)
        return Refusal{ErrorCode::OwnLot};
    // A lot that ended because its price could rise no further gets an answer of its own.
    if (!lot.isOpen(call))
        return Refusal{lot.isAtTopPrice(call) ? ErrorCode::LotAtTopPrice : ErrorCode::LotClosed};
    if (lot.bidderId == account.id)
        return Refusal{ErrorCode::AlreadyTopBidder};
    // Somebody was quicker. Nobody pays more than he has offered, so this only tells him the new price.
    if (const auto offer = call.body["price"].asInteger(); offer && *offer < lot.nextPrice(call))
        return describe(account, lot);
    // Lots that he leads count as cards he has, since they may become his later without another
    // check. If 60 were the most, 58 cards and two such lots would leave no room.
    if (cardsIfAllAreWon(call, account) >= Packs::mostCards)
        return Refusal{ErrorCode::NoRoomForCards};
    // The last of the checks, because it takes the gold. Computer players pay nothing, which
    // matches credit giving them nothing back.
    if (!account.isComputer && !account.payGold(lot.nextPrice(call)))
        return Refusal{ErrorCode::NotEnoughGold};

    // The former bidder must be found and repaid before the lot takes on the new price and bidder.
    // At a price of 100 and a step of 10, he gets his 100 back and the new one has paid 110.
    // Before the first bid nobody is found.
    auto outbid = call.database.find<Account>(lot.bidderId);
    if (outbid) {
        credit(*outbid, lot.price);
        call.database.save(*outbid);
    }
    lot.price = lot.nextPrice(call);
    ++lot.bidCount;
    lot.bidderId = account.id;
    lot.bidderName = account.name;
    lot.lastBidAt = call.now;
    call.database.save(lot);
    // Noted before the lot can close below, so that a bidder who wins at once is among those told
    // of the sale.
    noteInterest(call, lot, account);

    if (outbid)
        tell(call, *outbid, news("auction_bid", lot));
    Account seller = call.database.find<Account>(lot.ownerId).value();
    // No further bid is possible now, so the sale takes place within this same request.
    if (lot.isAtTopPrice(call)) {
        closeLot(call, lot, seller, &account);
        call.database.save(seller);
    } else {
        tell(call, seller, news("auction_bid", lot));
    }
    return describe(account, lot);
}

Answer follow(Call& call, Account& account, Lot& lot)
{
    if (lot.ownerId == account.id)
        return Refusal{ErrorCode::OwnLot};
    if (!lot.isOpen(call))
        return Refusal{ErrorCode::LotClosed};
    noteInterest(call, lot, account);
    return {{"auction", Json::from(lot)}};
}

Answer sellNow(Call& call, Account& account, Lot& lot)
{
    if (lot.ownerId != account.id)
        return Refusal{ErrorCode::NotOwnLot};
    if (!lot.isOpen(call))
        return Refusal{ErrorCode::LotClosed};
    auto buyer = call.database.find<Account>(lot.bidderId);
    if (!buyer)
        return Refusal{ErrorCode::NoBidYet};
    // The buyer paid when he bid, so only the card and the seller's gold move here. The reply is
    // made afterwards and shows the gold with the price added.
    closeLot(call, lot, account, &*buyer);
    call.database.save(*buyer);
    return describe(account, lot);
}

Answer listOwnLots(Call& call, Account& account)
{
    Json lots = Json::array();
    for (const Lot& lot : call.database.where<Lot>("owner_id", account.id)) {
        Json record = Json::from(lot);
        record.erase("owner_id");
        record.erase("owner_name");
        lots.push(std::move(record));
    }
    return lots;
}

Answer listDeals(Call& call, Account& account)
{
    Json lots = Json::array();
    // Closed lots are listed too, until they are forgotten. Their interests are removed along with
    // them, so each one here should still find its lot.
    for (const Interest& interest : call.database.where<Interest>("player_id", account.id))
        lots.push(Json::from(call.database.find<Lot>(interest.lotId)));
    return lots;
}

Answer searchKind(Call& call, const Account& account, const Json& kindId)
{
    if (kindId.isNull())
        return Refusal{ErrorCode::NoCardKindChosen};
    const BaseCard* kind = catalogue().baseCardWithId(kindId.integer());
    if (!kind)
        return Refusal{ErrorCode::CardKindNotFound};
    const std::vector<Lot> lots = call.database.select<Lot>(
        "WHERE activity_status = 1 AND base_card_id = ? AND owner_id != ? ORDER BY power DESC, id LIMIT ?", kind->id,
        account.id, searchLength);
    // The query leaves out his own lots, so a kind that nobody but he is selling is noted as
    // wanted too.
    if (lots.empty()) {
        WantedKind wanted{kind->id};
        call.database.save(wanted);
    }
    return Json::from(lots);
}

// Others' open lots.
Answer search(Call& call, Account& account)
{
    enum By { Power = 1, Card = 2, Time = 3, Price = 6 };
    constexpr int highestFirst = 1;

    Database& database = call.database;
    const Json& body = call.body;
    switch (body["query_type"].integer()) {
    // The first sort key puts true before false. With 100 gold, lots at 60, 90, 105 and 300 come
    // as 90, 60, 105, 300.
    case Power:
        // The strongest for which he has the gold, then what is least beyond it: most players can't think of the
        // strongest of all.
        return Json::from(database.select<Lot>("WHERE activity_status = 1 AND owner_id != ? "
                                               "ORDER BY max_bid <= ? DESC, abs(max_bid - ?), id LIMIT ?",
                                               account.id, account.gold, account.gold, searchLength));
    case Card: return searchKind(call, account, body["base_card_id"]);
    case Time:
        return Json::from(database.select<Lot>(
            "WHERE activity_status = 1 AND owner_id != ? ORDER BY closes_at, id LIMIT ?", account.id, searchLength));
    // The sign turns the order round: 1 in the request's "cheapest" puts the dearest first, and
    // any other number the cheapest.
    case Price:
        return Json::from(database.select<Lot>(
            "WHERE activity_status = 1 AND category = ? AND rarity = ? AND owner_id != ? ORDER BY max_bid * ?, id "
            "LIMIT ?",
            body["category"].integer(), body["rarity"].integer(), account.id,
            body["cheapest"].integer() == highestFirst ? -1 : 1, searchLength));
    default: return Refusal{ErrorCode::NoSearchChosen};
    }
}

// ---- What time brings about.

void closeDueLots(Call& call)
{
    // Accounts are read afresh for each lot and saved before the next, because one player may be
    // selling or winning several of them. Without a bidder the buyer is null, and the card just
    // goes back to its owner.
    for (Lot& lot : call.database.select<Lot>("WHERE activity_status = 1 AND closes_at <= ? ORDER BY id", call.now)) {
        Account seller = call.database.find<Account>(lot.ownerId).value();
        auto buyer = call.database.find<Account>(lot.bidderId);
        closeLot(call, lot, seller, buyer ? &*buyer : nullptr);
        call.database.save(seller);
        if (buyer)
            call.database.save(*buyer);
    }
}

// closeLot sets closesAt to the moment of closing, so the time is counted from the real end, even
// for a lot sold early.
void forgetOldLots(Call& call)
{
    for (const Lot& lot :
         call.database.select<Lot>("WHERE activity_status = 0 AND closes_at <= ?", call.now - memory)) {
        for (const Interest& interest : call.database.where<Interest>("lot_id", lot.id))
            call.database.remove(interest);
        call.database.remove(lot);
    }
}

} // namespace

std::int64_t Lot::nextPrice(const Call& call) const
{
    // The step depends on the card's power and not on the price, so bids climb evenly: 100, 110,
    // 120.
    return price + Auctions::bidPriceForCardWithPower(call.tuning, power);
}

bool Lot::isAtTopPrice(const Call& call) const
{
    // It is the next bid that is measured, not the present one. With a step of 10 and a limit of
    // 125, a lot at 110 may still go to 120, but at 120 it is finished, as 130 would be too much.
    return double(nextPrice(call)) > Auctions::maxAuctionPriceForCardWithPower(call.tuning, power);
}

int cardsIfAllAreWon(const Call& call, const Account& account)
{
    // His own cards on sale are still counted, since they leave his account only when they are
    // sold.
    return int(account.cards.size()) +
           call.database.count<Lot>("WHERE max_bidder_id = ? AND activity_status = 1", account.id);
}

Lot openLot(Call& call, Account& seller, OwnedCard& card, Seconds timeLeft)
{
    // The mark is set on the seller's card in memory, and just the lot is saved here. A lot may
    // start with part of its time gone: if the full time is 100 and 30 are left, it counts as
    // created 70 ago and closes in 30.
    card.isOnSale = true;
    Lot lot{.cardId = card.id,
            .baseId = card.baseId,
            .category = catalogue().categoryOf(card.base()),
            .level = card.base().rarity,
            .power = card.power,
            .ownerId = seller.id,
            .ownerName = seller.name,
            .createdAt = call.now + timeLeft - Auctions::openTime,
            .closesAt = call.now + timeLeft,
            .price = Auctions::auctionPriceForCard(call.tuning, card.power)};
    call.database.save(lot);
    return lot;
}

// The buyer has already paid, so the caller passes null only if there was no bid. Both accounts
// are changed in place and must be saved afterwards.
void closeLot(Call& call, Lot& lot, Account& seller, Account* buyer)
{
    lot.status = Lot::Status::Closed;
    lot.closesAt = call.now;
    call.database.save(lot);

    OwnedCard& card = *seller.card(lot.cardId);
    // Cleared before the card is handed over, so that the new owner doesn't get it marked as on
    // sale. If nobody bid, this is all that gives it back to the seller.
    card.isOnSale = false;
    if (buyer) {
        // The card is handed over before it is removed, because the reference points into the
        // seller's cards. A last use of 0 means that it doesn't bring its rest along.
        buyer->takeOver(card).lastUsedAt = 0;
        if (buyer->isComputer)
            dropSpareCards(*buyer);
        seller.removeCard(lot.cardId);
        credit(seller, lot.price);
        for (const Interest& interest : call.database.where<Interest>("lot_id", lot.id))
            call.publish(channelOf(interest.playerId), news("auction_sold", lot));
    }
    // Comes last so that the message holds the seller's new gold. He gets the same kind of news
    // when nobody has bid, whereas followers then hear nothing.
    tell(call, seller, news("auction_sold", lot));
}

Answer bidForLot(Call& call)
{
    // Goes through the same wrappers as the other routes, so the level and the lot are checked for
    // direct callers as well.
    return onLot(bid)(call);
}

Answer sellLotNow(Call& call)
{
    return onLot(sellNow)(call);
}

void addAuction(Routes& routes)
{
    routes.post(API_AuctionCreate, forTraders(putUp));
    routes.post(API_AuctionBid, bidForLot);
    routes.post(API_AuctionFollow, onLot(follow));
    routes.post(API_AuctionSell, sellLotNow);
    routes.post(API_AuctionUserSales, forTraders(listOwnLots));
    routes.post(API_AuctionUserInvolved, forTraders(listDeals));
    routes.post(API_AuctionSearch, forTraders(search));
    routes.everySecond(closeDueLots);
    routes.everySecond(forgetOldLots);
}

} // namespace standin
