#pragma once

#include "data/Table.h"

// The achievements that the code has to name. Most are markers, never shown, by which the server remembers an event.
namespace AchievementId {

inline constexpr int LastRizazo = 4;
inline constexpr int Secret = 17;
inline constexpr int LiveBattleTutorial = 150;
inline constexpr int ProfileTutorial = 151;
inline constexpr int BoostsTutorial = 152;
inline constexpr int CrystalPackWarning = 153;
inline constexpr int Invitation = 1001;
inline constexpr int Instagram = 1002;
inline constexpr int FirstTask = 2001;
inline constexpr int JoinedTribe = 2010;
inline constexpr int QuestMapFinished = 3001;

} // namespace AchievementId

// An achievement, a marker, or one of the tasks that pay gold to new players.
struct Achievement {
    static constexpr auto tableName = "BaseAchievements";

    struct Rewards {
        std::int64_t gold = 0;
    };

    int id = 0;
    int baseAchievementsSet = 0;
    // Empty for markers.
    std::string name{};
    std::string description{};
    std::string image{};
    double imageWidth = 0;
    double imageHeight = 0;
    // Earned when the statistic of its set or its task reaches this; 0 where no statistic decides.
    std::int64_t limit = 0;

    // Tasks.
    std::string taskSet{};
    // The key of the card pack that the description names.
    std::string packName{};
    // These open when this one is done.
    std::vector<int> nextTasks{};
    Rewards rewards{};

    bool isTask() const { return !taskSet.empty(); }

    void fields(auto& f)
    {
        f("id", id);
        f("baseAchievementsSet", baseAchievementsSet);
        f("name", name);
        f("description", description);
        f("image", image);
        f("imageWidth", imageWidth);
        f("imageHeight", imageHeight);
        f("limit", limit);
        f("taskSet", taskSet);
        f("packName", packName);
        f("nextTasks", nextTasks);
    }
};

// One row of the achievements screen.
struct AchievementsSet {
    static constexpr auto tableName = "BaseAchievementsSet";

    int id = 0;
    std::string name = "name not set";
    // The statistic whose progress the set shows; empty if it shows none.
    std::string staticsName{};
    // In the order in which they are earned.
    std::vector<int> achievementsID{};

    int max() const { return int(achievementsID.size()); }

    void fields(auto& f)
    {
        f("id", id);
        f("name", name);
        f("staticsName", staticsName);
        f("achievementsID", achievementsID);
    }
};
