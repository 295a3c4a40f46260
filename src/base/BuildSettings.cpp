/*
 * Loads the settings of a build from JSON and looks up its keys and services by name.
 */
#include "base/BuildSettings.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/Root.h"

#include <cstdlib>

BuildSettings BuildSettings::load()
{
    const char* chosen = std::getenv("GROVANTA_SETTINGS");
    const std::string path = chosen ? chosen : rootFolder() + "build-settings.json";
    BuildSettings settings;
    // An unreadable file gives a null Json, which fits no record, so the defaults stay.
    if (!readJsonFile(path).into(settings))
        log("Could not read the build settings in", path);
    return settings;
}

std::string BuildSettings::key(const std::string& use) const
{
    return keys.contains(use) ? keys.at(use) : "";
}

std::string BuildSettings::service(const std::string& name) const
{
    return services.contains(name) ? services.at(name) : "";
}
