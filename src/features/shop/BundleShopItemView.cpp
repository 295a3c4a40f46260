/*
 * Turns a bundle into a shop card and decides what a press on it does. An avatar pack that costs
 * nectar is bought at once: the reply's grants are taken, the bundle is retired, the shop
 * refreshed and the first new avatar put on. Other bundles open their details, where the press
 * itself buys nothing.
 */
#include "features/shop/BundleShopItemView.h"

#include "core/Analytics.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Network.h"
#include "features/navigation/ShopScenes.h"
#include "features/payments/Grants.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/profile/ProfileManager.h"
#include "model/GameLoad.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"

namespace {

void purchaseAvatarPack(int bundleId)
{
    // The callback holds the busy indicator, which therefore stays for as long as the request
    // keeps the callback.
    const auto take = [bundleId, busy = activityIndicator.hold(Language["Loading"])](const Json& data) {
        const std::vector<int> avatars = takeGrants(data).avatars;
        if (!avatars.empty())
            retireBundle(bundleId);
        // Refreshed after `retireBundle`, so that the shop no longer counts the bought bundle. It
        // is looked up only now because the player may have left it while the request was under
        // way.
        if (auto* shop = scenes.find<ShopScreen>())
            shop->refreshBundles();
        if (avatars.empty())
            return showSimpleDialog("Bundle Title", "Could not set Avatar");
        const Action announce = [bundleId] {
            showSimpleDialog(concat("bundle_title_", bundleId), "Bundle Success Purchased");
        };
        // If only putting it on fails, that is said first.
        ProfileManager::setAvatar(avatars.front(), announce,
                                  [announce](const Failure&) { afterOverlay(stage.life, announce); });
    };
    network.request({.path = API_Buy_Avatar_Pack,
                     .body = {{"bundle_id", bundleId}},
                     .onFailure = showFailureOrOfferReload("Bundle Title"),
                     .onReply = take});
}

ShopCard::Options cardOf(const Bundle& bundle)
{
    const bool isAvatarPack = BundleShopItemView::isAvatarPack(bundle);
    // An avatar pack goes to its details only if it has no nectar price and does have a
    // `goldPackInfo`. One with neither still counts as costing nectar, and shows a price of 0.
    const bool costsNectar = isAvatarPack && (bundle.nectarAmount > 0 || !bundle.goldPackInfo);
    // 0 means that there is no avatar to show, and the card falls back to the bundle's own
    // picture.
    const int avatar = bundle.avatar ? bundle.avatar->avatarSetId : 0;
    // Keeps the id and not the reference, since the card may outlast the `Bundle` it was made
    // from.
    const auto press = [costsNectar, id = bundle.id] {
        Analytics::logEvent("Bundle Button Touched");
        if (costsNectar)
            purchaseAvatarPack(id);
        else
            scenes.showOverlay(BundleDetailsParams{id});
    };
    return {.isSpecial = !isAvatarPack,
            .title = Language[concat("bundle_title_", bundle.id)],
            .image = avatar > 0 ? concat("Avatars/Avatar", avatar, ".png") : concat("Shop/bundle_", bundle.id, ".png"),
            .imageSize = {80, 80},
            .description = Language[concat("bundle_short_description_", bundle.id)],
            .label = costsNectar ? "" : Language["Bundle Open"],
            .price = costsNectar ? std::optional(bundle.nectarAmount) : std::nullopt,
            .priceIcon = Theme::nectarIconImage,
            .onRelease = press,
            .id = concat("bundle", bundle.id)};
}

} // namespace

BundleShopItemView::BundleShopItemView(const Bundle& bundle) : ShopCard(cardOf(bundle))
{
    addCountdown(bundle.endTime).onEnded = [this] { isVisible = false; };
}
