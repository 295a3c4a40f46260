#pragma once

#include "server/Products.h"

// The ledger of orders. Each is credited once, to its player, for its own product, whatever the request claims.
namespace standin {

// Answers a request that carries a "receipt", by the product's `give`. One that has been credited is refused with
// `ErrorCode::AlreadyDelivered`.
Answer redeemReceipt(Call& call, Account& account);

// Gives the receipt that paying for it will bring. A store doesn't know the player and names none: such an order is
// for whoever shows its receipt first.
std::string openOrder(Call& call, const Product& product, int playerId = 0);

} // namespace standin
