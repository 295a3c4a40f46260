/*
 * Takes a purchase from the store's sheet to a receipt or a failure. A start keeps the payment in
 * the payment file, sets up the wait and hands the product to the native bridge or to Apple's
 * service. Results come back through signals, are matched to an open payment by road and product,
 * and go on to Receipts or to the payment's delegate. The wait and the payment end separately: a
 * timeout clears the wait, yet the kept payment can still be matched by a late result.
 */
#include "features/payments/StorePayments.h"

#include "base/Codecs.h"
#include "base/Files.h"
#include "core/Language.h"
#include "features/payments/PurchaseComponent.h"
#include "model/Player.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"

using enum Payment::Road;

namespace {

// At one look per 500, a wait of 120'000 leaves room for about 240 looks at the callback file.
constexpr double patience = 120'000;
constexpr double pollPeriod = 500;

// The native layer writes a failure here if it can't call back.
std::string callbackFile()
{
    return platform.folders.documents + "nativeCallback.txt";
}

// From the native layer's words.
Failure failureOf(const std::string& reason)
{
    using enum Failure::Cause;
    // Only one reason has a cause of its own. The text is passed on either way.
    return {.text = reason, .cause = reason == NativeBridge::noStoreApplication ? noStoreApplication : other};
}

// Nothing if the data is not what that road brings.
std::optional<Payment::Proof> readProof(const NativeBridge::PurchaseResult& result, Payment::Road road)
{
    // The data is the receipt as it stands, so it is not parsed. The caller must have checked that
    // there is data.
    if (road == samsung)
        return Payment::Proof{.receipt = *result.data, .signature = result.signature};
    const Json data = Json::parse(*result.data).value_or(Json());
    // Valid JSON can also be a bare number or a list. The caller fails the payment then.
    if (!data.isObject())
        return {};
    const std::string token = data["purchaseToken"].text();
    if (road == bridgeSubscription)
        return Payment::Proof{data["recipt"].text(), token};
    // For a store that goes by token, the token fills both the first and the second place of the
    // proof.
    const bool goesByToken = Stores::of(SKComponent.storeType).goesByToken;
    return Payment::Proof{goesByToken ? token : data["receipt"].text(), token, result.signature};
}

} // namespace

StorePayments::StorePayments(PaymentFile& file, Receipts& receipts) : file_(file), receipts_(receipts)
{
    zarnNative.purchaseCallback.connect(life_, [this](const NativeBridge::PurchaseResult& result) {
        // The road must be the one the payment was started with, since arrive() compares it as
        // well as the product.
        purchaseCallback(result, Build::_storeType == StoreType::samsung ? samsung : bridge);
    });
    zarnNative.subscriptionCallback.connect(
        life_, [this](const NativeBridge::PurchaseResult& result) { purchaseCallback(result, bridgeSubscription); });
}

void StorePayments::startPurchaseWithIdAndUID(Payment payment)
{
    // Both refusals come before the payment is kept, so they leave nothing in the file.
    if (wait_)
        return callIfSet(payment.delegate.failedToBuyItem, Failure{"Purchase already in progress"});
    if (payment.road == apple && !phone.store.canMakePurchases)
        return callIfSet(payment.delegate.failedToBuyItem, Failure{"Purchases disabled on device"});

    // Kept before the store is asked, so that a result finds it however soon it comes. The two
    // holds live in the wait and are let go with it.
    wait_ = Wait{file_.keep(payment), activityIndicator.hold(Language["Purchasing"]), SKComponent.holdNotLoading()};
    stage.after(waiting_, patience, [this] { giveUp(paymentPending); });
    if (payment.road == apple) {
        initAppleStore();
        return phone.store.purchase(payment.productId());
    }
    // Must come before the call below, or a failure written by that very call could be deleted
    // unread.
    checkCallbackFile();
    const std::optional<int> bundleId = payment.purchase.bundleId;
    zarnNative.purchasePackageWithId(payment.productId(), bundleId ? toText(*bundleId) : "",
                                     payment.road == bridgeSubscription);
}

void StorePayments::initAppleStore()
{
    // The flag lets only the first call connect. A second connection would handle each transaction
    // twice.
    if (!std::exchange(appleStoreReady_, true))
        phone.store.transactionEvent.connect(
            life_, [this](const StoreService::Transaction& transaction) { engineTransactionCallback(transaction); });
}

void StorePayments::checkCallbackFile()
{
    // One that is there already tells of an earlier purchase.
    removeFile(callbackFile());
    // Shares its life with the watchdog, so whichever gives up first ends the other too.
    stage.every(waiting_, pollPeriod, [this] {
        if (const auto reason = readFile(callbackFile())) {
            removeFile(callbackFile());
            giveUp(*reason);
        }
    });
}

// The payment stays open, for the store may yet take the money.
void StorePayments::giveUp(const std::string& reason)
{
    // Looked up before stopWaiting(), which clears the id that is needed here. If the payment is
    // no longer open, the wait ends without a word to the delegate.
    const auto payment = file_.findOpen([this](const Payment& open) { return open.id == wait_->paymentId; });
    stopWaiting();
    if (payment)
        callIfSet(payment->delegate.failedToBuyItem, failureOf(reason));
}

void StorePayments::stopWaiting()
{
    // The timers go together with the wait, because giveUp() reads wait_ without checking it.
    waiting_.renew();
    wait_.reset();
}

void StorePayments::purchaseCallback(const NativeBridge::PurchaseResult& result, Payment::Road road)
{
    // Comes before the data is judged, so that a failed result ends the wait as well.
    const Payment payment = arrive(result.productId, road);
    if (!result.data)
        fail(payment, result.error);
    else if (const auto proof = readProof(result, road))
        receipts_.sendReceipt(payment.paidWith(*proof));
    else
        fail(payment, "Failed to parse server response");
}

void StorePayments::engineTransactionCallback(const StoreService::Transaction& transaction)
{
    using enum StoreService::Transaction::State;
    const Payment payment = arrive(transaction.productId, apple);
    // A restored purchase is treated like a new one. Neither is finished here.
    if (transaction.state == purchased || transaction.state == restored)
        return receipts_.sendReceipt(payment.paidWith({base64::encode(transaction.receipt)}));
    // Apple's service delivers an unfinished transaction again, so one that brings no receipt is
    // finished at once.
    phone.store.finishTransaction(transaction);
    fail(payment, transaction.state == failed ? "error:" + transaction.errorText : "");
}

// Gives the payment that a result belongs to, and waits for that no more. Of one that this device has never begun, only
// the product is known.
Payment StorePayments::arrive(const std::string& productId, Payment::Road road)
{
    const auto payment =
        file_.findOpen([&](const Payment& open) { return open.road == road && open.productId() == productId; });
    if (!payment)
        return Payment::open(road, Purchase::ofProduct(productId));
    // A late result for one product must not end the wait for another: if A arrives while B is
    // awaited, B keeps its indicator and its watchdog.
    if (wait_ && wait_->paymentId == payment->id)
        stopWaiting();
    return *payment;
}

void StorePayments::fail(const Payment& payment, const std::string& reason)
{
    // Removed whoever it belongs to, but the delegate hears of it only if its player is the one
    // now playing.
    file_.remove(payment.id);
    if (payment.playerId == mainPlayer.id)
        callIfSet(payment.delegate.failedToBuyItem, failureOf(reason));
}
