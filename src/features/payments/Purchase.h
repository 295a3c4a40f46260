#pragma once

#include "base/Life.h"
#include "data/BaseShopItems.h"
#include "features/payments/Grants.h"
#include "model/Offers.h"

// What is being bought for money.
struct Purchase {
    // By which the game server knows the product.
    int packType = 0;
    // By which the stores do. Samsung's is the same, unless it is named.
    std::string productId{};
    std::string samsungId{};
    std::optional<int> bundleId{};
    bool isSubscription = false;
    // A step of the ladder.
    bool isProgressBundle = false;

    bool operator==(const Purchase&) const = default;

    static Purchase of(const BaseShopItem& item);
    static Purchase ofBundle(int bundleId, const GoldPackInfo& product);
    static Purchase ofLadderStep(const GoldPackInfo& product);
    // The shop's product of that id, or the loaded player's bundle; of any other, the id alone is known.
    static Purchase ofProduct(const std::string& productId);

    void fields(auto& f)
    {
        f("packType", packType);
        f("productId", productId);
        f("samsungId", samsungId);
        f("bundleId", bundleId);
        f("isSubscription", isSubscription);
        f("isProgressBundle", isProgressBundle);
    }
};

// What a store says that doesn't sell it.
inline constexpr char notForSale[] =
    "We thank you for your interest, however gold purchasing is currently unavailable.\nThank you.";
// What the player reads who may have been charged, though nothing has come yet.
inline constexpr char paymentPending[] = "Purchase timeout";

// Who hears how one purchase ends, which may be long after the view that began it has gone. So guard only what that
// view alone could show. Any may be left out.
//
// The player has his goods whether or not anybody listens. A success may still follow "Purchase timeout" or the error
// of a payment page, and nothing at all is heard of a payment page that the player just leaves.
struct PurchaseDelegate {
    // Of the view that shows what has come, if the callbacks don't tell of it wherever the player is. Once it has gone,
    // a banner tells him.
    std::optional<Life::Watch> display{};
    // The grants are taken by then, a bundle is retired, and the ladder has moved on.
    std::function<void(const Grants&)> didPurchaseItemWithId{};
    // After that, if there were avatars. A free slot ends with this alone.
    std::function<void(const std::vector<int>& avatars)> successToBuyAvatar{};
    // In place of the first, for a store that sells the membership as a subscription.
    Action subscriptionCallback{};
    // The text is empty if there is nothing to say: the player has backed out, or has been told already.
    FailureCallback failedToBuyItem{};

    // Whether the player notices a success.
    bool isHeard() const { return (didPurchaseItemWithId || subscriptionCallback) && (!display || display->isAlive()); }
};

// The one dialog of a failed purchase, be it for money, gold or nectar. It offers the reload where the outcome is
// unknown, and the store's application where that is missing; without a text it shows nothing. The reload has the same
// title unless it is given its own.
FailureCallback showPurchaseFailure(std::string title, std::string reloadTitle = {});
