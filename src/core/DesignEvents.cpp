#include "core/DesignEvents.h"

#include "base/Strings.h"
#include "platform/Phone.h"
#include "platform/Platform.h"

void sendDesignEvent(const std::string& name, const std::string& paramKey, int paramValue)
{
    phone.gameAnalytics.designEvents.push_back(name);
    if (platform.device.isAndroid() || platform.device.isIOS())
        zarnNative.firebaseSDK({{"operation", "LogEvent"},
                                {"eventName", name},
                                {"paramKey", paramKey},
                                {"paramValue", toText(paramValue)}});
}
