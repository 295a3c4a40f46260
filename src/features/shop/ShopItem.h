#pragma once

#include "base/Signal.h"
#include "core/Failure.h"
#include "data/BaseShopItems.h"

struct PriceEntry;
struct Sale;

// A row of the shop's table. For an id that the table lacks, one with the missing picture that buys nothing.
const BaseShopItem& shopRow(int id);

// Such a row with the way to buy it: `ShopItem{.id = 3, .delegate = ...}.action()`. It is a plain value,
// and a purchase keeps its own copy, so each reports to the one who has begun it.
struct ShopItem {
    // What a card pack has brought.
    struct Contents {
        // The ids of the cards, which are the player's by now.
        std::vector<int> cards{};
        // The base cards of which the hero pack lets him choose one.
        std::vector<int> heroes{};
    };

    // Any of these may be left out. They outlive the view that buys, so guard what concerns that alone.
    struct Delegate {
        std::function<void(const ShopItem&, const Contents&)> successToBuyItem{};
        // The boosts' rows have their next prices by then.
        std::function<void(const ShopItem&)> successToBuyBoost{};
        std::function<void(const std::vector<int>& avatars)> successToBuyAvatar{};
        // Gold or nectar has arrived.
        std::function<void(const ShopItem&)> didPurchaseItemWithId{};
        FailureCallback failedToBuyItem{};
    };

    int id = 0;
    Delegate delegate{};
    // A card pack is bought without the busy indicator.
    bool isSilent = false;

    const BaseShopItem& row() const { return shopRow(id); }
    // If the pack's cards would be too many for the player, a dialog says so.
    bool checkRoomForCards() const;

    // Buys it. The crystal pack only explains itself the first time.
    void action() const;
    // From a screen that shows its cards: goes back to the shop and buys it, if there is room for more.
    void buyAgain() const;
    // The hero pack's second request.
    void buyHero(int baseId) const;
};

// In the price list that is in hand. Null if there is none, or it lacks that row.
const PriceEntry* findPriceEntry(const BaseShopItem& row);
// The shop offers only the card packs that cost less.
double cardPackPriceCap();
// The player has no hero, and has yet to be led to the hero pack.
bool awaitsFirstHero();
// Whether it is running now.
bool checkForSale(const Sale& sale);
// Tells what is special about crystal cards.
void showCrystalWarning();
