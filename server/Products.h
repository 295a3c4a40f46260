#pragma once

#include "server/Account.h"

// What the server sells for money. A feature with products of its own adds them to `allProducts`, in Products.cpp.
namespace standin {

struct Product {
    // Both are the product's own, for good. The shop's rows have the types up to 38.
    int packType = 0;
    // The last part of its id in the stores: "gold1". No dots.
    std::string name{};
    // On the store's sheet and the payment page.
    Bilingual title{};
    // The price is a cent less, or its worth in whole thousands of toman.
    double dollars = 1;
    // Of the bundle that it pays for, or 0.
    int bundleId = 0;
    // Gives the goods, and answers with what the client is to read of them; gold, nectar and price are added. It can't
    // refuse: what has been paid for is due, even if its offer has ended since the order.
    std::function<Json(Call&, Account&, Seconds orderedAt)> give{};
};

// Every product that is, or ever was, on sale.
const std::vector<Product>& allProducts();
// Null if there is none. Any application's id for it will do, and so will the bare name.
const Product* findProduct(const std::string& productId);
const Product* findProduct(int packType);

// Whether the gold of his gold packs goes to the bank, which the load tells as "purchase_deposits_to_bank".
inline bool depositsPurchaseToBank(const Account& account)
{
    // A smaller bank holds too little of a pack.
    constexpr int bankLevel = 4;
    return account.bank.level >= bankLevel;
}

// It has nothing left to give him, so it isn't for sale.
bool isUseless(const Product& product, const Account& account);

bool takesToman(const std::string& storeId);
// In the currency of that store.
double priceIn(const Product& product, const std::string& storeId);
// The "gold_pack_info" of a bundle or a step.
Json describeProduct(const Call& call, const Product& product);

} // namespace standin
