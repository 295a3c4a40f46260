/*
 * Keeps this device's settings in memory and in a file that several windows may share. A change is
 * applied to values_ at once and also queued in changes_; saving replays the queue over what the
 * file holds by then. A copy of the last readable file stands by for a spoiled one. Restore keys
 * that are replaced are kept, so that restoreKey() can fall back on them.
 */
#include "model/Settings.h"

#include "base/Files.h"
#include "core/FileNames.h"
#include "platform/Platform.h"

#include <algorithm>
#include <ranges>

namespace {

std::string storedPath()
{
    return platform.folders.documents + Path_SettingsFile;
}

// The file as it was before the last change, should it ever be spoiled.
std::string previousPath()
{
    return storedPath() + ".old";
}

} // namespace

bool isRestoreKey(const Json& key)
{
    constexpr std::size_t longest = 100;
    return key.isText() && !key.text().empty() && key.text().size() <= longest;
}

void Settings::loadSettings()
{
    // On a full disk the file is older than what is here, and may lack the restore key.
    if (hasUnsavedSettings_)
        return saveSettings();

    if (isMissing(storedPath())) {
        isFirstOppening = true;
        // A leftover copy must go too: the file written next is empty, so the read below would
        // fall back on the copy and bring the old settings back.
        removeFile(previousPath());
        writeFile(storedPath(), "");
    } else if (!values_.isNull() && !readFile(storedPath())) {
        // Another user of this computer may have saved it. The restore key is still here.
        return;
    }
    values_ = readJsonFile(storedPath());
    if (!values_.isObject())
        values_ = readJsonFile(previousPath());
    if (!values_.isObject())
        values_ = Json::object();
    changes_.clear();
}

void Settings::setSettingForKey(const std::string& key, Json value)
{
    if (values_.isNull())
        loadSettings();
    // An unchanged value isn't queued, so that saving doesn't overwrite what another window has
    // stored under that key.
    if (value == values_[key])
        return;
    apply(changes_.emplace_back(key, std::move(value)), values_);
}

void Settings::apply(const Change& change, Json& values)
{
    const Json replaced = values[change.key];
    if (change.key == Setting::restoreKey && isRestoreKey(replaced) && replaced != change.value) {
        Json::Array former = values[Setting::formerRestoreKeys].items();
        // Keeps each key once and moves it to the newest place: with A and B in the list,
        // replacing A gives B, A.
        std::erase(former, replaced);
        former.push_back(replaced);
        values.set(Setting::formerRestoreKeys, former);
    }
    if (change.value.isNull())
        values.erase(change.key);
    else
        values.set(change.key, change.value);
}

void Settings::saveSettings()
{
    // Settings that were never read would wipe the file.
    if (values_.isNull())
        return;
    hasUnsavedSettings_ = !changeFile(storedPath(), [this](const std::string& contents) {
        // Only a file that can be read is copied, so spoiled contents don't replace the good copy.
        // If it can't be read, all of values_ is written instead.
        if (Json stored = Json::parse(contents).value_or(Json()); stored.isObject()) {
            keepCopy(storedPath(), previousPath());
            for (const Change& change : changes_)
                apply(change, stored);
            return stored.dump();
        }
        return values_.dump();
    });
    // After a failed write the changes stay queued for the next save.
    if (!hasUnsavedSettings_)
        changes_.clear();
}

void Settings::saveSetting(const std::string& key, Json value)
{
    setSettingForKey(key, std::move(value));
    saveSettings();
}

std::string Settings::restoreKey() const
{
    Json::Array keys = values_[Setting::formerRestoreKeys].items();
    keys.push_back(values_[Setting::restoreKey]);
    const auto isUsable = [this](const Json& key) {
        return isRestoreKey(key) && std::ranges::count(refusedKeys_, key.text()) == 0;
    };
    // The current key stands last, so the reversed search tries it first. With A and B as former
    // keys and C refused, it finds B.
    const auto newest = std::ranges::find_if(keys | std::views::reverse, isUsable);
    return newest == keys.rend() ? "" : newest->text();
}

void Settings::passOverRestoreKey()
{
    refusedKeys_.push_back(restoreKey());
}

void Settings::keepRestoreKey(const std::string& key)
{
    // The new key may be among the refused ones, and restoreKey() would then pass over it.
    refusedKeys_.clear();
    saveSetting(Setting::restoreKey, key);
}

bool Settings::isRestoreKeySaved() const
{
    return !hasUnsavedSettings_ || readJsonFile(storedPath())[Setting::restoreKey] == values_[Setting::restoreKey];
}
