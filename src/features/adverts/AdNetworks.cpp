/*
 * Runs five advert networks along one course: a check starts the network if need be and asks for
 * an advert, a callback marks it ready and tells the waiting caller, a show plays it, and a later
 * callback pays. The base class holds the shared state: `adIsReady`, the caller's `onReady_` and
 * the reward still owed. Each network turns its own codes or event names into becomeReady,
 * becomeIdle and reward. A check has to come before a show, since a show without a ready advert is
 * dropped. Unity Ads also needs `start`, because its check merely stores the callback.
 */
#include "features/adverts/AdNetworks.h"

#include "base/Log.h"
#include "core/Analytics.h"
#include "core/Constants.h"
#include "model/Player.h"
#include "platform/Phone.h"

namespace {

constexpr int CHARTBOOST_AD_AVAILABLE = 1;

constexpr int UNITYADS_AVAILABLE = 1;
constexpr int UNITYADS_FINISH = 2;
constexpr int UNITYADS_INITIALIZED = 3;

// What Unity Ads and AdMob call the kind of advert that pays.
constexpr char rewardedVideo[] = "rewardedVideo";

void askTapSellForAdvert()
{
    zarnNative.tapsellConnector(
        {{"operation", "PrepareRewardedAd"}, {"placementId", Constants.TAPSELL_PLACEMENT_REWARDED}});
}

void askAdivery(const char* operation)
{
    zarnNative.adiveryConnector({{"operation", operation}, {"placementId", Constants.ADIVERY_PLACEMENT_REWARDED}});
}

} // namespace

void AdNetwork::checkAdAvailability(Action onReady)
{
    if (!isAllowed())
        return;
    // The flag is raised at the first check that gets this far, so `init` connects its callbacks
    // once and before any advert is asked for. A network that isn't allowed yet keeps its start
    // for a later check.
    if (!std::exchange(isStarted_, true))
        init();
    prepare(std::move(onReady));
}

void AdNetwork::showAd(Action onRewarded)
{
    if (!adIsReady)
        return;
    // Stored before the show, so that it is in place however soon the network answers.
    onRewarded_ = std::move(onRewarded);
    show();
}

void AdNetwork::becomeReady()
{
    adIsReady = true;
    // The callback stays in place after the call. It runs again for an advert that comes later
    // without a new check, as TapSell's does after a close.
    callIfSet(onReady_);
}

void AdNetwork::becomeIdle()
{
    adIsReady = false;
    canCheckTheAvailabilityOfAd_ = true;
}

void AdNetwork::reward()
{
    // Emptied before the call: a second reward event for the same show pays nothing, and a
    // callback that starts another show doesn't lose the new one.
    callIfSet(std::exchange(onRewarded_, {}));
}

// ---- TapSell

bool TapSell::isAllowed() const
{
    return platform.device.isAndroid() && Constants.TapSell_Enabled && mainPlayer.canShowTapSell && !hasFailedToStart_;
}

std::string TapSell::getAdType()
{
    return phone.connection == Phone::Connection::fixed ? "cached" : "streamed";
}

void TapSell::tapSellShowEngineCallback(int code, const Action& onRewarded)
{
    if (code <= 0)
        return log("The TapSell advert has not been watched:", code);
    Analytics::logEvent("Tapsell Ad Has Been Shown Completely");
    callIfSet(onRewarded);
    becomeIdle();
    mainPlayer.canShowTapSell = false;
}

void TapSell::init()
{
    Analytics::logEvent("Tapsell SDK Initiated");
    // Connected before the start is asked for, so that a failure to start is heard.
    zarnNative.tapsellSetCallback.connect(life_, std::bind_front(&TapSell::tapsellCallback, this));
    zarnNative.tapsellConnector({{"operation", "Initialize"}});
}

void TapSell::prepare(Action onReady)
{
    // Also for an advert that is on its way: who has asked for that one may be gone.
    onReady_ = std::move(onReady);
    // The flag is lowered only when no advert is ready, and then marks a request under way. A
    // second check meanwhile replaces the callback but asks for nothing; becomeIdle raises the
    // flag again.
    if (adIsReady || !std::exchange(canCheckTheAvailabilityOfAd_, false))
        return;
    Analytics::logEvent("Tapsell Ad Requested");
    askTapSellForAdvert();
}

