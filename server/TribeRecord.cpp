#include "server/TribeRecord.h"

#include "server/Account.h"

namespace standin {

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
    return Json::from(*this)
        .set("rank", 1 + database.count<TribeRecord>("WHERE score > ?", score))
        .set("member_count", database.count<Account>("WHERE tribe_id = ?", id));
}

TribeRecord newcomersRoom()
{
    return {.name = "Newcomers", .defenseLevel = 0, .mainhallLevel = 0};
}

} // namespace standin
