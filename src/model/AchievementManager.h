#pragma once

#include "base/Global.h"
#include "base/Json.h"
#include "core/Failure.h"

// The counters that achievements are earned by. They are kept in a file on the device, and the server holds a copy.
class Achievements {
public:
    // Chooses between the server's copy, Base64 of a JSON object, and the device's. After a restore the device's
    // belongs to somebody else.
    void adoptServerCopy(const Json& blob, bool isRestore);

    // Tells the server that the player has earned it, and uploads the statistics; without an id, only that.
    void registerAchievementsWithId(std::optional<int> id = {}, std::function<void(const Json& data)> onSuccess = {},
                                    FailureCallback onFailure = {});

    const Json& statistics() const { return statistics_; }
    // Every change counts up the statistics' "version". It doesn't save them.
    void setAchievementForKey(std::string_view key, Json value);
    void saveAchievements() const;
    void loadAchievements();

private:
    Json statistics_ = Json::object();
};

inline Achievements& AchievementManager = globalPlace<Achievements>.object;
