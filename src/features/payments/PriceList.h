#pragma once

#include "model/Offers.h"

// What the server's price list says of one row of the shop, but for what stands in the shop's own table.
struct PriceEntry {
    // The `UID` of that row: a product's id, or the name of what costs gold or nectar.
    std::string UID{};
    // It costs money.
    bool isProduct = false;
    // Of a product, fit to show.
    std::string localPrice{};
    std::optional<int> popularityStatus{};
    std::optional<Sale> sale{};
    bool givesAvatar = false;
};

using PriceList = std::vector<PriceEntry>;

// From the server's entries, whose amounts, and prices in gold and nectar, go into the rows of the shop's table. A
// product that has no price in this store is left out, and so is the avatar pack while it can give nothing.
PriceList readPriceList(const Json& entries);

// In the currency of the build's store and the digits of the language: "45,000 Toman", "$ 1.99".
std::string moneyText(double price);

// Of the avatar pack, in the stores.
std::string avatarPackId();
