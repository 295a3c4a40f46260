/*
 * Asks for a store rating in a dialog whose first button calls up the store and whose second leads
 * on to a scene, and notes in the settings when the store has been called up, so that `canRate`
 * then stops the asking.
 */
#include "features/battle/Rating.h"

#include "core/Constants.h"
#include "core/Dialogs.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"

namespace {

void rateMeNow()
{
    if (Build::_storeType == StoreType::appstore || Build::_storeType == StoreType::google) {
        phone.showPopup({.kind = Phone::Popup::rating, .subject = platform.settings.service("appleStoreId")});
    } else if (Build::_storeType == StoreType::bazar) {
        scenes.hideOverlay();
        zarnNative.showCafeBaazaarRatingActivity();
    } else {
        phone.openURL(Constants.Path_AppLinkInStore);
    }
    settings.saveSetting(Setting::rated, true);
}

void rateMeLater(const std::string& scenePath)
{
    constexpr int moreWins = 10;
    // Each "later" adds another ten, so two of them raise the divisor by 20.
    Constants.RATING_WINNER_DIVISOR += moreWins;
    scenes.gotoScene(scenePath);
}

} // namespace

bool canRate()
{
    return !settings[Setting::rated].boolean() && !Constants.Path_AppLinkInStore.empty();
}

void showRateOverlay(const std::string& scenePath)
{
    if (!canRate())
        return;
    settings.saveSetting(Setting::rated, false);
    // Holds its own copy of the path, since the dialog calls it after this function has returned.
    // Going back counts as "later" too.
    const auto later = [scenePath] { rateMeLater(scenePath); };
    showSimpleDialog({.title = "Rate Title",
                      .text = "Rating Message",
                      .buttonText = "Rate Now Button",
                      .action = rateMeNow,
                      .buttonText2 = "Rate Later Button",
                      .action2 = later,
                      .onBack = later});
}
