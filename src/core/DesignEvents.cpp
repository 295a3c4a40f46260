/*
 * Reports one event twice: game analytics gets the name and worth on every platform, Firebase the
 * name with the key and figure, on Android and iOS only.
 */
#include "core/DesignEvents.h"

#include "base/Strings.h"
#include "platform/Phone.h"
#include "platform/Platform.h"

void sendDesignEvent(const std::string& name, const std::string& paramKey, int paramValue, std::optional<double> worth)
{
    phone.gameAnalytics.addDesignEvent(name, worth);
    if (platform.device.isAndroid() || platform.device.isIOS())
        zarnNative.firebaseSDK({{"operation", "LogEvent"},
                                {"eventName", name},
                                {"paramKey", paramKey},
                                {"paramValue", toText(paramValue)}});
}