void TapSell::show()
{
    Analytics::logEvent("Tapsell Ad Show");
    zarnNative.tapsellConnector(
        {{"operation", "ShowAd"}, {"type", "Rewarded"}, {"preparedResponseId", lastRewardedPreparedResponseId_}});
}

// In a watched show, opening uses up the advert, closing asks for the next one, and the reward
// event pays. The first two don't touch the reward that is owed, so it may come after them.
void TapSell::tapsellCallback(const std::string& event, const std::string& placement, const std::string& param)
{
    if (event == "onInitializeFailed") {
        // Nothing here lowers this again, so isAllowed refuses TapSell from now on.
        hasFailedToStart_ = true;
        becomeIdle();
    } else if (event == "onRewardedVideoResponse") {
        // The show must name this response. It is kept before becomeReady, whose callback may want
        // to show the advert at once.
        lastRewardedPreparedResponseId_ = param;
        Analytics::logEvent("Tapsell Ad Served");
        becomeReady();
    } else if (event == "onPrepareError" || event == "onOpened" || event == "onShowError") {
        becomeIdle();
    } else if (event == "onClosed" && placement == Constants.TAPSELL_PLACEMENT_REWARDED) {
        askTapSellForAdvert();
    } else if (event == "onRewarded") {
        reward();
    }
}

// ---- Adivery

bool Adivery::isAllowed() const
{
    return platform.device.isAndroid() && Constants.Adivery_Enabled && mainPlayer.canShowAdivery;
}

void Adivery::init()
{
    Analytics::logEvent("Adivery SDK Initiated");
    zarnNative.adiverySetCallback.connect(
        life_, [this](const auto& event, const auto&, const auto& param) { adiveryCallback(event, param); });
    zarnNative.adiveryConnector({{"operation", "Initialize"}, {"appId", Constants.ADIVERY_APP_ID}});
}

void Adivery::prepare(Action onReady)
{
    // An advert in hand is announced at once, where TapSell and Chartboost stay silent. The stored
    // callback isn't replaced in that case.
    if (adIsReady)
        return callIfSet(onReady);
    onReady_ = std::move(onReady);
    Analytics::logEvent("Adivery Ad Requested");
    askAdivery("PrepareRewardedAd");
}

void Adivery::show()
{
    Analytics::logEvent("Adivery Ad Show");
    askAdivery("ShowAd");
}

void Adivery::adiveryCallback(const std::string& event, const std::string& param)
{
    if (event == "onRewardedAdLoaded")
        return becomeReady();
    if (event != "onRewardedAdClosed")
        return;
    // A closed advert is used up, watched or not. This comes before the reward, so that a callback
    // which asks for another advert gets a new request and not the old one.
    becomeIdle();
    // The parameter tells whether the video was watched to its end: empty or "false" pays nothing,
    // anything else pays.
    if (!param.empty() && param != "false") {
        Analytics::logEvent("Adivery Ad Has Been Shown Completely");
        reward();
    }
}

// ---- Chartboost

bool Chartboost::isAllowed() const
{
    return platform.device.isAndroid() && Constants.Chartboost_Enabled && mainPlayer.canShowChartboost;
}

void Chartboost::init()
{
    zarnNative.chartboostCacheAdCallback.connect(life_, [this](int code) { adAvailablityStatusCallback(code); });
    zarnNative.chartboostShowAdCallback.connect(life_, [this](int code) { showEngineCallback(code); });
}

void Chartboost::prepare(Action onReady)
{
    if (adIsReady)
        return;
    onReady_ = std::move(onReady);
    Analytics::logEvent("Chartboost Ad Requested");
    zarnNative.chartboostCacheAd();
}

void Chartboost::show()
{
    Analytics::logEvent("Chartboost Ad Show");
    // Used up as soon as it is shown. Were it still marked ready, the check at the end of
    // showEngineCallback would return without caching the next one.
    becomeIdle();
    zarnNative.chartboostShowAd();
}

