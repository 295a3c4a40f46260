#pragma once

#include "core/Enumerations.h"
#include "model/Building.h"

// The player's own tribe, or a row of a list of tribes.
struct Tribe {
    struct OwnBuildings {
        Building defense{BuildingType::defensive};
        Building offense{BuildingType::offensive};
        Building cooldown{BuildingType::cooldown};
        Building mainhall{BuildingType::mainhall};

        // With the walls and the hall that a tribe is founded with.
        static OwnBuildings ofNewTribe();
    };

    // 0 or less for the newcomers' chat room, which only the chat takes for a tribe.
    int id = 0;
    std::string name = "name not set";
    std::string description = "description not set";
    std::optional<TribeStatus> status{};
    int memberCount = 0;
    Balance gold{};
    int rank = 0;
    // The same figure under the two names that replies give it: `xp` in rankings and among the recommended tribes.
    std::int64_t score = 0;
    std::int64_t xp = 0;
    int donatesNumber = 0;
    // Only the player's own tribe comes with their levels.
    OwnBuildings buildings{};

    // From a reply or a pushed message that holds the player's "tribe" and, beside it, the player's cards that work in
    // its buildings. Those cards are marked as used.
    static Tribe ownFromReply(const Json& data);

    void fields(auto& f)
    {
        f("id", id);
        f("name", name);
        f("description", description);
        f("status", status);
        f("member_count", memberCount);
        f("gold", gold);
        f("rank", rank);
        f("score", score);
        f("xp", xp);
        f("donates_number", donatesNumber);
        f("defense_building_level", buildings.defense.level);
        f("offense_building_level", buildings.offense.level);
        f("cooldown_building_level", buildings.cooldown.level);
        f("mainhall_building_level", buildings.mainhall.level);
    }
};
