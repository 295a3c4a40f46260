#pragma once

#include "data/GameData.h"
#include "features/payments/PurchaseComponent.h"
#include "model/Player.h"
#include "scene/TextField.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "ui/ActivityIndicatorView.h"

inline constexpr int firstGoldPack = 10;
// What it gives the sample player, whose level multiplies it.
inline constexpr int packGold = 2500;

inline Purchase shopProduct(int itemId)
{
    return Purchase::of(gameData.baseShopItems().at(itemId));
}

inline int consumptions()
{
    return int(std::ranges::count(zarnNative.calls(), "consumePurchase", &NativeBridge::Call::function));
}

// Waits until it can be pressed, be it the game's or the phone's, and lets what follows settle.
inline void pressWhenThere(TestGame& game, const std::string& name)
{
    ASSERT_TRUE(game.advanceUntil([&] { return game.canReach(name); }, 3000)) << name << '\n' << game.tree();
    game.advance(300);
    game.tap(name);
    game.advance(400);
}

// From the phone overlay to the payment page.
inline void givePhoneNumber(TestGame& game)
{
    pressWhenThere(game, "mobileField");
    if (game.get<TextField>("mobileField").text().empty())
        game.type("09121234567");
    pressWhenThere(game, "Continue");
    pressWhenThere(game, "Done Button");
}

// In his pocket and in the bank.
inline std::int64_t wealth()
{
    return mainPlayer.gold + (mainPlayer.bankBuilding ? mainPlayer.bankBuilding->gold : 0);
}

inline std::int64_t wealthOnServer(TestGame& game)
{
    return game.account().gold + game.account().bank.balance;
}

inline bool nothingIsLeftWaiting()
{
    return !activityIndicator.isShowing() && !notLoading;
}
