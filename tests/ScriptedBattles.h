/*
 * Lets a scripted player choose an opponent and fight. The list comes from the server, keyed by
 * id, the weakest can be picked from it, and the attack is posted with a deck taken from his
 * account.
 */
#pragma once

#include "base/Strings.h"
#include "core/Endpoints.h"
#include "features/battle/BattleEndpoints.h"
#include "platform/Digest.h"
#include "tests/ScriptedPlayer.h"

#include <algorithm>

// Battles that a scripted player fights.
namespace standin {

// His list of opponents, by their ids.
inline std::map<int, Json> listOf(ScriptedPlayer& player)
{
    std::map<int, Json> list;
    const Json reply = player.post(API_FetchBattleOpponenet);
    for (const Json& entry : reply["data"]["players"].items())
        list[entry["id"].integer()] = entry;
    return list;
}

inline int weakestOf(const std::map<int, Json>& list)
{
    // The list mustn't be empty. Of equally weak ones the lowest id wins, as the map is in order
    // of ids.
    return std::ranges::min_element(list, {}, [](auto& entry) { return entry.second["def_power"].int64(); })->first;
}

// With his best fruits, rested. Gives the reply's data.
inline Json attack(ScriptedPlayer& player, Json opponentId)
{
    std::vector<int> deck;
    player.changeAccount([&deck](Call&, Account& account) {
        for (const OwnedCard* fruit : account.bestFruits())
            account.card(deck.emplace_back(fruit->id))->lastUsedAt = 0;
    });
    // The deck goes as text within the JSON: cards 3 and 7 are sent as the string [3,7].
    Json body{{"cards", Json::from(deck).dump()}, {"check", md5Hex(toText(player.account().q))}};
    if (!opponentId.isNull())
        body.set("opponent_id", opponentId);
    return player.post(API_Battle, body.set("attacks_in_today", 0))["data"];
}

} // namespace standin
