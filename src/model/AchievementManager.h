#pragma once

#include "base/Global.h"
#include "base/Json.h"
#include "base/Life.h"
#include "core/Failure.h"

struct Achievement;

// Counts what the player does, and tells the server when that has earned an achievement or a beginner's task. The
// counters are kept in a file on the device, and the server holds a copy. What the server has confirmed is in
// `mainPlayer.achievements`; until then every further count registers it again.
class Achievements {
public:
    Achievements();

    // ---- Events. Report them where the server's reply is taken, whether or not a screen is still there.

    void rizazoSquash();
    void wonBattle();
    void wonQuest();
    // A hero counts too.
    void cardEvolved();
    // By the cards that were fed in; 1 for an enhance with nectar.
    void cardEnhanced(int count);
    // Counts only in a tribe.
    void goldCollectedForTribe(std::int64_t amount);
    // By the pack's shop item.
    void buyCardPacks(int packType);

    // The level may have changed; the cards that the player has seen; those that he owns.
    void checkLevelAchievement();
    void checkColletionAchievements();
    void checkSecretAchievements();
    // The player has a tribe. Hears of every later one by itself.
    void checkJoinedTribe();
    // The playing time counts from now on, except during a load.
    void startGame();

    // ---- Progress.

    std::int64_t getAchievementsProgress(std::string_view statistic) const;
    struct Next {
        // The first that the player lacks, or else the last.
        const Achievement& achievement;
        bool isSetComplete;
    };
    Next getNextAchievementForSetId(int setId) const;
    // Nothing in the game calls it.
    int numberOfCollectedAchievements() const;

    // ---- The server.

    // Registers it, and then takes what the reply brings: the achievement itself, gold and medals.
    void earn(int id);
    // Tells the server that the player has earned it, and uploads the statistics; without an id, only that.
    void registerAchievementsWithId(std::optional<int> id = {}, std::function<void(const Json& data)> onSuccess = {},
                                    FailureCallback onFailure = {});
    // Chooses between the server's copy, Base64 of a JSON object, and the device's. After a restore the device's
    // belongs to somebody else.
    void adoptServerCopy(const Json& blob, bool isRestore);

    // ---- The statistics.

    const Json& statistics() const { return statistics_; }
    // Every change counts up the statistics' "version". It doesn't save them.
    void setAchievementForKey(std::string_view key, Json value);
    void saveAchievements();
    void loadAchievements();

private:
    void heedOtherWindows();
    // Adds to the statistic, and earns all that it has reached.
    void checkAchievements(std::int64_t increment, const std::string& statistic);
    void countForTasks(std::int64_t increment, const std::string& statistic);
    void countPlayTime();

    Json statistics_ = Json::object();
    // False once another window has restored another player on this device.
    bool ownsFile_ = true;
    Life life_;
    bool isPlaying_ = false;
};

inline Achievements& AchievementManager = globalPlace<Achievements>.object;
