#include "features/payments/Receipts.h"

#include "base/Codecs.h"
#include "base/Log.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/ErrorCode.h"
#include "core/Language.h"
#include "core/Network.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/payments/PurchaseComponent.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"

using enum Payment::Road;

// One journey of a receipt to the server.
struct Receipts::Attempt {
    Payment payment;
    // The player waits, unless a load has brought it about.
    ActivityIndicatorView::Hold busy{};
};

namespace {

// The server hasn't got as far as the receipt, or nobody knows what it has made of it.
bool isUndecided(const Failure& failure)
{
    using namespace ErrorCode;
    constexpr int codes[] = {Unexpected, AccountBlocked, Inconsistency, AccessDenied, Maintenance, PlayingElsewhere};
    return failure.isUnanswered || std::ranges::count(codes, failure.code.value_or(0)) > 0;
}

void reportSale(const Purchase& purchase, double price)
{
    constexpr double tomanPerDollar = 100'000;
    const double dollars = SKComponent.storeType == "google" ? price : price / tomanPerDollar;
    if (dollars > 0)
        phone.gameAnalytics.businessEvents.push_back({.currency = "USD",
                                                      .amount = 100 * dollars,
                                                      .itemType = "InAppPurchase",
                                                      .itemId = toText(purchase.packType),
                                                      .cartType = SKComponent.storeType});
}

Grants deliver(const Payment& payment, const Json& data)
{
    const Purchase& purchase = payment.purchase;
    if (purchase.bundleId) {
        mainPlayer.canBuyBundle = false;
        retireBundle(*purchase.bundleId);
    }
    if (purchase.isProgressBundle && mainPlayer.ladder)
        ++mainPlayer.ladder->step;
    if (purchase.isSubscription) {
        mainPlayer.isSubscribedToCharkhoneh = true;
        mainPlayer.mobileNumberVerified |= payment.road != bridgeSubscription;
    }
    reportSale(purchase, data["price"].number());
    return takeGrants(data);
}

void tellOfSuccess(const Payment& payment, const Grants& grants)
{
    const PurchaseDelegate& delegate = payment.delegate;
    if (!delegate.didPurchaseItemWithId || payment.screenPath != scenes.currentPath())
        updateUIAfterRewards();
    if (payment.road == bridgeSubscription)
        callIfSet(delegate.subscriptionCallback);
    else
        callIfSet(delegate.didPurchaseItemWithId, grants);
    if (!grants.avatars.empty())
        callIfSet(delegate.successToBuyAvatar, grants.avatars);
}

} // namespace

Receipts::Receipts(PaymentFile& file) : file_(file)
{
    zarnNative.consumePurchaseCallback.connect(life_, [this](bool) {
        if (afterConsumption_.empty())
            return;
        const Action next = std::move(afterConsumption_.front());
        afterConsumption_.pop_front();
        next();
    });
}

void Receipts::sendReceipt(Payment payment)
{
    // A store hands an unfinished purchase over again at each start, and a link may be tapped twice.
    const auto isSame = [&](const Payment& kept) { return kept.body["receipt"] == payment.body["receipt"]; };
    const PurchaseDelegate delegate = std::exchange(payment.delegate, {});
    if (const auto kept = std::ranges::find_if(file_.all(), isSame); kept != file_.all().end())
        payment = *kept;
    else
        payment.id = file_.keep(payment);
    payment.delegate = delegate;
    if (canSend(payment))
        send({payment, activityIndicator.hold(Language[payment.road == web ? "خرید" : "Purchasing"])});
}

void Receipts::resend()
{
    for (const Payment& payment : file_.all())
        if (payment.isPaid() && canSend(payment))
            send({payment});
}

bool Receipts::canSend(const Payment& payment) const
{
    return mainPlayer.isLoaded() && !gameLoad.isLoading() && !underWay_.contains(payment.id) &&
           (payment.playerId == mainPlayer.id || payment.playerId == 0);
}

void Receipts::send(const Attempt& attempt)
{
    const Payment& payment = attempt.payment;
    underWay_.insert(payment.id);
    network.request({.path = payment.purchase.isProgressBundle ? API_BuyProgressBundle : API_BuyGoldPack,
                     .body = payment.body,
                     .onFailure = life_.guard([=, this](const Failure& failure) { refuse(attempt, failure); }),
                     .onWholeReply = life_.guard([=, this](const Json& reply) { accept(attempt, reply["data"]); })});
}

void Receipts::accept(const Attempt& attempt, const Json& data)
{
    file_.remove(attempt.payment.openId);
    const Grants grants = deliver(attempt.payment, data);
    complete(attempt.payment, [attempt, grants] { tellOfSuccess(attempt.payment, grants); });
}

void Receipts::refuse(const Attempt& attempt, const Failure& failure)
{
    const Payment& payment = attempt.payment;
    log1("A receipt has failed:", failure.text);

    if (isUndecided(failure)) {
        underWay_.erase(payment.id);
        // As unanswered it offers the reload, after which it is sent again.
        if (attempt.busy && !gameLoad.isLoading())
            tellOfFailure(payment, {failure.code ? failure.text : "Network error", failure.code, true});
    } else if (failure.code == ErrorCode::AlreadyDelivered) {
        // One that is sent again follows a load, which has brought the goods.
        complete(payment, [attempt] {
            if (attempt.busy)
                offerReload("Bundle Title", "Network error");
        });
    } else if (payment.road == apple) {
        complete(payment, [=, this] { tellOfFailure(payment, failure); });
    } else {
        passOn(payment);
        forget(payment);
        tellOfFailure(payment, failure);
    }
}

// A link doesn't say whose it is. So one that is refused may be for a page that another player has opened before.
void Receipts::passOn(const Payment& refused)
{
    const auto earlier = file_.findOpen([&](const Payment& open) {
        return open.road == web && open.id < refused.openId && open.playerId != refused.playerId;
    });
    if (earlier)
        file_.keep(earlier->paidByLink(refused.body["receipt"].text()));
}

// Nobody listens for a purchase of an earlier run. Its dialog waits until the game has started, and replaces no other.
void Receipts::tellOfFailure(const Payment& payment, const Failure& failure)
{
    constexpr double pause = 500;
    if (payment.delegate.failedToBuyItem)
        return payment.delegate.failedToBuyItem(failure);
    telling_.renew();
    stage.every(telling_, pause, [this, failure] {
        if (scenes.overlay() || scenes.currentPath() == LoadingParams::scenePath)
            return;
        showPurchaseFailure("Purchase")(failure);
        telling_.renew();
    });
}

// Tells the store that it need not keep the purchase any longer.
void Receipts::complete(const Payment& payment, Action next)
{
    const Action end = [=, this] {
        forget(payment);
        next();
    };
    if (payment.road == bridge) {
        afterConsumption_.push_back(end);
        return zarnNative.consumePurchase(payment.body["token"].text());
    }
    if (payment.road == apple)
        phone.store.finishTransaction(
            {.productId = payment.productId(), .receipt = base64::decode(payment.body["receipt"].text()).value_or("")});
    end();
}

void Receipts::forget(const Payment& payment)
{
    underWay_.erase(payment.id);
    file_.remove(payment.id);
}
