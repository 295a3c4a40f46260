/*
 * Keeps the player's settings as one JSON object in a file of the documents folder. Changes go
 * into memory first and reach the file when saveSettings() writes the whole object; a failed write
 * is remembered, and the next load then saves again instead of reading.
 */
#include "model/Player.h"

#include "base/Files.h"
#include "core/FileNames.h"
#include "model/Setting.h"

namespace {

std::string storedPath()
{
    return platform.folders.documents + Path_SettingsFile;
}

void putRestoreKeyAside(Json& settings)
{
    const Json& key = settings[Setting::restoreKey];
    Json former = settings[Setting::formerRestoreKeys];
    if (key.isText() && std::ranges::count(former.items(), key) == 0)
        settings.set(Setting::formerRestoreKeys, former.push(key));
}

} // namespace

void Player::loadSettings()
{
    // On a full disk the file is older than what is here, and may lack the restore key.
    if (hasUnsavedSettings_)
        return saveSettings();

    if (!fileExists(storedPath())) {
        isFirstOppening = true;
        writeFile(storedPath(), "");
    }
    const Json stored = readJsonFile(storedPath());
    settings = stored.isObject() ? stored : Json::object();
}

void Player::setSettingForKey(std::string_view key, Json value)
{
    // Loads first, so that the change joins the stored settings. Otherwise the next save would
    // write this one alone.
    if (settings.isNull())
        loadSettings();
    // Must come before the change below, which overwrites or erases the old key.
    if (key == Setting::restoreKey && value != settings[key])
        putRestoreKeyAside(settings);
    if (value.isNull())
        settings.erase(key);
    else
        settings.set(key, std::move(value));
}

void Player::saveSettings()
{
    // Settings that were never read would wipe the file.
    if (!settings.isNull())
        hasUnsavedSettings_ = !writeFile(storedPath(), settings.dump());
}

void Player::saveSetting(std::string_view key, Json value)
{
    setSettingForKey(key, std::move(value));
    saveSettings();
}

bool Player::isRestoreKeySaved() const
{
    // A failed write may have concerned other settings only, so the key in the file is compared.
    return !hasUnsavedSettings_ || readJsonFile(storedPath())[Setting::restoreKey] == settings[Setting::restoreKey];
}
