/*
 * Loads the price list and sends each purchase down the road that its store allows. A price load
 * asks the game server first and, on the apple road, then the phone's store for local prices; the
 * list is set only when all of that has succeeded. Buying turns a Purchase into a Payment, which
 * goes to the web flow, to the store or, with a made-up receipt, straight to Receipts. A receipt
 * that was come by in another way joins the path at that last step. The payment helpers share one
 * PaymentFile.
 */
#include "features/payments/PurchaseComponent.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "core/Network.h"
#include "features/payments/PaymentEndpoints.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "ui/ActivityIndicatorView.h"

using enum Payment::Road;

namespace {

constexpr Seconds priceListLifetime = 300;

// Nothing where it can't be bought.
std::optional<Payment::Road> roadOf(StoreType store, const Purchase& purchase)
{
    // Asked before the table of stores, so a player who may use the web gateway never gets the
    // apple road, and his price list is the server's alone.
    if (store == StoreType::appstore && mainPlayer.canUseVitrin)
        return web;
    // It sells only the steps of the ladder.
    if (store == StoreType::zarn && !purchase.isProgressBundle)
        return {};
    const auto road = Stores::of(store).road;
    // Only on the bridge has a subscription a road of its own. Elsewhere it is paid for like a
    // pack.
    return road == bridge && purchase.isSubscription ? bridgeSubscription : road;
}

// Random, because sendReceipt takes a receipt that it already keeps for the same payment, and two
// test purchases have to count as two.
std::string madeUpReceipt()
{
    std::string receipt(16, ' ');
    for (char& letter : receipt)
        letter = char(dice.between(' ', '~'));
    return receipt;
}

void buyAvatarPackWithFreeSlot(const PurchaseDelegate& delegate)
{
    // The callback owns the hold on the indicator, so the hold lasts as long as the request keeps
    // the callback.
    const auto take = [delegate, busy = activityIndicator.hold(Language["Purchasing"])](const Json& data) {
        --mainPlayer.avatarnumFreeSlots;
        // The next pack may cost money, and its card has to say so.
        updateUIAfterRewards();
        if (const Grants grants = takeGrants(data); !grants.avatars.empty())
            callIfSet(delegate.successToBuyAvatar, grants.avatars);
    };
    // An unanswered failure goes to the delegate as it is. A refusal reaches it empty, because the
    // reload offer shows the text.
    const auto fail = [delegate](const Failure& failure) {
        callIfSet(delegate.failedToBuyItem, failure.isUnanswered ? failure : Failure{});
        // It may have been taken in another window. Only a load can tell, and until then the pack is never paid for.
        if (!failure.isUnanswered)
            offerReload("Profile setInfo ERROR :", failure.text);
    };
    network.request({.path = API_Buy_Avatar_Pack, .body = Json::object(), .onFailure = fail, .onReply = take});
}

// Leaves out the products that the store doesn't sell.
PriceList withPrices(const PriceList& entries, const std::vector<StoreService::Product>& products)
{
    PriceList priced;
    for (PriceEntry entry : entries) {
        // Entries that are no products aren't looked up in the store and stay as the server sent
        // them.
        if (entry.isProduct) {
            const auto product = std::ranges::find(products, entry.UID, &StoreService::Product::id);
            if (product == products.end())
                continue;
            entry.localPrice = Language.adjustNumber(product->localizedPrice);
        }
        priced.push_back(std::move(entry));
    }
    return priced;
}

} // namespace

void PurchaseComponent::loadProductData(Action onLoaded, FailureCallback onFailed)
{
    // With a list asked for at 1000, a call at 1300 still uses it, and one at 1301 drops it and
    // loads anew.
    if (platform.wallClock() - priceListLoadedAt_ > priceListLifetime)
        productList.reset();
    if (productList)
        return callIfSet(onLoaded);
    if (!hasPrices())
        return callIfSet(onFailed, Failure{notForSale});
    // The age counts from the request, not from the reply. After a failure productList is still
    // empty, so the next call asks again whatever this time says.
    priceListLoadedAt_ = platform.wallClock();
    getProductListWithPrice(std::move(onLoaded), std::move(onFailed));
}

