#include "server/Ledger.h"

#include "base/Strings.h"
#include "features/payments/PaymentEndpoints.h"
#include "server/Secret.h"

namespace standin {

namespace {

constexpr int secretLength = 24;
// The test store's receipts are made up by the client.
constexpr int testStore = 0;
constexpr std::size_t madeUpLength = 16;

// Its secret is the receipt. A practice store hands that over only for a payment, so whoever shows it has paid.
struct Order : Secret {
    static constexpr Sql table = "orders";

    int packType = 0;
    Seconds orderedAt = 0;
    bool isCredited = false;

    void fields(auto& f)
    {
        Secret::fields(f);
        f("pack_type", packType);
        f("ordered_at", orderedAt);
        f("is_credited", isCredited);
    }
};

std::optional<Order> findOrder(Call& call)
{
    const std::string receipt = call.body["receipt"].text();
    // Apple's receipts come in Base64.
    for (const std::string& text : {receipt, base64::decode(receipt).value_or("")})
        if (const auto order = findSecret<Order>(call.database, text))
            return order;
    if (call.body["store"] != testStore || receipt.size() != madeUpLength)
        return {};
    // Two devices may well make up the same.
    const std::string secret = concat(call.playerId, ' ', receipt);
    return findSecret<Order>(call.database, secret)
        .value_or(Order{{.digest = sha512Hex(secret)}, call.body["type"].integer(), call.now});
}

} // namespace

Answer redeemReceipt(Call& call, Account& account)
{
    auto order = findOrder(call);
    const Product* product = order ? findProduct(order->packType) : nullptr;
    if (!product || (order->playerId != 0 && order->playerId != account.id))
        return Refusal{ErrorCode::BadReceipt};
    if (order->isCredited)
        return Refusal{ErrorCode::AlreadyDelivered};
    order->playerId = account.id;
    order->isCredited = true;
    call.database.save(*order);

    Json reply = product->give(call, account, order->orderedAt);
    return reply.set("gold", account.gold)
        .set("nectar", account.nectar)
        .set("price", priceIn(*product, call.body["store"].text()));
}

// Clients read the bundle from the fifth field.
std::string openOrder(Call& call, const Product& product, int playerId)
{
    const std::string receipt =
        base64::encode(concat(product.packType, '|', product.name, '|', playerId, '|', secureRandomText(secretLength),
                              product.bundleId != 0 ? concat('|', product.bundleId) : ""));
    keepSecret(call.database, receipt, Order{{.playerId = playerId}, product.packType, call.now});
    return receipt;
}

void addLedger(Routes& routes)
{
    routes.post(API_BuyGoldPack, withAccount(redeemReceipt));
}

} // namespace standin
