/*
 * Defines what is sold for real money: what each product costs in each store, how it is listed and
 * what the buyer gets. Rows of the shop table become Product values, each with a give function
 * bound to its row, and join the offers in one list that is built once. Lookups by name or pack
 * type point into that list. The price list joins these products with the weekly sale and with the
 * boosts, which cost nectar.
 */
#include "server/Products.h"

#include "base/Strings.h"
#include "core/Enumerations.h"
#include "core/Stores.h"
#include "features/payments/PaymentEndpoints.h"
#include "rules/Amounts.h"
#include "rules/Buildings.h"
#include "rules/Rewards.h"
#include "server/AvatarPacks.h"
#include "server/Catalogue.h"
#include "server/Membership.h"
#include "server/Offers.h"
#include "server/Packs.h"
#include "server/WeeklySale.h"

namespace standin {

namespace {

constexpr int tomanPerDollar = 15'000;
constexpr int goldPerDollar = 1000;
constexpr int nectarPerDollar = 50;
constexpr int popularItems[] = {13, 34};
// Comes with avatars on top, as long as the player lacks any.
constexpr int packWithAvatars = 14;

// What a pack's badge says: how much more it gives for the money than the smallest of its kind, which costs a dollar.
// None gives less than a smaller one.
double bonusOf(const BaseShopItem& item)
{
    // The best ratio among this pack and the smaller ones of the same currency. If a pack has 0.1
    // and a smaller one 0.2, both show 0.2.
    double bonus = item.currencyToPriceRatio;
    for (const auto& [id, other] : shopItemTable())
        if (other.isNectar == item.isNectar && other.baseCurrencyAmount < item.baseCurrencyAmount)
            bonus = std::max(bonus, other.currencyToPriceRatio);
    return bonus;
}

double dollarsOf(const BaseShopItem& item)
{
    constexpr double avatarPack = 2;
    constexpr double membership = 3;
    if (item.isAvatarPack || item.isSubscription)
        return item.isAvatarPack ? avatarPack : membership;
    // Takes the bonus out again to find the price: 11000 gold with a bonus of 0.1 is 11000 / 1000
    // / 1.1, so 10 dollars.
    return double(item.baseCurrencyAmount) / (item.isNectar ? nectarPerDollar : goldPerDollar) / (1 + bonusOf(item));
}

Bilingual titleOf(const BaseShopItem& item)
{
    return item.isAvatarPack     ? Bilingual{"Avatar pack", "بسته آواتار"}
           : item.isSubscription ? Bilingual{"Special membership", "عضویت ویژه"}
           : item.isNectar       ? Bilingual{"Nectar pack", "بسته شهد"}
                                 : Bilingual{"Gold pack", "بسته طلا"};
}

// What the bank has no room for goes into the player's pocket.
Json giveGold(const Call& call, Account& account, std::int64_t amount)
{
    if (!depositsPurchaseToBank(account)) {
        account.gold += amount;
        return Json::object();
    }
    const double capacity = Buildings::capacity(call.tuning, BuildingType::bank, account.bank.level);
    // With room for 1000, a balance of 900 and 300 bought, 100 goes to the bank and 200 to the
    // pocket. The lower bound of 0 covers a balance already above capacity, and the amount must
    // not be negative.
    const std::int64_t banked = std::clamp<std::int64_t>(wholeAmount(capacity) - account.bank.balance, 0, amount);
    account.gold += amount - banked;
    // The balance is raised within the reply itself, so the reply carries the new value.
    return {{"bank_account_balance", account.bank.balance += banked}};
}

// For whoever has got what he pays for by another way since he has begun to pay: as much gold as that money buys.
Json giveGoldInstead(const BaseShopItem& item, const Call& call, Account& account)
{
    // An avatar pack of 2 dollars comes to 2000 gold before the player's level is taken into
    // account.
    const std::int64_t base = wholeAmount(dollarsOf(item) * goldPerDollar);
    return giveGold(call, account, Rewards::goldAtLevel(call.tuning, account.level, base));
}

Json giveItem(const BaseShopItem& item, Call& call, Account& account, Seconds orderedAt)
{
    if (item.isAvatarPack) {
        const std::vector<int> avatars = grantAvatars(call, account);
        // No avatars were left to give, so the buyer gets gold for his money.
        return avatars.empty() ? giveGoldInstead(item, call, account) : Json{{"avatars", Json::from(avatars)}};
    }
    if (item.isSubscription) {
        // Has to be asked before admitMember, after which a new buyer could no longer be told from
        // one who was a member already.
        Json reply = isMember(call, account.id) ? giveGoldInstead(item, call, account) : Json::object();
        admitMember(call, account.id);
        return reply.set("wheel_of_fortune_opens_in", nextChanceBox(call, account));
    }

    // A copy of the call with its clock set back to the order, so the buyer gets the sale that he
    // saw when ordering, even if it has ended by the time he has paid. The original call keeps the
    // present time for everything else.
    Call then = call;
    then.now = orderedAt;
    const std::int64_t base = item.baseCurrencyAmount;
    const std::int64_t usual = item.isNectar ? base : Rewards::goldAtLevel(call.tuning, account.level, base);
    // A usual amount of 1000 with 50 percent on top gives 1500. Gold has been scaled to the
    // player's level by now, nectar has not.
    const std::int64_t amount = usual + usual * weeklySale(then).percentFor(item.id, orderedAt) / 100;
    if (item.isNectar) {
        account.nectar += amount;
        return Json::object();
    }
    Json reply = giveGold(call, account, amount);
    return item.id == packWithAvatars ? reply.set("avatars", Json::from(grantAvatars(call, account))) : reply;
}

std::vector<Product> shopProducts()
{
    std::vector<Product> products;
    for (const auto& [id, item] : shopItemTable())
        if (item.itemType == ShopItemType::StoreProduct)
            products.push_back({.packType = item.storeId,
                                .name = split(item.UID, '.').back(),
                                .title = titleOf(item),
                                .dollars = dollarsOf(item),
                                .give = std::bind_front(giveItem, item)});
    return products;
}

std::string productId(const Call& call, const Product& product, StoreType store)
{
    return concat(Stores::applicationId(Stores::of(store), call.settings.imageQuality), '.', product.name);
}

// The game is one application on iPhones and another on Android. Each has an entry, priced in its own stores.
Json describeItem(const Call& call, const Account& account, const BaseShopItem& item, const WeeklySale& sale,
                  StoreType application)
{
    // Not null, because shopProducts makes a product of each store row, and priceList calls this
    // for such rows only.
    const Product& product = *findProduct(item.storeId);
    Json prices;
    Json sales = Json::object();
    for (const Stores::Store& store : Stores::all) {
        // Leaves only the stores on the same side, iPhone or not, as the application this entry is
        // for.
        if (store.sellsToIPhones != Stores::of(application).sellsToIPhones)
            continue;
        prices.set(store.id, priceIn(product, store.id));
        // Outside the sale the object stays empty but is still sent.
        if (sale.includes(item.id))
            sales.set(store.id, sale.toRow());
    }

    using enum shopPacks_PopularityStatus;
    const std::string currency = item.isNectar ? "nectar" : "gold";
    // Two of the keys depend on the currency, such as "gold_amount" or "nectar_amount". The amount
    // is the base one, before level and sale.
    Json entry{{"product_uid", productId(call, product, application)},
               {"price", prices},
               {"onsale", sales},
               {currency + "_amount", item.baseCurrencyAmount},
               {currency + "_to_price_ratio", bonusOf(item)},
               {"popularity", Json::from(std::ranges::count(popularItems, item.id) > 0 ? MOST_POPULAR : REGULAR)}};
    if (item.isAvatarPack || item.id == packWithAvatars)
        entry.set(item.isAvatarPack ? "avatar_payment_available" : "gives_avatar", !missingAvatars(account).empty());
    return entry;
}

// The membership is sold only by its own offer.
Answer priceList(Call& call, Account& account)
{
    const WeeklySale sale = weeklySale(call);
    Answer answer = Json::array();
    for (const auto& [id, item] : shopItemTable()) {
        if (item.itemType == ShopItemType::Boost)
            answer.data.push({{"name", item.UID}, {"price", Json::from(boostPrice(call, account, id))}});
        if (item.itemType == ShopItemType::StoreProduct && !item.isSubscription)
            for (const StoreType application : {StoreType::google, StoreType::appstore})
                answer.data.push(describeItem(call, account, item, sale, application));
    }
    answer.metadata = {{"ask_for_phonenumber", true}};
    return answer;
}

template <class Key>
const Product* findBy(Key Product::*field, const Key& key)
{
    // The list is static, so the pointer stays valid for as long as the program runs. Null means
    // no match.
    const auto found = std::ranges::find(allProducts(), key, field);
    return found == allProducts().end() ? nullptr : &*found;
}

} // namespace

const std::vector<Product>& allProducts()
{
    static const std::vector<Product> products = [] {
        std::vector<Product> all;
        // Shop products come first. As findBy takes the first match, they win over an offer with
        // the same name or pack type.
        for (const std::vector<Product>& ofFeature : {shopProducts(), offerProducts()})
            all.insert(all.end(), ofFeature.begin(), ofFeature.end());
        return all;
    }();
    return products;
}

const Product* findProduct(const std::string& productId)
{
    // Only the part after the last dot counts, so the ids of both applications lead to the same
    // product.
    return findBy(&Product::name, split(productId, '.').back());
}

const Product* findProduct(int packType)
{
    return findBy(&Product::packType, packType);
}

bool isUseless(const Product& product, const Account& account)
{
    // Only the avatar pack can be useless, once the player has all the avatars.
    return product.packType == shopItemTable().at(ShopItemId::AvatarPack).storeId && missingAvatars(account).empty();
}

bool takesToman(const std::string& storeId)
{
    const auto store = std::ranges::find(Stores::all, storeId, &Stores::Store::id);
    // The web gateway has a number of its own.
    return store == std::end(Stores::all) || store->takesToman;
}

double priceIn(const Product& product, const std::string& storeId)
{
    // Toman are rounded to whole thousands: 2.5 dollars make 37500, so 38000. Dollars end one cent
    // lower: 2 becomes 1.99.
    return takesToman(storeId) ? std::round(product.dollars * tomanPerDollar / 1000) * 1000
                               : (std::round(product.dollars * 100) - 1) / 100;
}

Json describeProduct(const Call& call, const Product& product)
{
    Json prices;
    for (const Stores::Store& store : Stores::all)
        prices.set(store.id, priceIn(product, store.id));
    // Prices cover all the stores, while the id is that of the Android application.
    return {{"id", product.packType}, {"product_uid", productId(call, product, StoreType::google)}, {"price", prices}};
}

void addProducts(Routes& routes)
{
    routes.post(API_GetProductList, withAccount(priceList));
}

} // namespace standin
