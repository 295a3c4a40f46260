#pragma once

#include "base/BuildSettings.h"
#include "base/Global.h"
#include "core/Stores.h"
#include "platform/Device.h"

#include <string>

// What this run is: the build's settings, adjusted to the device and to where in the world it stands.
struct BuildConfiguration {
    BuildConfiguration(const BuildSettings& settings, const Device& device);

    std::string imageQuality;
    std::string buildType;
    std::string timezone;
    bool isMyCountry;
    std::string mainLang;
    std::string serverType;
    StoreType storeType;
    std::string webSite;
    bool isFillterSupport;
};

namespace Build {

// "SD" or "HD".
inline const std::string& _imageQuality = globalPlace<BuildConfiguration>.object.imageQuality;
// "release" or "debug".
inline const std::string& _buildType = globalPlace<BuildConfiguration>.object.buildType;
// The offset from UTC at start, as "+0330".
inline const std::string& _timezone = globalPlace<BuildConfiguration>.object.timezone;
// Whether the device stands in the game's home time zones.
inline const bool& _isMyCountry = globalPlace<BuildConfiguration>.object.isMyCountry;
// The language until the player chooses one.
inline const std::string& _mainLang = globalPlace<BuildConfiguration>.object.mainLang;
// "mycountry" or "global".
inline const std::string& _serverType = globalPlace<BuildConfiguration>.object.serverType;
inline const StoreType& _storeType = globalPlace<BuildConfiguration>.object.storeType;
// A bare domain.
inline const std::string& _webSite = globalPlace<BuildConfiguration>.object.webSite;
// Whether the device can draw filters and particle effects.
inline const bool& _isFillterSupport = globalPlace<BuildConfiguration>.object.isFillterSupport;

inline constexpr bool _ignoresDeviceLang = true;
inline constexpr char _supportEmail[] = "support@grovanta.test";

inline constexpr char appName[] = "Grovanta";
inline constexpr char appVersion[] = "1.10.10760";
inline constexpr char appPackageId[] = "com.zarn.grovanta";

inline const Stores::Store& store()
{
    return Stores::of(_storeType);
}

inline bool isDebug()
{
    return _buildType == "debug";
}

} // namespace Build
