#include "features/payments/Receipts.h"

#include "base/Codecs.h"
#include "base/Log.h"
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
#include "ui/NotificationView.h"

using enum Payment::Road;

// One journey of a receipt to the server.
struct Receipts::Attempt {
    Payment payment;
    // The player waits.
    ActivityIndicatorView::Hold busy{};
    // If the server says that it has given the goods before, the game may still lack them.
    bool needsReload = false;
};

namespace {

constexpr double firstPause = 10'000;
constexpr double longestPause = 300'000;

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
    const double dollars = SKComponent.storeType == StoreType::google ? price : price / tomanPerDollar;
    if (dollars > 0)
        phone.gameAnalytics.businessEvents.push_back({.currency = "USD",
                                                      .amount = 100 * dollars,
                                                      .itemType = "InAppPurchase",
                                                      .itemId = toText(purchase.packType),
                                                      .cartType = Stores::of(SKComponent.storeType).name});
}

void announceArrival()
{
    notifications.post({.text = Language["Purchase Delivered"]});
}

Grants deliver(const Payment& payment, const Json& data)
{
    const Purchase& purchase = payment.purchase;
    if (purchase.bundleId) {
        mainPlayer.canBuyBundle = false;
        retireBundle(*purchase.bundleId);
    }
    if (purchase.isProgressBundle && !payment.isSettled && mainPlayer.ladder)
        ++mainPlayer.ladder->step;
    if (purchase.isSubscription) {
        mainPlayer.isSubscribedToCharkhoneh = true;
        mainPlayer.mobileNumberVerified |= payment.road != bridgeSubscription;
    }
    reportSale(purchase, data["price"].number());
    return takeGrants(data);
}

} // namespace

Receipts::Receipts(PaymentFile& file) : file_(file), pause_(firstPause)
{
    zarnNative.consumePurchaseCallback.connect(life_, [this](bool) {
        for (const Action& next : std::exchange(afterConsumption_, {}))
            next();
    });
}

void Receipts::sendReceipt(Payment payment)
{
    // A store hands an unfinished purchase over again at each start, and a link may be tapped twice.
    const auto isSame = [&](const Payment& kept) { return kept.body["receipt"] == payment.body["receipt"]; };
    if (const auto kept = std::ranges::find_if(file_.all(), isSame); kept != file_.all().end()) {
        const PurchaseDelegate listener = payment.delegate;
        payment = *kept;
        payment.delegate = listener;
    } else {
        payment.id = file_.keep(payment);
        fresh_.insert(payment.id);
    }
    // A link may merely be followed once more.
    if (const auto request = due(payment))
        send({*request, activityIndicator.hold(Language[payment.road == web ? "خرید" : "Purchasing"]),
              request->isAwaited});
}

void Receipts::resend()
{
    pause_ = firstPause;
    sinceLoad_.renew();
    sendAll(true);
    lostWhileLoading_.clear();
}

void Receipts::sendAll(bool followsLoad)
{
    for (const Payment& payment : file_.all())
        if (auto request = payment.isPaid() ? due(payment) : std::nullopt) {
            // Whoever listened has been told of the failure.
            request->delegate = {};
            send({*request, {}, !followsLoad || lostWhileLoading_.contains(payment.id)});
        }
}

void Receipts::tryAgainLater()
{
    if (nextTry_.isActive())
        return;
    nextTry_ = stage.after(sinceLoad_, pause_, [this] { sendAll(false); });
    pause_ = std::min(2 * pause_, longestPause);
}

// The request to send now, if there is one.
std::optional<Payment> Receipts::due(const Payment& payment) const
{
    const bool canSend = mainPlayer.isLoaded() && !gameLoad.isLoading() && !underWay_.contains(payment.id);
    return canSend ? file_.forLoadedPlayer(payment) : std::nullopt;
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
    const Payment& payment = attempt.payment;
    file_.settle(payment.pageId);
    // The load that is under way may have been written before the goods were given, and would take them away again. So
    // the receipt is sent once more after it, now that its player is known.
    if (gameLoad.isLoading()) {
        file_.keep(payment);
        return refuse(attempt, {.text = "It was answered during a load", .isUnanswered = true});
    }
    const Grants grants = deliver(payment, data);
    complete(payment, [=, this] { tellOfSuccess(payment, grants); });
}

