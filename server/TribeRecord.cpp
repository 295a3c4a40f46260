/*
 * Works out a tribe's rank and head count by query at the time of asking, so that neither is kept
 * in the record; the room left and the description for clients build on them.
 */
#include "server/TribeRecord.h"

#include "rules/Buildings.h"
#include "server/Account.h"

namespace standin {

// Points into this record: a level changed through it lasts only once the record is saved.
int* TribeRecord::buildingLevel(BuildingType type)
{
    switch (type) {
    case BuildingType::defensive: return &defenseLevel;
    case BuildingType::offensive: return &offenseLevel;
    case BuildingType::cooldown: return &cooldownLevel;
    case BuildingType::mainhall: return &mainhallLevel;
    default: return nullptr;
    }
}

Json TribeRecord::describe(Database& database) const
{
    return Json::from(*this).set("rank", rank(database)).set("member_count", memberCount(database));
}

int TribeRecord::rank(Database& database) const
{
    return database.placeIn<TribeRecord>({"score"}, id, score);
}

int TribeRecord::memberCount(Database& database) const
{
    return database.count<Account>("WHERE tribe_id = ?", id);
}

bool TribeRecord::hasRoom(Database& database, const Tuning& tuning) const
{
    return memberCount(database) < Buildings::capacity(tuning, BuildingType::mainhall, mainhallLevel);
}

TribeRecord newcomersRoom()
{
    // Both would otherwise start at 1.
    return {.name = "Newcomers", .defenseLevel = 0, .mainhallLevel = 0};
}

} // namespace standin
