/*
 * Applies the auction news that the server pushes to the player's gold and cards, and tells him of
 * it in a notification. Both entry points turn the record into a Deal through readDeal and drop an
 * incomplete one before anything has changed. They bring mainPlayer up to date first and emit the
 * raw record through auctionEvents after that, so whoever listens finds the new gold and cards in
 * place. A closed lot is handled differently for the winner, for the seller and for whoever else
 * hears of it.
 */
#include "app/PushedAuctions.h"

#include "app/Launcher.h"
#include "core/CommonScenes.h"
#include "core/Language.h"
#include "features/auction/AuctionEvents.h"
#include "features/auction/AuctionItem.h"
#include "features/cards/CardOverlay.h"
#include "features/cards/CardsScreen.h"
#include "model/Card.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/NotificationView.h"
#include "ui/ShopParams.h"
#include "ui/Wallet.h"

namespace {

// A lot, and what else is pushed with it.
struct Deal : AuctionItem {
    int cardId = 0;
    // Whose gold it has changed, and how much he has now: one who was outbid, or the seller.
    int payeeId = 0;
    // Empty means that the record doesn't tell, while 0 is an amount like any other.
    std::optional<std::int64_t> payeeGold{};

    const BaseCard& kind() const { return *Card.baseCardWithId(baseId); }

    void fields(auto& f)
    {
        AuctionItem::fields(f);
        f("card_id", cardId);
        f("last_bidder_id", payeeId);
        f("last_bidder_gold", payeeGold);
    }
};

// Nothing if it lacks what the player has to know.
std::optional<Deal> readDeal(const Json& record)
{
    const auto deal = record.as<Deal>();
    // A record without a leader is refused, while a leader of 0 stands for nobody and needs no
    // name.
    const auto leader = record["max_bidder_id"].asInteger();
    const bool isLeaderKnown = leader && (*leader == 0 || !deal.lastBidderName.empty());
    // Only the payee needs the amount, so a record without it still serves everybody else. The
    // dereference in takeGold rests on this check.
    const bool isGoldKnown = deal.payeeId != mainPlayer.id || deal.payeeGold;
    if (!AuctionItem::fromRecord(record) || deal.ownerId == 0 || !isLeaderKnown || !isGoldKnown)
        return {};
    return deal;
}

void takeGold(const Deal& deal)
{
    if (deal.payeeId == mainPlayer.id)
        mainPlayer.gold = *deal.payeeGold;
}

void announce(const char* key, const Deal& deal)
{
    notifications.post({.text = Language.localizedString(key, {{"name", deal.lastBidderName},
                                                               {"cardName", deal.kind().name},
                                                               {"price", Language.mediumAmount(deal.bidPrice)}}),
                        .buttonLabel = Language["Auction House"],
                        .action = [] { scenes.gotoScene(ShopParams{ShopParams::auctionTab}); },
                        .duration = NotificationView::Duration::brief});
}

void winCard(const Deal& deal)
{
    // A load may have brought it already.
    if (!mainPlayer.card(deal.cardId))
        mainPlayer.addCard(
            {.id = deal.cardId, .baseId = deal.baseId, .userId = mainPlayer.id, .power = deal.cardPower});
    CardsScreen::refreshIfLoaded();
    const auto showCard = [id = deal.cardId] {
        // The card's pages lead back to the screen beneath, which at a start may still be that of the load.
        if (scenes.currentPath() == LoadingParams::scenePath && !launcher.isAtWork())
            scenes.gotoScene(HomeParams{});
        // A lesson may have begun there.
        if (wallet.isShowingTutorial())
            return;
        // Looked up again by id when the button is pressed, as the card may be gone by then.
        if (const UserCard* card = mainPlayer.card(id))
            showCardOverlay({.card = *card});
    };
    notifications.post({.text = Language.localizedString("Won the auction", {{"cardName", deal.kind().name}}),
                        .image = "Cards/" + deal.kind().picture(),
                        .buttonLabel = Language["View"],
                        .action = showCard});
}

void endOwnSale(const Deal& deal)
{
    takeGold(deal);
    // With a buyer the card leaves the seller. Without one he keeps it, and its mark of being in
    // use is cleared.
    if (deal.lastBidderId != 0) {
        mainPlayer.removeCard(deal.cardId);
        CardsScreen::refreshIfLoaded();
        return announce("Has been bought", deal);
    }
    if (UserCard* card = mainPlayer.card(deal.cardId))
        card->cardUsedForBuilding = false;
    CardsScreen::refreshIfLoaded();
    announce("Has not been bought", deal);
}

} // namespace

void takeAuctionBid(const Json& record)
{
    const auto deal = readDeal(record);
    const bool isOwner = deal && deal->ownerId == mainPlayer.id;
    // A bid without a bidder is no news, and neither is the player's own, unless the lot is his.
    if (!deal || deal->lastBidderId == 0 || (!isOwner && deal->lastBidderId == mainPlayer.id))
        return;
    // The seller's gold is brought in by endOwnSale when the lot closes. Here a payeeId of 7 with
    // a payeeGold of 300 leaves player 7 with exactly 300, not with 300 more.
    if (!isOwner)
        takeGold(*deal);
    auctionEvents.auctionBid.emit(record);
    announce(isOwner ? "Bid on one of your cards" : "Out bid you", *deal);
}

void takeAuctionSale(const Json& record)
{
    const auto deal = readDeal(record);
    if (!deal || deal->cardId == 0 || deal->cardPower == 0)
        return;
    if (deal->lastBidderId == mainPlayer.id) {
        winCard(*deal);
    } else if (deal->ownerId == mainPlayer.id) {
        endOwnSale(*deal);
    } else {
        takeGold(*deal);
        announce("Bidding has closed", *deal);
    }
    auctionEvents.auctionBid.emit(record);
}
