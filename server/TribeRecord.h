#pragma once

#include "core/BuildingTables.h"
#include "core/Enumerations.h"
#include "server/Database.h"

struct Tuning;

namespace standin {

// A tribe. Its members are the accounts that name it.
struct TribeRecord {
    static constexpr Sql table = "tribes";
    static constexpr Sql indexes[] = {"name COLLATE NOCASE", "score", "weekly_score"};

    int id = 0;
    std::string name{};
    std::string description{};
    TribeStatus status = Tribe_Status_Open;
    std::int64_t gold = 0;
    std::int64_t score = 0;
    // The seeds that its members have brought it since Monday.
    std::int64_t weeklyScore = 0;
    int donatesNumber = 0;
    int defenseLevel = 1;
    int offenseLevel = 0;
    int cooldownLevel = 0;
    int mainhallLevel = 1;

    // Null for the mine and the bank.
    int* buildingLevel(BuildingType type);
    // As clients get it: with its rank and the number of its members.
    Json describe(Database& database) const;
    // By score, from 1.
    int rank(Database& database) const;
    int memberCount(Database& database) const;
    // The main hall sets the limit.
    bool hasRoom(Database& database, const Tuning& tuning) const;

    void fields(auto& f)
    {
        f("id", id);
        f("name", name);
        f("description", description);
        f("status", status);
        f("gold", gold);
        f("score", score);
        f("weekly_score", weeklyScore);
        f("donates_number", donatesNumber);
        f("defense_building_level", defenseLevel);
        f("offense_building_level", offenseLevel);
        f("cooldown_building_level", cooldownLevel);
        f("mainhall_building_level", mainhallLevel);
    }
};

// What the load gives in place of a tribe: the chat room of all who have none. Its id is 0, like their `tribeId`, and
// its buildings give nothing.
TribeRecord newcomersRoom();

} // namespace standin
