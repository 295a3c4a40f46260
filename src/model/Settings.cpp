#include "model/Settings.h"

#include "base/Files.h"
#include "core/FileNames.h"
#include "platform/Platform.h"

#include <algorithm>

namespace {

std::string storedPath()
{
    return platform.folders.documents + Path_SettingsFile;
}

} // namespace

void Settings::loadSettings()
{
    // On a full disk the file is older than what is here, and may lack the restore key.
    if (hasUnsavedSettings_)
        return saveSettings();

    if (!fileExists(storedPath())) {
        isFirstOppening = true;
        writeFile(storedPath(), "");
    }
    const Json stored = readJsonFile(storedPath());
    values_ = stored.isObject() ? stored : Json::object();
}

void Settings::setSettingForKey(std::string_view key, Json value)
{
    if (values_.isNull())
        loadSettings();
    if (key == Setting::restoreKey && value != values_[key])
        putRestoreKeyAside();
    if (value.isNull())
        values_.erase(key);
    else
        values_.set(key, std::move(value));
}

void Settings::putRestoreKeyAside()
{
    const Json& key = values_[Setting::restoreKey];
    Json former = values_[Setting::formerRestoreKeys];
    if (key.isText() && std::ranges::count(former.items(), key) == 0)
        values_.set(Setting::formerRestoreKeys, former.push(key));
}

void Settings::saveSettings()
{
    // Settings that were never read would wipe the file.
    if (!values_.isNull())
        hasUnsavedSettings_ = !writeFile(storedPath(), values_.dump());
}

void Settings::saveSetting(std::string_view key, Json value)
{
    setSettingForKey(key, std::move(value));
    saveSettings();
}

bool Settings::isRestoreKeySaved() const
{
    return !hasUnsavedSettings_ || readJsonFile(storedPath())[Setting::restoreKey] == values_[Setting::restoreKey];
}
