/*
 * Derives the run's configuration from the build settings and the device, with the UTC offset
 * deciding language, server and store. The members are initialised in the order in which the
 * header declares them, and later ones read earlier ones, so `timezone`, `isMyCountry` and
 * `serverType` must keep their places there.
 */
#include "core/Build.h"

#include <cstdio>
#include <cstdlib>

namespace {

std::string timezoneText(int minutesEast)
{
    // The sign is written once and both parts are made positive: 210 gives "+0330" and -90 gives
    // "-0130".
    char text[16];
    std::snprintf(text, sizeof text, "%c%02d%02d", minutesEast < 0 ? '-' : '+', std::abs(minutesEast) / 60,
                  std::abs(minutesEast) % 60);
    return text;
}

// These phones claim high-precision shaders and draw them wrongly.
bool hasBrokenShaders(const std::string& model)
{
    return model == "GT-I9105P" || model == "GT-I9100" || model == "GT-I9082" || model == "GT-I9105";
}

} // namespace

BuildConfiguration::BuildConfiguration(const BuildSettings& settings, const Device& device)
    : imageQuality(settings.imageQuality), buildType(settings.buildType), timezone(timezoneText(device.utcOffset)),
      isMyCountry(timezone == "+0330" || timezone == "+0430"), mainLang(isMyCountry ? "fa" : "en"),
      serverType(Stores::named(settings.storeType).sellsWorldwide && !isMyCountry ? "global" : "mycountry"),
      storeType(Stores::named(settings.storeType).type),
      webSite(serverType == "global" ? "www.grovanta.test" : "fa.grovanta.test"),
      isFillterSupport(device.supportsHighPrecisionShaders && !hasBrokenShaders(device.model))
{
    // Comes after `serverType` has been chosen, which therefore rests on the store named in the
    // settings.
    if (storeType == StoreType::google && isMyCountry)
        storeType = StoreType::parsian;
}
