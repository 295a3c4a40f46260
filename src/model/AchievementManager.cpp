#include "model/AchievementManager.h"

#include "base/Codecs.h"
#include "base/Files.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/Network.h"
#include "model/Player.h"
#include "model/Setting.h"

namespace {

std::string storedPath()
{
    return platform.folders.documents + Path_AchievementsFile;
}

// Nothing unless it is Base64 of a JSON object.
std::optional<Json> decode(const Json& blob)
{
    const auto copy = Json::parse(base64::decode(blob.text()).value_or(""));
    return copy && copy->isObject() ? copy : std::nullopt;
}

} // namespace

void Achievements::adoptServerCopy(const Json& blob, bool isRestore)
{
    const std::optional<Json> copy = decode(blob);
    if (!copy && !blob.text().empty() && !isRestore) {
        errorLog("The server's achievement statistics can't be read");
        return loadAchievements();
    }

    const bool isStamped = copy && copy->has("version") && copy->has("updateTime");
    const Json& ownVersion = mainPlayer.settings[Setting::achievementsVersion];
    if (isStamped && !isRestore && ownVersion.int64() > (*copy)["version"].int64())
        return loadAchievements();

    statistics_ = copy.value_or(Json::object());
    const bool beginsAnew = !copy || (!isStamped && !isRestore);
    if (beginsAnew)
        statistics_.set("version", 0).set("updateTime", platform.wallClock());
    saveAchievements();
    if (beginsAnew)
        registerAchievementsWithId();
}

void Achievements::registerAchievementsWithId(std::optional<int> id, std::function<void(const Json&)> onSuccess,
                                              FailureCallback onFailure)
{
    setAchievementForKey("updateTime", platform.wallClock());
    // The copy must bear the version that the settings now hold, or it would never win at a load.
    saveAchievements();
    Json body{{"achievement_blob", base64::encode(statistics_.dump())}};
    if (id)
        body.set("achievement_id", *id);
    network.request({.path = API_RegisterAchievements, .body = body, .onFailure = onFailure, .onReply = onSuccess});
}

void Achievements::setAchievementForKey(std::string_view key, Json value)
{
    const std::int64_t version = std::int64_t(statistics_["version"].integer(-1)) + 1;
    statistics_.set("version", version);
    mainPlayer.saveSetting(Setting::achievementsVersion, version);
    if (!statistics_.has("updateTime"))
        statistics_.set("updateTime", platform.wallClock());
    statistics_.set(key, std::move(value));
}

void Achievements::saveAchievements() const
{
    writeFile(storedPath(), statistics_.dump());
}

void Achievements::loadAchievements()
{
    const Json stored = readJsonFile(storedPath());
    statistics_ = stored.isObject() ? stored : Json::object();
}
