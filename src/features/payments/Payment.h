#pragma once

#include "features/payments/Purchase.h"

// One purchase, from the tap until the game server has answered its receipt.
struct Payment {
    // The way that the money takes. The file holds these numbers.
    enum class Road { bridge, bridgeSubscription, samsung, apple, web, test };

    // What a store hands over for the money.
    struct Proof {
        std::string receipt{};
        std::string token{};
        std::string signature{};
    };

    int id = 0;
    // Who gets the goods; 0 for whoever is loaded next.
    int playerId = 0;
    // By the device's clock.
    Seconds startedAt = 0;
    Road road{};
    Purchase purchase{};
    // The request to the game server. It is whole once it has the receipt; until then the payment is open.
    Json body{};
    // Of a web receipt: the open payment that it has been taken for, which stays open until the server agrees.
    int openId = 0;
    // A link has reported an error of its page. It may be forged, or the player may pay at his second try.
    bool hasFailed = false;
    // Only for as long as the game runs: who listens, and on which screen.
    PurchaseDelegate delegate{};
    std::string screenPath{};

    // The player's, as things stand now.
    static Payment open(Road road, const Purchase& purchase, PurchaseDelegate delegate = {});

    bool isPaid() const { return body.has("receipt"); }
    Payment paidWith(const Proof& proof) const;
    // A payment of its own beside this one, for the receipt that a link has brought.
    Payment paidByLink(const std::string& receipt) const;
    // What the store was asked for.
    const std::string& productId() const;

    void fields(Fields& f);
};

// Of a payment page's receipt.
std::optional<int> bundleIdIn(const std::string& receipt);

// This device's payments, open and paid. Each change is written at once, so they outlast the game.
class PaymentFile {
public:
    PaymentFile();

    // The oldest first.
    const std::vector<Payment>& all() const { return payments_; }
    // The latest open payment that fits.
    std::optional<Payment> findOpen(const std::function<bool(const Payment&)>& fits) const;

    // In place of the payment of its id. One without an id gets a new one, which this gives.
    int keep(Payment payment);
    void remove(int id);

private:
    void write() const;

    std::vector<Payment> payments_;
    int lastId_ = 0;
};

// The identifiers by which analytics services know this device.
namespace DeviceIds {

std::string metrix();
std::string tenjin();
std::string appMetrica();
std::string firebase();

} // namespace DeviceIds
