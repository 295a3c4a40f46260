#pragma once

#include "rules/Fights.h"

// Quests are played in one order and numbered from 1. `q` is the server's counter, by which they grow stronger.
namespace Quests {

inline constexpr int numberOfWorlds = 3;
// The stations of a world.
inline constexpr int numberOfSubWorlds = 13;
// The quests of a station, of a world and of the whole map.
inline constexpr int numberOfEeachSubWorldLevels = 10;
inline constexpr int numberOfEachWorldLevels = numberOfSubWorlds * numberOfEeachSubWorldLevels;
inline constexpr int totalWorldsLevelNumbers = numberOfWorlds * numberOfEachWorldLevels;

// The achievement that the server gives for the last quest of the map.
inline constexpr int mapFinishedAchievement = 3001;

// All three count from 1.
struct MapPosition {
    int world = 1;
    // The station.
    int subWorld = 1;
    // The quest within the station.
    int subWorld_level = 1;

    bool operator==(const MapPosition&) const = default;
};

// Beyond the map's end it begins again.
MapPosition findPlayerQuestMapInfo(int quest);
// Whether a chest waits at that station.
bool isTreasureNode(int world, int station);

bool isBoss(const Tuning& tuning, int quest);
// Of an ordinary quest.
std::int64_t basePower(const Tuning& tuning, int playerLevel, std::int64_t q);
// What the quest makes of a power: more if it is a boss's.
std::int64_t scaledFor(const Tuning& tuning, int quest, std::int64_t power);
// What a deck must at least have to win.
std::int64_t power(const Tuning& tuning, int quest, int playerLevel, std::int64_t q);

// Where `q` stands at least once the player has come to that quest.
std::int64_t counterAt(int quest);
// A lost boss quest sends the player back to the first of its station.
int next(const Tuning& tuning, int quest, bool isWon);

Fights::Reward reward(const Tuning& tuning, int quest, int playerLevel);

} // namespace Quests
