#include "app/OutsideServices.h"

#include "base/Strings.h"
#include "model/Player.h"
#include "platform/Phone.h"

namespace {

// Each platform has its own keys: "tenjinAndroidKey", "tenjinIosKey".
std::string setting(const char* service, const char* key)
{
    return platform.settings.service(concat(service, platform.device.isAndroid() ? "Android" : "Ios", key));
}

void startGameAnalytics()
{
    // The groups of a test are named by letters.
    std::vector<std::string> groups;
    for (char letter = 'a'; letter <= 't'; ++letter)
        groups.push_back(toText(letter));
    phone.gameAnalytics.start({.gameKey = setting("gameAnalytics", "GameKey"),
                               .gameSecret = setting("gameAnalytics", "SecretKey"),
                               .dimensionValues = groups});
    if (const auto group = mainPlayer.abTests["new_shop_test"].asText())
        phone.gameAnalytics.customDimension1 = *group;
}

} // namespace

void startOutsideServices()
{
    if (!platform.device.isAndroid() && !platform.device.isIOS())
        return;
    startGameAnalytics();
    zarnNative.tenjingSDK({{"operation", "init"}, {"apiKey", setting("tenjin", "Key")}});
    zarnNative.appMetricaSDK({{"operation", "Init"}, {"apiKey", setting("appMetrica", "Key")}});
    zarnNative.firebaseSDK({{"operation", "Init"},
                            {"analyticsCollectionEnabled", true},
                            {"crashlyticsCollectionEnabled", true},
                            {"messagingAutoInit", true}});
    // Asking makes the service issue one. It is a secret, and the game has no use for it.
    zarnNative.firebaseSDK({{"operation", "GetToken"}});
    if (platform.device.isAndroid())
        zarnNative.onesignalSetExternalId({{"externalUserId", toText(mainPlayer.id)}});
}
