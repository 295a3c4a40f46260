#pragma once

#include "TestGame.h"
#include "features/shop/ShopView.h"
#include "model/Player.h"
#include "server/Account.h"
#include "server/Catalogue.h"
#include "ui/ShopParams.h"

// Opens the shop at that tab, and waits for its prices.
inline void openShop(TestGame& game, int tab)
{
    game.open(ShopParams::scenePath, ShopParams{tab});
    game.advance(300);
}

// Brings the item's card into sight, and presses its button.
inline void pressBuy(TestGame& game, int itemId)
{
    const std::string card = concat("item", itemId);
    dynamic_cast<ShopView&>(*game.get("shelf").parent()).scrollTo(itemId, 0);
    game.tap(card + ".buy");
    game.advance(300);
}

// Gives the player plain cards until he has so many, and loads him again.
inline void fillBasket(TestGame& game, int count)
{
    game.changeAccount([count](standin::Call& call, standin::Account& account) {
        while (std::ssize(account.cards) < count)
            account.giveCard(call, standin::catalogue().baseCards.begin()->second);
    });
    game.load();
}