void PurchaseComponent::getProductListWithPrice(Action onLoaded, FailureCallback onFailed)
{
    static constexpr char unreadable[] = "Invalid network response.";
    // Takes the whole reply, because the metadata stands beside the data. Without metadata,
    // askForPhoneNumber keeps its former value.
    const auto take = [=, this](const Json& reply) {
        if (!reply.has("data"))
            return callIfSet(onFailed, Failure{unreadable});
        if (reply.has("metadata"))
            web_.askForPhoneNumber = reply["metadata"]["ask_for_phonenumber"] == true;
        PriceList entries = readPriceList(reply["data"]);
        // An empty Purchase stands for an ordinary pack. Where the store has no road for one, the
        // result is nothing, which doesn't equal apple, so the server's prices are used.
        if (roadOf(storeType, {}) == apple)
            return applyApplePrices(std::move(entries), onLoaded, onFailed);
        productList = std::move(entries);
        callIfSet(onLoaded);
    };
    const auto fail = [onFailed](const Failure& failure) {
        callIfSet(onFailed, failure.cause == Failure::Cause::unreadableReply ? Failure{unreadable} : failure);
    };
    network.request({.path = API_GetProductList,
                     .body = {{"test_group", mainPlayer.abTests["new_shop_test"].text("a")}},
                     .onFailure = fail,
                     .onWholeReply = life_.guard(take),
                     .isRepeatable = true});
}

void PurchaseComponent::applyApplePrices(PriceList entries, Action onLoaded, FailureCallback onFailed)
{
    const auto fail = [onFailed] { callIfSet(onFailed, Failure{"AppStore not available on this device"}); };
    std::vector<std::string> ids;
    for (const PriceEntry& entry : entries)
        if (entry.isProduct)
            ids.push_back(entry.UID);
    if (ids.empty() || !phone.store.isAvailable)
        return fail();
    stores_.initAppleStore();
    if (!phone.store.canLoadProducts)
        return fail();

    // No products at all is a failure, but a partial answer is a success: if the store knows two
    // of three ids, the third entry is left out.
    phone.store.loadProducts(ids, life_.guard([=, this](const std::vector<StoreService::Product>& products) {
        if (products.empty())
            return fail();
        productList = withPrices(entries, products);
        callIfSet(onLoaded);
    }));
}

// The order of the checks matters. The free slot comes before the road, so a free pack can be had
// even where the store has no road for it. Each early return still needs the delegate, so it is
// moved only when the payment is opened.
void PurchaseComponent::buy(const Purchase& purchase, PurchaseDelegate delegate)
{
    if (Build::_serverType == "test" && !purchase.isProgressBundle)
        return callIfSet(delegate.failedToBuyItem, Failure{"در این سرور امکان خرید طلا وجود ندارد."});
    if (purchase.productId == avatarPackId() && mainPlayer.avatarnumFreeSlots > 0)
        return buyAvatarPackWithFreeSlot(delegate);
    const auto road = roadOf(storeType, purchase);
    if (!road)
        return callIfSet(delegate.failedToBuyItem, Failure{notForSale});

    const Payment payment = Payment::open(*road, purchase, std::move(delegate));
    if (road == web)
        web_.startWebPurchaseFlow(payment);
    else if (road == test)
        receipts_.sendReceipt(payment.paidWith({madeUpReceipt()}));
    else
        stores_.startPurchaseWithIdAndUID(payment);
}

// Puts a bare subscription through the same choice of road as `buy`, so the two can't disagree.
bool PurchaseComponent::sellsSubscriptions() const
{
    return roadOf(storeType, {.isSubscription = true}) == bridgeSubscription;
}

// The payment is opened on the web road whatever the store is, so completing it neither consumes
// nor finishes anything there.
void PurchaseComponent::purchaseCallback(const Purchase& purchase, const std::string& receipt,
                                         PurchaseDelegate delegate)
{
    receipts_.sendReceipt(Payment::open(web, purchase, std::move(delegate)).paidWith({receipt}));
}

// The pointer only carries its deleter, which counts down and deletes nothing. With two holds the
// count is 2; the first to go leaves 1 and isPaying stays true, the second leaves 0 and clears it.
// The guard is for a hold that outlives the component.
std::shared_ptr<const void> PurchaseComponent::holdNotLoading()
{
    ++holdCount_;
    isPaying = true;
    return {this, life_.guard([this] { isPaying = --holdCount_ > 0; })};
}

void PurchaseComponent::resendReceipts()
{
    receipts_.resend();
    // The game may have been closed before the store could answer.
    if (file_.findOpen([](const Payment& open) { return open.road == apple; }))
        stores_.initAppleStore();
}

void PurchaseComponent::webPurchaseCallback(const std::string& url)
{
    // A receipt is looked for first, whatever the game is doing. Only an error has to wait for the
    // end of a load, and a later link replaces one that is still parked.
    if (web_.takeReceipt(url))
        return;
    if (mainPlayer.isLoaded() && !gameLoad.isLoading())
        web_.takeError(url);
    else
        latestURL = url;
}
