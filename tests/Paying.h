/*
 * Drives a purchase from the shop item through the phone number and the payment page to the link
 * that returns with a receipt. The fixture Payments keeps the server's world apart from the
 * running game, so a game can be killed and started again over the same accounts. A test calls
 * begin first, then buy or openPage, and then followLink with a receipt from order; wealth and
 * outcomes show what has arrived.
 */
#pragma once

#include "core/Constants.h"
#include "data/GameData.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/payments/PaymentScenes.h"
#include "features/payments/PurchaseComponent.h"
#include "model/Player.h"
#include "scene/TextField.h"
#include "server/Account.h"
#include "server/Ledger.h"
#include "tests/Launch.h"
#include "ui/ActivityIndicatorView.h"

// An item id of the shop. In receipts and links the same product goes by its pack type, which is
// 1.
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

// From the phone overlay to the payment page.
inline void givePhoneNumber(TestGame& game)
{
    // The field is filled in already if a number was accepted before, and typing is then left out.
    pressWhenThere(game, "mobileField");
    if (game.get<TextField>("mobileField").text().empty())
        game.type("09121234567");
    pressWhenThere(game, "Continue");
    pressWhenThere(game, "Done Button");
}

// In his pocket and in the bank.
inline std::int64_t wealth()
{
    return mainPlayer.gold + (mainPlayer.bankBuilding ? std::int64_t(mainPlayer.bankBuilding->gold) : 0);
}

inline std::int64_t wealthOnServer(TestGame& game)
{
    return game.account().gold + game.account().bank.balance;
}

inline bool nothingIsLeftWaiting()
{
    return !activityIndicator.isShowing() && !notLoading;
}

// One device, whose game can be killed and started again.
class Payments : public testing::Test {
protected:
    // The old game goes first, before its world is replaced. The wealth is read last, from the
    // player of the new game.
    void begin(const std::string& storeType)
    {
        game.reset();
        store = storeType;
        world = std::make_shared<TestWorld>();
        outcomes.clear();
        game.emplace(TestGame::Options{.scene = "Scenes.Home", .store = store, .world = world});
        before = wealth();
    }

    // Keeps the world and the outcomes. The game has merely been started afterwards, so a test can
    // still send a link before the player is loaded.
    void restart()
    {
        game.emplace(TestGame::Options{.store = store, .world = world});
        game->start();
    }

    void buy(int itemId = firstGoldPack) { buy(shopProduct(itemId)); }
    void buy(const Purchase& purchase)
    {
        // Outcomes read like "1 bought": the pack type, a space and the news. A failure without a
        // text leaves "1 ".
        const auto note = [this, type = purchase.packType](const std::string& text) {
            outcomes.push_back(concat(type, ' ', text));
        };
        SKComponent.buy(purchase, {.didPurchaseItemWithId = [note](const Grants&) { note("bought"); },
                                   .successToBuyAvatar = [note](const std::vector<int>&) { note("avatars"); },
                                   .failedToBuyItem = [note](const Failure& failure) { note(failure.text); }});
        game->advance(200);
        if (scenes.overlayPath() == PaymentPhoneParams::scenePath)
            givePhoneNumber(*game);
    }

    // Opens the payment page, and leaves it without having paid.
    void openPage(const Purchase& purchase = shopProduct(firstGoldPack))
    {
        buy(purchase);
        pressWhenThere(*game, "Close");
    }

    void followLink(const std::string& url)
    {
        game->send(SystemEvent{SystemEvent::Type::applicationOpen, url});
        game->advance(400);
    }

    static std::string linkTo(const std::string& rest) { return Constants.Sibche_APIKey + "://micropayment/" + rest; }

    // Opens an order on the server without any page, and gives the receipt that a payment page
    // would send back.
    std::string order(int packType, int playerId = 0)
    {
        std::string receipt;
        world->server.perform(
            [&](standin::Call& call) { receipt = openOrder(call, *standin::findProduct(packType), playerId); });
        return receipt;
    }

    // Receipts for steps of the ladder go to another endpoint and aren't among these.
    std::vector<Json> receipts() const { return game->requests(API_BuyGoldPack); }

    std::string store;
    std::shared_ptr<TestWorld> world;
    std::vector<std::string> outcomes;
    std::optional<TestGame> game;
    std::int64_t before = 0;
};
