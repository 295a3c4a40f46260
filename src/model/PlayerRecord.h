#pragma once

#include "core/Enumerations.h"
#include "data/ProfileTables.h"

// What is known of any player. Opponents, members and the rows of rankings add their own columns to it.
struct PlayerRecord {
    int id = 0;
    std::string name = "name not set";
    int rank = 0;
    int level = 0;
    std::int64_t xp = 0;
    // In defence, as the server reckons it.
    std::int64_t power = 0;
    TribePosition positionInTribe = TribePosition::None;
    int avatarId = 1;

    const Avatar& avatar() const;
    std::int64_t xpTillLevelUp() const;
    // In percent.
    int levelProgress() const;
    // In the player's language; empty without a position.
    std::string getPositionInTribe() const;

    void fields(auto& f)
    {
        f("id", id);
        f("name", name);
        f("rank", rank);
        f("level", level);
        f("xp", xp);
        f("def_power", power);
        f("tribe_permission", positionInTribe);
        f("avatar_id", avatarId);
    }
};
