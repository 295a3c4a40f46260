/*
 * Carries out purchases and answers the questions about items that the shop's views share.
 * ShopItem::action() chooses the way by the row's itemType: card packs and boosts are asked of the
 * game's server, while store products go through SKComponent. Results come back through the
 * callbacks in item.delegate, which are called after the player's data has taken in the server's
 * grants.
 */
#include "features/shop/ShopItem.h"

#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Network.h"
#include "core/ServerTime.h"
#include "data/GameData.h"
#include "features/payments/PurchaseComponent.h"
#include "features/shop/ShopEndpoints.h"
#include "model/AchievementManager.h"
#include "model/CardUtils.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "rules/Packs.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/ShopParams.h"
#include "ui/WarningOverlay.h"

namespace {

// The caller's body carries what is special to the purchase, such as the hero chosen in buyHero(),
// and the pack's id is added here.
void buyCardPack(const ShopItem& item, Json body)
{
    // A silent item gets no indicator. Otherwise the reply handler keeps the hold, so it lasts
    // while the request is under way.
    const auto busy = item.isSilent ? nullptr : activityIndicator.hold(Language["Purchasing"]);
    // The item is copied, since the caller's may be gone when the reply comes.
    const auto take = [item, busy](const Json& data) {
        // The grants are taken before the callback, so that it finds the new cards already with
        // the player.
        const Grants grants = takeGrants(data);
        const ShopItem::Contents contents{.cards = CardUtils::idsOf(grants.cards),
                                          .heroes = data["base_card_id_set"].as<std::vector<int>>()};
        callIfSet(item.delegate.successToBuyItem, item, contents);
        AchievementManager.buyCardPacks(item.id);
    };
    body.set("type", item.id);
    network.request(
        {.path = API_BuyCardPack, .body = body, .onFailure = item.delegate.failedToBuyItem, .onReply = take});
}

// Writes the prices from the reply into the game data itself, so whatever reads a boost's row
// afterwards gets the new one.
void takeNextPrices(const Json& prices)
{
    for (auto& [id, row] : gameData.baseShopItems())
        if (row.itemType == ShopItemType::Boost)
            prices[toText(id)].into(row.priceNumber);
}

void buyBoost(const ShopItem& item)
{
    const auto take = [item, busy = activityIndicator.hold(Language["Purchasing"])](const Json& data) {
        takeGrants(data, item.id);
        // Before the callback, so that a view repainted by it shows the next price.
        takeNextPrices(data["next_prices"]);
        callIfSet(item.delegate.successToBuyBoost, item);
    };
    network.request({.path = API_Buy_Boost_Pack,
                     .body = {{"type", item.id}, {"with_nectar", true}},
                     .onFailure = item.delegate.failedToBuyItem,
                     .onReply = take});
}

void buyProduct(const ShopItem& item)
{
    SKComponent.buy(
        Purchase::of(item.row()),
        // The shop's gold or nectar counter shows it.
        {.display = scenes.current()->shown.watch(),
         .didPurchaseItemWithId = [item](const Grants&) { callIfSet(item.delegate.didPurchaseItemWithId, item); },
         .successToBuyAvatar = item.delegate.successToBuyAvatar,
         .failedToBuyItem = item.delegate.failedToBuyItem});
}

} // namespace

const BaseShopItem& shopRow(int id)
{
    // Static, because a reference to it is returned. An unknown id thus yields a row with the
    // picture for a missing image, and callers needn't test for null.
    static const BaseShopItem unknown{.image = Path_MissingImage};
    const BaseShopItem* found = findRow(gameData.baseShopItems(), id);
    return found ? *found : unknown;
}

// Shows the dialog itself, so a caller has only to stop when it returns false.
bool ShopItem::checkRoomForCards() const
{
    const bool hasRoom = Packs::hasRoom(id, mainPlayer.numberOfCards());
    if (!hasRoom)
        showSimpleDialog("Shop", "You have more than 200 cards and can't buy anymore!");
    return hasRoom;
}

void ShopItem::action() const
{
    // The first try at this pack only shows the warning. The achievement earned with it records
    // that, so the next try buys.
    if (id == ShopItemId::CrystalPack && !mainPlayer.achievements.contains(AchievementId::CrystalPackWarning)) {
        showCrystalWarning();
        return AchievementManager.earn(AchievementId::CrystalPackWarning);
    }
    switch (row().itemType) {
    case ShopItemType::CardPack: return buyCardPack(*this, Json::object());
    case ShopItemType::StoreProduct: return buyProduct(*this);
    case ShopItemType::Boost: return buyBoost(*this);
    case ShopItemType::None: break;
    }
}

void ShopItem::buyAgain() const
{
    // Checked before the scene changes, so that a player without room stays where he is.
    if (!checkRoomForCards())
        return;
    scenes.gotoScene(ShopParams::scenePath);
    action();
}

// Goes straight to the request and not through action(), which has no way to pass on the chosen
// hero.
void ShopItem::buyHero(int baseId) const
{
    buyCardPack(*this, {{"base_card_id", baseId}});
}

// Null while no prices are loaded, and for a row without a UID or not in the list. The result
// points into productList, so don't keep it: the shop resets the list at a new level.
const PriceEntry* findPriceEntry(const BaseShopItem& row)
{
    if (!SKComponent.productList || row.UID.empty())
        return nullptr;
    const auto found = std::ranges::find(*SKComponent.productList, row.UID, &PriceEntry::UID);
    return found == SKComponent.productList->end() ? nullptr : &*found;
}

// Grows with the level's multiplier: at 1.5, a base amount of 1000 gives 1500.
double cardPackPriceCap()
{
    return Constants.getShopMultiplier(mainPlayer.level) *
           double(shopRow(ShopItemId::SixthGoldPack).baseCurrencyAmount);
}

// Owning a hero or having seen the tutorial is enough to end the wait.
bool awaitsFirstHero()
{
    return mainPlayer.heroSet.empty() && !settings[Setting::sawHeroTutorialOfShopScene].boolean();
}

bool checkForSale(const Sale& sale)
{
    // The start belongs to the sale and the end doesn't: with 0 seconds left to its end it is
    // over.
    return secondsLeft(sale.startTime) <= 0 && secondsLeft(sale.endTime) > 0;
}

void showCrystalWarning()
{
    const BaseShopItem& pack = shopRow(ShopItemId::CrystalPack);
    scenes.showOverlay(WarningParams{.title = pack.name,
                                     .description = Language["Crystal CardPack Warning"],
                                     .image = pack.image,
                                     .imageWidth = 130,
                                     .imageHeight = 130});
}
