#pragma once

#include "data/Table.h"

// Packs and boosts cost gold or nectar, store products real money.
enum class ShopItemType { None, CardPack, StoreProduct, Boost };

// The items that the code has to name.
namespace ShopItemId {

inline constexpr int TwentyCardPack = 5;
inline constexpr int AvatarPack = 9;
// The shop offers no card pack that costs more than this product gives.
inline constexpr int SixthGoldPack = 15;
inline constexpr int MonstersPack = 16;
inline constexpr int CrystalPack = 25;
inline constexpr int HeroPack = 32;
inline constexpr int Subscription = 38;

} // namespace ShopItemId

struct BaseShopItem {
    static constexpr auto tableName = "BaseShopItems";

    int id = 0;
    ShopItemType itemType = ShopItemType::None;
    std::string name = "name not set";
    std::string description = "description not set";
    // A boost's lacks the ending, because it has two: ".png" and "-small.png".
    std::string image{};
    double imageWidth = 0;
    double imageHeight = 0;

    // Packs and boosts: the label ("600G"), and the gold or nectar that it stands for.
    std::string price{};
    double priceNumber = 0;
    // What the server's price list calls the item. In the file, a store product's lacks the application's identifier.
    std::string UID{};

    // Store products.
    std::string samsungId{};
    // Sent to the server with the receipt.
    int storeId = 0;
    // Gold or nectar, before the shop's level multiplier.
    std::int64_t baseCurrencyAmount = 0;
    // 0.25 is shown as "+25%".
    double currencyToPriceRatio = 0;
    // False shows the description in place of the amount.
    bool showData = true;
    bool isAvatarPack = false;
    bool isNectar = false;
    bool isSubscription = false;

    // Boosts: the number in the name, the size that decides the price, and the gain in percent.
    int level = 0;
    int priceSize = 0;
    double multiplier = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("itemType", itemType);
        f("name", name);
        f("description", description);
        f("image", image);
        f("imageWidth", imageWidth);
        f("imageHeight", imageHeight);
        f("price", price);
        f("priceNumber", priceNumber);
        f("UID", UID);
        f("samsungId", samsungId);
        f("storeId", storeId);
        f("baseCurrencyAmount", baseCurrencyAmount);
        f("currencyToPriceRatio", currencyToPriceRatio);
        f("showData", showData);
        f("isAvatarPack", isAvatarPack);
        f("isNectar", isNectar);
        f("isSubscription", isSubscription);
        f("level", level);
        f("priceSize", priceSize);
    }
};
