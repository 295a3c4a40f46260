/*
 * Asks whether a membership is running, either at the store through the native bridge or at the
 * game server, and can ask the server to cancel it. Both server requests go through post() and
 * differ only in their path.
 */
#include "features/payments/Subscription.h"

#include "core/Language.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "features/payments/PaymentEndpoints.h"
#include "platform/Phone.h"
#include "ui/ActivityIndicatorView.h"

namespace {

void post(const char* path, const Payment::Proof& proof, SubscriptionListener listener, FailureCallback onFailure)
{
    // The payment is opened just to build the request body from the membership and the proof. It
    // is not kept in any file here.
    network.request({.path = path,
                     .body = Payment::open(Payment::Road::bridgeSubscription, membership()).paidWith(proof).body,
                     .onFailure = std::move(onFailure),
                     .onWholeReply = std::move(listener),
                     .isRepeatable = true});
}

} // namespace

void checkSubscription(const std::string& productId, std::function<void(bool)> onAnswer)
{
    // Without a product the answer comes at once, before the store is asked or the indicator is
    // shown.
    if (productId.empty())
        return onAnswer(false);
    const auto busy = activityIndicator.hold(Language["بررسی عضویت"]);
    // The callback holds busy, so the indicator lasts until the callback itself is let go.
    zarnNative.checkSubscriptionWithId(productId, "TEST", [busy, onAnswer](bool isActive) { onAnswer(isActive); });
}

void checkSubscriptionWithServer(const Payment::Proof& proof, SubscriptionListener listener, FailureCallback onFailure)
{
    post(API_CheckSubscription, proof, std::move(listener), std::move(onFailure));
}

void cancelSubscription(const Payment::Proof& proof, SubscriptionListener listener, FailureCallback onFailure)
{
    post(API_CancelSubscription, proof, std::move(listener), std::move(onFailure));
}

Purchase membership()
{
    return Purchase::of(gameData.baseShopItems().at(ShopItemId::Subscription));
}
