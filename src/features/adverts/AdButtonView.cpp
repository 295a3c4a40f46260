/*
 * Shows a chest while there is an advert to watch, and claims gold for the player who has watched
 * one. A press asks first, then a provider is chosen and its advert shown, and after that
 * callRewardAPI claims the reward and a dialog tells the result. Closing that dialog refreshes the
 * button and, if a special offer came with the gold, calls onSale_. Callbacks that touch the
 * button are guarded by its life, as adverts and answers may outlast it.
 */
#include "features/adverts/AdButtonView.h"

#include "core/Analytics.h"
#include "core/Build.h"
#include "core/Dialogs.h"
#include "core/ErrorCode.h"
#include "core/Language.h"
#include "model/GameLoad.h"
#include "scene/Shape.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Wallet.h"

namespace {

constexpr char title[] = "Free Gold";
constexpr Size chestSize{36, 36};

void reportRequest(Advertisement_Provider provider)
{
    using enum Advertisement_Provider;
    const std::map<Advertisement_Provider, const char*> names{
        {TapSell, "Tapsell"}, {Adivery, "Adivery"}, {Chartboost, "Chartboost"}};
    // The test comes before at, which throws for a missing key. A provider that is not in the map
    // is simply not logged.
    if (names.contains(provider))
        Analytics::logEvent(concat(names.at(provider), " Request To Claim Reward"));
}

void reportClaim()
{
    if (AdController.tapSell.isAllowed())
        Analytics::logEvent("Tapsell Reward Has Been Claimed");
    else if (AdController.chartboost.isAllowed())
        Analytics::logEvent("Chartboost Reward Has Been Claimed");
}

} // namespace

// refresh calls onSale without asking whether it is set, so a real action has to be passed in.
AdButtonView::AdButtonView(Action onSale)
    : ZNButtonView({.imageName = "Home/GV-GoldChest.png",
                    .size = chestSize,
                    .onRelease = [this] { didPressAdButton(); },
                    .id = "freeGold"}),
      onSale_(std::move(onSale))
{
    // Hidden until updateButtonUI finds an advert, which askForAdverts sets going.
    isVisible = false;
    image->id = id + ".chest";
    if (!Build::_isFillterSupport)
        return;
    // The radius is 36 / 2 + 20 = 38, so the rays reach 20 beyond the chest's edge. They ignore
    // touches, which keeps the area to press at the chest, and lie behind it.
    auto& rays = add<Sunbeam>({}, {.radius = chestSize.width / 2 + 20, .color = Color::hex(0xfff3a0)});
    rays.ignoresTouches = true;
    rays.toBack();
}

void AdButtonView::askForAdverts()
{
    AdController.checkAdAvailability(life.guard([this] { updateButtonUI(); }));
}

void AdButtonView::updateButtonUI()
{
    isVisible = AdController.hasAdvert() && !wallet.isShowingTutorial();
}

void AdButtonView::didPressAdButton()
{
    showSimpleDialog({.title = title,
                      .text = "Free Gold Message",
                      .buttonText = "Watch Ad Video",
                      .action = life.guard([this] { didPressWatchVideo(); }),
                      .buttonText2 = "Watch Later",
                      .action2 = life.guard([this] { isVisible = false; })});
}

void AdButtonView::didPressWatchVideo()
{
    const auto provider = AdController.chooseProvider();
    // The advert may have gone since the chest was shown. The refresh then brings the button up to
    // date.
    if (!provider)
        return updateButtonUI();
    AdController.wrapperOf(*provider)->showAd(life.guard([this, provider] {
        reportRequest(*provider);
        callRewardAPI();
    }));
}

void AdButtonView::callRewardAPI()
{
    const auto thank = [this, busy = activityIndicator.hold(Language[title])](const Adverts::Reward& reward) {
        didGetRewardForAdCallback(reward);
    };
    const auto tell = [this](const Failure& failure) {
        // The player has fought in another window, and no further advert would pay.
        if (failure.code == ErrorCode::Inconsistency)
            return offerReload(title, failure.text);
        // A claim that did leave may have reached the server, so it is only reported and not sent
        // again. One that never left can be repeated without being counted twice.
        if (!failure.hasNeverLeft)
            return tellResult(failure.text, false);
        // He has watched the advert, and the server knows nothing of it. Only the back key gives up.
        showSimpleDialog({.title = title,
                          .text = failure.text,
                          .action = life.guard([this] { callRewardAPI(); }),
                          .onBack = life.guard([this] { updateButtonUI(); })});
    };
    Adverts::claimRewardForAd(life.guard(thank), offerReloadOr(title, life.guard(tell)));
}

void AdButtonView::didGetRewardForAdCallback(const Adverts::Reward& reward)
{
    // A reward of 0 or less means that no gold was given, so this returns before the claim is
    // logged.
    if (reward.rewardForWatchingAd <= 0)
        return showSimpleDialog(title, "Reached To Maximum Ads");
    reportClaim();
    const char* key = reward.hasSpecialOffer ? "Free Gold And Special Offer Rewarded" : "Free Gold Rewarded";
    tellResult(Language.localizedString(key, {{"reward", Language.amount(reward.rewardForWatchingAd)}}),
               reward.hasSpecialOffer);
}

void AdButtonView::tellResult(const std::string& text, bool hasSpecialOffer)
{
    // The refresh waits until the dialog is closed, so whatever onSale_ does comes after the
    // player has read the result.
    const auto refresh = [this, hasSpecialOffer] {
        updateButtonUI();
        if (hasSpecialOffer)
            onSale_();
    };
    showSimpleDialog({.title = title, .text = text, .action = life.guard(refresh)});
}
