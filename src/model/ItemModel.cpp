/*
 * Buys a hero item and enters the reply in `mainPlayer` before the caller's callback runs.
 */
#include "model/ItemModel.h"

#include "core/Endpoints.h"
#include "core/Network.h"
#include "model/Player.h"

void ItemModel::buyHeroItem(int itemId, Action onSuccess, FailureCallback onFailure)
{
    const auto onReply = [=](const Json& data) {
        data["nectar"].into(mainPlayer.nectar);
        // An item that is owned already keeps its wearer, whom `equip(0)` would clear.
        if (ItemModel* item = findRow(mainPlayer.heroItems, itemId); item && !item->isOwned())
            item->equip(0);
        callIfSet(onSuccess);
    };
    network.request({.path = API_BuyHeroItem, .body = {{"id", itemId}}, .onFailure = onFailure, .onReply = onReply});
}
