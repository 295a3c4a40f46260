#pragma once

#include "core/Stores.h"
#include "features/payments/Purchase.h"

// One purchase, from the tap until the game server has answered its receipt.
struct Payment {
    using Road = PaymentRoad;

    // What a store hands over for the money.
    struct Proof {
        std::string receipt{};
        std::string token{};
        std::string signature{};
    };

    int id = 0;
    // Who gets the goods. 0 while only the server knows: then whoever is loaded is tried.
    int playerId = 0;
    // By the device's clock.
    Seconds startedAt = 0;
    Road road{};
    Purchase purchase{};
    // The request to the game server. It is whole once it has the receipt; until then the payment is open. As long as
    // the player isn't known, it holds no more than what the store has handed over.
    Json body{};

    // Of a payment page: a link has reported its error. It may be forged, or the player may pay at his second try.
    bool hasFailed = false;
    // Its goods have come. It may be loaded again, and then it takes the money again.
    bool isSettled = false;
    // Of a link's receipt: the player's page that it is taken for, or 0 if he has none, and those tried in vain.
    int pageId = 0;
    std::vector<int> refusedPages{};
    // Its player expects goods. Of a link's receipt that is so if he has a page open.
    bool isAwaited = true;

    // Only for as long as the game runs: who listens, and on which screen.
    PurchaseDelegate delegate{};
    std::string screenPath{};

    // The loaded player's, as things stand now.
    static Payment open(Road road, const Purchase& purchase, PurchaseDelegate delegate = {});
    // A link brings nothing but the receipt.
    static Payment byLink(const std::string& receipt);

    bool isPaid() const { return body.has("receipt"); }
    Payment paidWith(const Proof& proof) const;
    // What the store was asked for.
    const std::string& productId() const;

    void fields(Fields& f);
};

// This device's payments, open and paid. Each change is written at once, so they outlast the game, and is made to what
// the file holds by then: another window may have paid too.
class PaymentFile {
public:
    PaymentFile();

    // The oldest first.
    const std::vector<Payment>& all() const { return payments_; }
    // The latest open payment that fits.
    std::optional<Payment> findOpen(const std::function<bool(const Payment&)>& fits) const;

    // A paid one, as it is to be sent for the loaded player. Nothing if it can't be his.
    std::optional<Payment> forLoadedPlayer(const Payment& paid) const;

    // In place of the payment of its id. One without an id gets a new one, which this gives.
    int keep(Payment payment);
    void remove(int id);
    // The goods of that page have come.
    void settle(int pageId);
    // The server has refused it. Gives the link that stays, if it may belong to another page.
    std::optional<Payment> passOn(const Payment& refused);

private:
    const Payment* findPage(const Payment& link) const;
    bool hasRefused(const Payment& link, const Payment& page) const;
    void erase(int id);
    void read(const Json& file);
    void change(const Action& step);

    std::vector<Payment> payments_;
    int lastId_ = 0;
    // The file lags behind, because it could not be written.
    bool isUnsaved_ = false;
};

// The identifiers by which analytics services know this device.
namespace DeviceIds {

std::string metrix();
std::string tenjin();
std::string appMetrica();
std::string firebase();

} // namespace DeviceIds
