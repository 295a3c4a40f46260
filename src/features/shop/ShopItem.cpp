#include "features/shop/ShopItem.h"

#include "core/Dialogs.h"
#include "core/Endpoints.h"
#include "core/FileNames.h"
#include "core/Language.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "rules/Packs.h"
#include "ui/ActivityIndicatorView.h"

namespace {

void buyCardPack(const ShopItem& item, Json body)
{
    const auto busy = item.isSilent ? nullptr : activityIndicator.hold(Language["Purchasing"]);
    const auto take = [item, busy](const Json& data) {
        ShopItem::Contents contents{.heroes = data["base_card_id_set"].as<std::vector<int>>()};
        for (auto& [id, card] : readUserCards(data["cards"])) {
            card.applyPowerBoostToCard();
            mainPlayer.cards[id] = card;
            contents.cards.push_back(id);
        }
        data["gold"].into(mainPlayer.gold);
        data["nectar"].into(mainPlayer.nectar);
        callIfSet(item.delegate.successToBuyItem, item, contents);
        AchievementManager.buyCardPacks(item.id);
    };
    body.set("type", item.id);
    network.request(
        {.path = API_BuyCardPack, .body = body, .onFailure = item.delegate.failedToBuyItem, .onReply = take});
}

} // namespace

const BaseShopItem& ShopItem::row() const
{
    static const BaseShopItem unknown{.image = Path_MissingImage};
    const BaseShopItem* found = findRow(gameData.baseShopItems(), id);
    return found ? *found : unknown;
}

bool ShopItem::checkRoomForCards() const
{
    const bool hasRoom = Packs::hasRoom(id, mainPlayer.numberOfCards());
    if (!hasRoom)
        showSimpleDialog("Shop", "You have more than 200 cards and can't buy anymore!");
    return hasRoom;
}

void ShopItem::action() const
{
    if (row().itemType == ShopItemType::CardPack)
        buyCardPack(*this, Json::object());
}

void ShopItem::buyHero(int baseId) const
{
    buyCardPack(*this, {{"base_card_id", baseId}});
}