void Receipts::refuse(const Attempt& attempt, const Failure& failure)
{
    const Payment& payment = attempt.payment;
    log1("A receipt has failed:", failure.text);

    if (isUndecided(failure)) {
        underWay_.erase(payment.id);
        fresh_.erase(payment.id);
        if (gameLoad.isLoading())
            lostWhileLoading_.insert(payment.id);
        tryAgainLater();
        // As unanswered it offers the reload, after which it is sent again.
        if (attempt.busy && !gameLoad.isLoading())
            tellOfFailure(payment, {.text = paymentPending, .isUnanswered = true});
    } else if (failure.code == ErrorCode::AlreadyDelivered) {
        // Whoever waits reads it at once: the store may be late, or never answer.
        if (attempt.busy && attempt.needsReload) {
            offerReload("Bundle Title", failure.text);
            return complete(payment, [] {});
        }
        complete(payment, [payment, needsReload = attempt.needsReload, text = failure.text, this] {
            // He may have reloaded by then, and has the goods.
            const Action tell = [text, load = sinceLoad_.watch()] {
                load.isAlive() ? offerReload("Bundle Title", text) : announceArrival();
            };
            if (needsReload)
                whenFree(life_, tell);
            else if (payment.isAwaited && !fresh_.contains(payment.id))
                whenFree(life_, announceArrival);
        });
    } else if (payment.road == apple) {
        complete(payment, [=, this] { tellOfFailure(payment, failure); });
    } else {
        underWay_.erase(payment.id);
        const std::optional<Payment> link = file_.passOn(payment);
        if (!link)
            tellOfFailure(payment, failure);
        else if (const auto next = due(*link))
            send({*next, attempt.busy, attempt.needsReload});
    }
}

void Receipts::tellOfSuccess(const Payment& payment, const Grants& grants)
{
    const PurchaseDelegate& delegate = payment.delegate;
    // Whoever sells the membership doesn't show the chance box, which it has opened.
    if (!delegate.didPurchaseItemWithId || payment.purchase.isSubscription ||
        payment.screenPath != scenes.currentPath())
        updateUIAfterRewards();
    if (grants.isBanked)
        whenFree(life_, [] { notifications.post({.text = Language["Gold Has Been Banked"]}); });
    else if (!delegate.isHeard())
        whenFree(life_, announceArrival);
    if (payment.road == bridgeSubscription)
        callIfSet(delegate.subscriptionCallback);
    else
        callIfSet(delegate.didPurchaseItemWithId, grants);
    // They are chosen from on a screen of their own, which mustn't break off a battle.
    if (!grants.avatars.empty() && delegate.successToBuyAvatar)
        whenFree(life_, std::bind_front(delegate.successToBuyAvatar, grants.avatars));
}

// Nobody listens for a purchase of an earlier run.
void Receipts::tellOfFailure(const Payment& payment, const Failure& failure)
{
    if (!payment.isAwaited || payment.playerId != mainPlayer.id)
        return;
    if (payment.delegate.failedToBuyItem)
        payment.delegate.failedToBuyItem(failure);
    else
        whenFree(life_, [failure] { showPurchaseFailure("Purchase")(failure); });
}

// Once the game has started, and in place of no other dialog. It is for nobody but the player who is loaded now.
void Receipts::whenFree(const Life& owner, Action tell)
{
    stage.await(owner, isPlayerFree, [tell = std::move(tell), playerId = mainPlayer.id] {
        if (playerId == mainPlayer.id)
            tell();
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
    pause_ = firstPause;
}
