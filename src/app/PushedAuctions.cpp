#include "app/PushedAuctions.h"

#include "core/Language.h"
#include "features/auction/AuctionEvents.h"
#include "features/cards/CardOverlay.h"
#include "model/Card.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/NotificationView.h"
#include "ui/Screen.h"
#include "ui/ShopParams.h"

namespace {

struct Deal {
    std::optional<int> ownerId{};
    // Who leads, or has bought the card. 0 for nobody.
    std::optional<int> bidderId{};
    std::string bidderName{};
    std::optional<std::int64_t> price{};
    std::optional<int> cardId{};
    std::optional<std::int64_t> power{};
    int baseId = 0;
    // Whose gold it has changed, and how much he has now: one who was outbid, or the seller.
    int payeeId = 0;
    std::optional<std::int64_t> payeeGold{};

    void fields(auto& f)
    {
        f("owner_id", ownerId);
        f("max_bidder_id", bidderId);
        f("max_bidder_name", bidderName);
        f("max_bid", price);
        f("card_id", cardId);
        f("power", power);
        f("base_card_id", baseId);
        f("last_bidder_id", payeeId);
        f("last_bidder_gold", payeeGold);
    }

    const BaseCard* kind() const { return Card.baseCardWithId(baseId); }
    bool isComplete() const
    {
        return ownerId && bidderId && kind() && (payeeId != mainPlayer.id || payeeGold) &&
               (*bidderId == 0 || !bidderName.empty());
    }
};

void takeGold(const Deal& deal)
{
    if (deal.payeeId != mainPlayer.id)
        return;
    mainPlayer.gold = *deal.payeeGold;
    if (Screen* screen = Screen::current())
        screen->updateGold();
}

void announce(const char* key, const Deal& deal)
{
    notifications.post(
        {.text = Language.localizedString(key, {{"name", deal.bidderName},
                                                {"cardName", deal.kind()->name},
                                                {"price", Language.mediumAmount(deal.price.value_or(0))}}),
         .buttonLabel = Language["Auction House"],
         .action = [] { scenes.gotoScene(ShopParams{ShopParams::auctionTab}); },
         .duration = NotificationView::Duration::brief});
}

void winCard(const Deal& deal)
{
    // A load may have brought it already.
    if (!mainPlayer.card(*deal.cardId))
        mainPlayer.addCard({.id = *deal.cardId, .baseId = deal.baseId, .userId = mainPlayer.id, .power = *deal.power});
    const auto showCard = [id = *deal.cardId] {
        if (const UserCard* card = mainPlayer.card(id))
            showCardOverlay({.card = *card});
    };
    notifications.post({.text = Language.localizedString("Won the auction", {{"cardName", deal.kind()->name}}),
                        .image = "Cards/" + deal.kind()->picture(),
                        .buttonLabel = Language["View"],
                        .action = showCard});
}

void endOwnSale(const Deal& deal)
{
    takeGold(deal);
    if (*deal.bidderId != 0) {
        mainPlayer.removeCard(*deal.cardId);
        return announce("Has been bought", deal);
    }
    if (UserCard* card = mainPlayer.card(*deal.cardId))
        card->cardUsedForBuilding = false;
    announce("Has not been bought", deal);
}

} // namespace

void takeAuctionBid(const Json& record)
{
    const auto deal = record.as<Deal>();
    const bool isOwner = deal.ownerId == mainPlayer.id;
    if (!deal.isComplete() || deal.bidderId == 0 || (!isOwner && deal.bidderId == mainPlayer.id))
        return;
    if (!isOwner)
        takeGold(deal);
    auctionEvents.auctionBid.emit(record);
    announce(isOwner ? "Bid on one of your cards" : "Out bid you", deal);
}

void takeAuctionSale(const Json& record)
{
    const auto deal = record.as<Deal>();
    if (!deal.isComplete() || !deal.cardId || (deal.bidderId != 0 && !(deal.power && deal.price)))
        return;
    if (deal.bidderId == mainPlayer.id) {
        winCard(deal);
    } else if (deal.ownerId == mainPlayer.id) {
        endOwnSale(deal);
    } else {
        takeGold(deal);
        announce("Bidding has closed", deal);
    }
    auctionEvents.auctionBid.emit(record);
}
