#pragma once

#include "model/Offers.h"

// What the server says of one row of the shop. What it leaves out is nothing.
struct PriceEntry {
    // The `UID` of that row: a product's id, or the name of what costs gold or nectar.
    std::string UID{};
    // It costs money.
    bool isProduct = false;
    // Fit to show for a product; for the others, the bare number.
    std::string localPrice{};
    // Only of the others.
    std::optional<double> priceNumber{};
    std::optional<std::int64_t> baseCurrencyAmount{};
    std::optional<double> currencyToPriceRatio{};
    std::optional<int> popularityStatus{};
    std::optional<Sale> sale{};
    bool givesAvatar = false;
};

using PriceList = std::vector<PriceEntry>;

// From the server's entries. A product that has no price in this store is left out, and so is the avatar pack while it
// can give nothing.
PriceList readPriceList(const Json& entries);

// In the currency of the build's store and the digits of the language: "45,000 Toman", "$ 1.99".
std::string moneyText(double price);

// Of the avatar pack, in the stores.
std::string avatarPackId();
