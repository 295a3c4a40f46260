/*
 * Turns the server's price entries into a `PriceList` and, on the way, writes amounts, ratios and
 * prices in gold or nectar into the shop rows of `gameData`. So `readPriceList` has a lasting
 * effect beyond its result, including on `Constants.Can_Open_Avatar_Pack`. Money prices take
 * another path: `moneyText` makes them a text for the entry.
 */
#include "features/payments/PriceList.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "data/GameData.h"
#include "model/Player.h"

namespace {

bool paysInToman()
{
    return Build::store().takesToman || (Build::_storeType == StoreType::appstore && mainPlayer.canUseVitrin);
}

// With "_amount", this reads "gold_amount" if the entry has it, and "nectar_amount" otherwise.
const Json& goldOrNectar(const Json& entry, const std::string& figure)
{
    return entry[(entry.has("gold" + figure) ? "gold" : "nectar") + figure];
}

// What the server leaves out stays.
void updateRow(BaseShopItem& row, const Json& source, double price)
{
    goldOrNectar(source, "_amount").into(row.baseCurrencyAmount);
    goldOrNectar(source, "_to_price_ratio").into(row.currencyToPriceRatio);
    // A store product costs money, so its price must not land in the row's figure for gold or
    // nectar.
    if (row.itemType != ShopItemType::StoreProduct)
        row.priceNumber = price;
}

std::optional<PriceEntry> readEntry(const Json& source)
{
    const Json& prices = source["price"];
    // The price is either one number for all stores or an object keyed by store id. Only a missing
    // one drops the entry; 0 counts as a price.
    const auto price = (prices.isObject() ? prices[Constants.StoreID] : prices).asNumber();
    if (!price)
        return {};

    const bool isProduct = source.has("product_uid");
    PriceEntry entry{.UID = source[isProduct ? "product_uid" : "name"].text(),
                     .isProduct = isProduct,
                     .localPrice = isProduct ? moneyText(*price) : "",
                     .popularityStatus = source["popularity"].as<std::optional<int>>(),
                     .givesAvatar = source["gives_avatar"] == true};
    // `Sale::readAll` takes a list of sales, so this store's single one is wrapped in an array and
    // taken out again.
    if (const Json& sale = source["onsale"][Constants.StoreID]; sale.isArray())
        entry.sale = Sale::readAll(Json::Array{sale}).front();
    for (auto& [id, row] : gameData.baseShopItems())
        if (!entry.UID.empty() && row.UID == entry.UID)
            updateRow(row, source, *price);
    return entry;
}

} // namespace

PriceList readPriceList(const Json& entries)
{
    PriceList list;
    for (const Json& source : entries.items()) {
        if (source["product_uid"] == avatarPackId()) {
            Constants.Can_Open_Avatar_Pack = source["avatar_payment_available"] == true;
            // The constants of the next load may put that back, but this list serves on.
            if (!Constants.Can_Open_Avatar_Pack)
                continue;
        }
        if (const auto entry = readEntry(source))
            list.push_back(*entry);
    }
    return list;
}

std::string moneyText(double price)
{
    const std::string digits = Language.adjustNumber(Toolbox::stringThousandCommaSeperated(price));
    return paysInToman() ? concat(digits, ' ', Language["تومان"]) : "$ " + digits;
}

std::string avatarPackId()
{
    return Constants.App_UID + ".avatar";
}