void Chartboost::adAvailablityStatusCallback(int code)
{
    if (code != CHARTBOOST_AD_AVAILABLE)
        return becomeIdle();
    Analytics::logEvent("Chartboost Ad Served");
    becomeReady();
}

void Chartboost::showEngineCallback(int code)
{
    if (code > 0) {
        Analytics::logEvent("Chartboost Ad Has Been Shown Completely");
        reward();
    }
    // Also after an advert that wasn't watched. The check puts this log line in the place of the
    // caller's `onReady_`, so the new advert is marked ready without calling him.
    checkAdAvailability([] { log("Chartboost has cached its next advert"); });
}

// ---- Unity Ads

bool UnityAds::isAllowed() const
{
    return platform.device.isAndroid() && Constants.UnityAds_Enabled && mainPlayer.canShowUnityAds;
}

// Does the work that `init` does for the other networks. The codes then lead onwards: 3 has an
// advert loaded, 1 marks it ready, and 2 pays for it.
void UnityAds::start()
{
    zarnNative.unityAdsCallback.connect(life_, [this](int code) { unityAdsStatusCallback(code); });
    zarnNative.unityAdsDo({{"operation", "Init"}, {"gameId", Constants.UNITYADS_GAME_ID_ANDROID}});
}

void UnityAds::showUnityAdCallback(int code, const Action& onRewarded)
{
    if (code != UNITYADS_FINISH)
        return;
    callIfSet(onRewarded);
    becomeIdle();
    mainPlayer.canShowUnityAds = false;
}

void UnityAds::show()
{
    zarnNative.unityAdsDo({{"operation", "ShowAd"}, {"placementId", rewardedVideo}});
}

void UnityAds::unityAdsStatusCallback(int code)
{
    switch (code) {
    case UNITYADS_INITIALIZED: return zarnNative.unityAdsDo({{"operation", "LoadAd"}, {"placementId", rewardedVideo}});
    case UNITYADS_AVAILABLE: return becomeReady();
    case UNITYADS_FINISH: return reward();
    default: return becomeIdle();
    }
}

// ---- AdMob

bool Admob::isAllowed() const
{
    return !isSwitchedOff && platform.device.isIOS() && Constants.Admob_Enabled && mainPlayer.canShowAdmob;
}

// Logs a reason only if the player may see AdMob at all; otherwise it returns in silence. While
// the switch is off, an Apple device with AdMob enabled in the constants gets two lines, other
// devices one.
void Admob::checkAdAvailability(Action onReady)
{
    if (!mainPlayer.canShowAdmob)
        return;
    if (isAllowed())
        return AdNetwork::checkAdAvailability(std::move(onReady));
    const bool isApple = platform.device.isIOS();
    if (!isSwitchedOff)
        return log(isApple ? "Admob is disabled." : "Your OS does not support Admob yet.");
    if (isApple && Constants.Admob_Enabled)
        log("Admob is disabled, skipping init.");
    log("Admob is disabled, no ad availability.");
}

void Admob::showAd(Action onRewarded)
{
    if (isSwitchedOff)
        return log("Admob is disabled, showAd ignored.");
    AdNetwork::showAd(std::move(onRewarded));
}

void Admob::init()
{
    phone.admob.event.connect(life_, [this](const std::string& phase) { handle(phase); });
    phone.admob.init({.isTestMode = false});
}

void Admob::show()
{
    if (phone.admob.isLoaded)
        phone.admob.show(rewardedVideo);
    else
        errorLog("The AdMob advert is not ready");
}

// The course is "init", then the player's answer about tracking, then the load, then "loaded".
// Phases not named here are logged and leave the advert as it is.
void Admob::handle(const std::string& phase)
{
    if (phase == "init") {
        // Whatever the player answers.
        phone.admob.requestTrackingAuthorization([] {
            phone.admob.load({.type = rewardedVideo, .adUnitId = Constants.ADMOB_PLACEMENT_ID, .hasUserConsent = true});
        });
    } else if (phase == "loaded") {
        becomeReady();
    } else if (phase == "reward") {
        reward();
        becomeIdle();
    } else if (phase == "failed") {
        becomeIdle();
    } else {
        log("AdMob:", phase);
    }
}
