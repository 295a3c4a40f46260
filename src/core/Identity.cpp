/*
 * Fills in the store, the server addresses and the service keys once, at construction, from the
 * build's configuration and settings. Afterwards the two Sibche methods switch the store's number
 * and link back and forth, and leave the rest as it was built.
 */
#include "core/Identity.h"

#include "base/Strings.h"
#include "core/Stores.h"

namespace {

constexpr int httpsPort = 443;

} // namespace

Identity::Identity(const BuildSettings& settings, const BuildConfiguration& build)
    : Path_Assets(build.imageQuality == "SD" ? "Assets-SD/" : "Assets/"), App_Website("http://" + build.webSite)
{
    setStore(build);
    // A server type that the settings don't list gets default addresses, because `at` would throw
    // for it.
    setServers(settings.servers.contains(build.serverType) ? settings.servers.at(build.serverType) : ServerAddresses{});
    setServices(settings);
}

// Only the number and the link change: the product prefix, the sharing link and `marketURL_`
// remain those of the build's own store.
void Identity::useSibcheStore()
{
    StoreID = "2";
    Path_AppLinkInStore = "https://get.grovanta.test/sibche";
}

void Identity::leaveSibcheStore()
{
    const Stores::Store& own = Build::store();
    // In the build's own store nothing is reset, so a link that the server has changed is kept.
    if (StoreID == own.id)
        return;
    StoreID = own.id;
    Path_AppLinkInStore = own.link;
}

void Identity::setStore(const BuildConfiguration& build)
{
    const Stores::Store& store = Stores::of(build.storeType);
    StoreID = store.id;
    Path_AppLinkInStore = store.link;
    Social_SharingURL = store.sharingLink;
    App_UID = Stores::applicationId(store, build.imageQuality);
    // This copies the link as it is now, so it has to follow the assignment above, and later
    // changes of the link don't reach it.
    marketURL_ = store.hasInstallPage ? Path_AppLinkInStore + "/install" : Stores::googlePage;
}

void Identity::setServers(const ServerAddresses& addresses)
{
    API_Host = addresses.apiHost;
    API_Path = concat("https://", API_Host, addresses.apiPort == httpsPort ? "" : concat(":", addresses.apiPort), "/");
    API_Path_Secure = API_Path;
    API_Chat_Host = addresses.hubHost;
    Chat_Port = addresses.hubPort;
}

void Identity::setServices(const BuildSettings& settings)
{
    Crisp_Website_Id = settings.service("crispWebsiteId");
    GameAnalytics_iOS_SecretKey = settings.service("gameAnalyticsIosSecretKey");
    Sibche_APIKey = settings.service("sibcheApiKey");
    Sibche_APIPassword = settings.service("sibcheApiPassword");
    Sibche_BaseURL = settings.service("sibcheBaseUrl");
    // The purchase address contains the key, which therefore has to be assigned first.
    Sibche_BaseURLForPurchase = "sibche://micropayment/" + Sibche_APIKey + "/";
    TAPSELL_PLACEMENT_REWARDED = settings.service("tapsellRewardedPlacement");
    ADIVERY_APP_ID = settings.service("adiveryAppId");
    ADIVERY_PLACEMENT_REWARDED = settings.service("adiveryRewardedPlacement");
    UNITYADS_GAME_ID_ANDROID = settings.service("unityAdsAndroidGameId");
    UNITYADS_GAME_ID_IOS = settings.service("unityAdsIosGameId");
    ADMOB_APP_ID = settings.service("admobAppId");
    ADMOB_PLACEMENT_ID = settings.service("admobBannerPlacement");
    ADMOB_INTERSTITIAL_PLACEMENT_ID = settings.service("admobInterstitialPlacement");
    ADMOB_REWARDEDINTERSTITIAL_PLACEMENT_ID = settings.service("admobRewardedInterstitialPlacement");
}
