#pragma once

#include "features/payments/Receipts.h"
#include "platform/Phone.h"

// Purchases on a store's own sheet: through the native bridge on Android, and through Apple's service. The game waits
// for one at a time. A result finds its payment by the product, however late it comes.
class StorePayments {
public:
    StorePayments(PaymentFile& file, Receipts& receipts);

    void startPurchaseWithIdAndUID(Payment payment);
    // From then on Apple's transactions are heard, also those of earlier runs.
    void initAppleStore();

private:
    // The purchase in progress.
    struct Wait {
        int paymentId;
        std::shared_ptr<const void> busy;
        std::shared_ptr<const void> outside;
    };

    void checkCallbackFile();
    void giveUp(const std::string& reason);
    void stopWaiting();

    void purchaseCallback(const NativeBridge::PurchaseResult& result, Payment::Road road);
    void engineTransactionCallback(const StoreService::Transaction& transaction);
    Payment arrive(const std::string& productId, Payment::Road road);
    void fail(const Payment& payment, const std::string& reason);

    PaymentFile& file_;
    Receipts& receipts_;
    Life life_;
    // Of the watchdog and the poll.
    Life waiting_{life_};
    std::optional<Wait> wait_;
    bool appleStoreReady_ = false;
};
