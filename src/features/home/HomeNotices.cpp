/*
 * Draws a number from 1 to 20 when the last draw is long enough ago and posts the banner that
 * belongs to it, if the player meets its conditions. Posting only hands a banner to notifications;
 * showNotifications brings it out, and is called even when nothing was drawn, for banners that
 * wait from elsewhere.
 */
#include "features/home/HomeNotices.h"

#include "core/Constants.h"
#include "core/Language.h"
#include "data/GameData.h"
#include "features/account/GoogleConnection.h"
#include "features/navigation/AccountScenes.h"
#include "features/profile/PageVisit.h"
#include "features/shop/ShopItem.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"
#include "ui/NotificationView.h"
#include "ui/ShopParams.h"

namespace {

constexpr Seconds pauseBetweenDraws = 14'400;

void invite(const char* text, const char* button, Action action)
{
    notifications.post({.text = Language[text],
                        .image = "Icon-72.png",
                        .buttonLabel = Language[button],
                        .action = std::move(action),
                        .leavesWithScreen = true});
}

// Suggests the dearest card pack that the player can afford, among those worth a mention that the shop offers.
void checkExpensivePack()
{
    constexpr double trifle = 5000;
    const double limit = std::min(double(mainPlayer.gold), cardPackPriceCap());

    // One pass finds the dearest pack, because the lower bound rises from trifle to the best price
    // so far. With a limit of 12,000 and packs at 4,000, 8,000, 11,000 and 15,000, the choice goes
    // from 8,000 to 11,000. If no pack lies between the bounds, no banner is posted.
    const BaseShopItem* dearest = nullptr;
    for (const auto& [id, item] : gameData.baseShopItems())
        if (item.itemType == ShopItemType::CardPack && item.priceNumber < limit &&
            item.priceNumber > (dearest ? dearest->priceNumber : trifle))
            dearest = &item;
    const auto openShop = [] { scenes.gotoScene(ShopParams{ShopParams::cardPacksTab}); };
    if (dearest)
        notifications.post({.text = Language.localizedString("You can buy item", {{"name", dearest->name}}),
                            .image = dearest->image,
                            .buttonLabel = Language["Shop"],
                            .action = openShop,
                            .leavesWithScreen = true});
}

} // namespace

void HomeNotices::checkForRandomNotificationDisplay()
{
    const Seconds now = platform.wallClock();
    const auto last = settings[Setting::lastNotification].asInteger();
    // One that lies ahead dates from a clock that has been put right since.
    if (!last || std::abs(now - *last) > pauseBetweenDraws) {
        // The time is saved whether or not the number had a banner, so an empty draw also uses up
        // the pause.
        post(dice.between(1, 20));
        settings.saveSetting(Setting::lastNotification, now);
    }
    notifications.showNotifications();
}

// Numbers 1 to 5 have a banner each, 6 to 9 share the email one and 11 to 19 the Google one; 10
// and 20 have none. A number whose conditions fail is not passed on to another banner: 8 at level
// 5 posts nothing, though 12 at that level may.
void HomeNotices::post(int draw)
{
    const bool lacksEmail = !settings[Setting::hasEmail].boolean();
    if (draw == 1)
        checkExpensivePack();
    else if (draw == 2)
        invite("Go visit our website", "Website", [] { phone.openURL(Constants.App_Website); });
    else if (draw == 3)
        invite("Go visit our FB page", "Facebook", [] { visitPage(Setting::perFormFB, Constants.APP_FacebookPage); });
    else if (draw == 4)
        invite("Get awesome bonuses", "Social Features", [] { scenes.gotoScene(SocialParams{}); });
    else if (draw == 5)
        invite("Go visit our Instagram page", "Instagram",
               [] { visitPage(Setting::perFormInstagram, Constants.APP_InstagramPage); });
    else if (draw >= 6 && draw <= 9 && lacksEmail && mainPlayer.level > 6)
        invite("Enter Your Email", "Submit Email Address", [] { scenes.showOverlay(CaptureEmailParams{}); });
    else if (draw >= 11 && draw <= 19 && lacksEmail && mainPlayer.level > 3 && GoogleLink::canRestore())
        invite("Connect To Google Notification", "Connect To Google Notification Button",
               [] { GoogleConnection.askAndConnect(false, SettingsParams::scenePath); });
}
