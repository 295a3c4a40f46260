#pragma once

#include "core/Build.h"
#include "features/payments/PriceList.h"
#include "features/payments/StorePayments.h"
#include "features/payments/WebPayments.h"

// Purchases for real money, and their prices. Whatever is paid for arrives exactly once: docs/payments.md tells how.
//
//     SKComponent.buy(Purchase::of(item), {.didPurchaseItemWithId = life.guard([this] { showGold(); }),
//                                          .failedToBuyItem = showPurchaseFailure("Purchase")});
class PurchaseComponent {
public:
    // Through which they are made: the build's store, unless the server sends the player to the web gateway.
    StoreType storeType = Build::_storeType;
    // A payment is under way outside the game, which therefore must not reload when the player comes back.
    bool isPaying = false;
    // A link that has come while the game was loading.
    std::string latestURL;

    // ---- Prices.

    // Some stores never have any.
    bool hasPrices() const { return storeType != StoreType::zarinpal; }
    // Nothing until it has been loaded, and after a load that has failed.
    std::optional<PriceList> productList;
    // Ends in one of the two; at once if the list in hand is still fresh, or the store has none.
    void loadProductData(Action onLoaded, FailureCallback onFailed);

    // ---- Buying.

    // The one way to buy a pack, a bundle, a step or the membership. It refuses what can't be bought in this build,
    // takes the avatar pack on a free slot if there is one, and else takes the road of the store. It holds the busy
    // indicator itself. A refusal is told at once.
    void buy(const Purchase& purchase, PurchaseDelegate delegate);
    // Whether the store sells the membership as a subscription, and not like a pack.
    bool sellsSubscriptions() const;
    // For a receipt that the game has come by without `buy`.
    void purchaseCallback(const Purchase& purchase, const std::string& receipt, PurchaseDelegate delegate);
    // `notLoading` is true until the last copy of the last hold goes.
    [[nodiscard]] std::shared_ptr<const void> holdNotLoading();

    // ---- What the application tells it.

    // After each load: sends the receipts that the server has yet to answer.
    void resendReceipts();
    // A load that begins now may miss what the receipt gives.
    bool isSendingReceipt() const { return receipts_.isSending(); }
    // The game was opened by this link, which may end a web payment. It may hold a receipt, so never log it.
    void webPurchaseCallback(const std::string& url);
    // The game has started, and can show what a link has said meanwhile.
    void followParkedLink() { web_.takeError(std::exchange(latestURL, {})); }
    // The player is back in the game, so he has left the payment page, with or without paying.
    void didComeBack() { web_.leavePage(); }

private:
    void getProductListWithPrice(Action onLoaded, FailureCallback onFailed);
    void applyApplePrices(PriceList entries, Action onLoaded, FailureCallback onFailed);

    // By the device's clock.
    Seconds priceListLoadedAt_ = 0;
    int holdCount_ = 0;

    PaymentFile file_;
    Receipts receipts_{file_};
    StorePayments stores_{file_, receipts_};
    WebPayments web_{file_, receipts_};
    Life life_;
};

inline PurchaseComponent& SKComponent = globalPlace<PurchaseComponent>.object;
inline bool& notLoading = globalPlace<PurchaseComponent>.object.isPaying;
inline std::string& _LatestURLForSKComponent = globalPlace<PurchaseComponent>.object.latestURL;
