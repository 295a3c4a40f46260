#pragma once

#include "features/payments/Receipts.h"

// Purchases on the game server's payment page, in the browser. They end when a link leads back into the game, which may
// be in a later run, or never. Any application can send a link: the server judges receipts, and an error is believed
// only while a payment is open.
class WebPayments {
public:
    WebPayments(PaymentFile& file, Receipts& receipts) : file_(file), receipts_(receipts) {}

    bool askForPhoneNumber = true;

    void startWebPurchaseFlow(const Payment& payment);
    // Says whether the link has a receipt. That is written down at once, whatever the game is doing.
    bool takeReceipt(const std::string& url);
    // For any other link.
    void takeError(const std::string& url);
    void leavePage();

private:
    void startWebPayment(const Payment& payment, const std::string& phoneNumber);

    PaymentFile& file_;
    Receipts& receipts_;
    // While the player is asked for his number, which he may give up at any moment.
    Life asking_;
    // From then on, and while he is in the browser.
    std::shared_ptr<const void> outside_;
};
