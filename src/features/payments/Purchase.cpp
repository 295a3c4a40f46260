/*
 * Describes what is bought, from a shop row, a bundle, a ladder step or a bare product id, and
 * builds the callback that tells the player why a purchase failed. The factories leave `samsungId`
 * empty unless the row names one, and `Payment::productId` then falls back to `productId`.
 */
#include "features/payments/Purchase.h"

#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "data/GameData.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "platform/Phone.h"

namespace {

void offerStoreApplication(const std::string& title)
{
    const std::string market = Language.textOrKey(Build::store().name);
    showSimpleDialog({.title = title,
                      .text = Language.localizedString("Please Install", {{"market", market}}),
                      .buttonText = "Continue",
                      .action = [] { phone.openURL(Constants.marketURL()); },
                      .buttonText2 = "Cancel"});
}

} // namespace

Purchase Purchase::of(const BaseShopItem& item)
{
    return {.packType = item.storeId,
            .productId = item.UID,
            .samsungId = item.samsungId,
            .isSubscription = item.isSubscription};
}

Purchase Purchase::ofBundle(int bundleId, const GoldPackInfo& product)
{
    return {.packType = product.id, .productId = product.productUID, .bundleId = bundleId};
}

Purchase Purchase::ofLadderStep(const GoldPackInfo& product)
{
    return {.packType = product.id, .productId = product.productUID, .isProgressBundle = true};
}

// Shop rows win over bundles. An empty id must match nothing: without the check it would equal the
// empty `samsungId` of the first row that names none.
Purchase Purchase::ofProduct(const std::string& productId)
{
    for (const auto& [id, item] : gameData.baseShopItems())
        if (!productId.empty() && (item.UID == productId || item.samsungId == productId))
            return of(item);
    for (const auto& [id, bundle] : mainPlayer.bundles)
        if (!productId.empty() && bundle.goldPackInfo && bundle.goldPackInfo->productUID == productId)
            return ofBundle(id, *bundle.goldPackInfo);
    return {.productId = productId};
}

// The order of the tests matters: a purchase that may have gone through gets the reload, whatever
// its cause. Both titles are captured by value, because the callback can run long after this
// returns.
FailureCallback showPurchaseFailure(std::string title, std::string reloadTitle)
{
    return [title, reloadTitle = reloadTitle.empty() ? title : reloadTitle](const Failure& failure) {
        if (failure.mayHaveBeenDone())
            offerReload(reloadTitle, failure.text == paymentPending ? failure.text : "Network error");
        else if (failure.cause == Failure::Cause::noStoreApplication)
            offerStoreApplication(title);
        else if (!failure.text.empty())
            showSimpleDialog(title, failure.text);
    };
}
