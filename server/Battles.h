#pragma once

#include "server/Lineup.h"

// Battles between players. Opponents.cpp says who meets whom, Battles.cpp what comes of it.
namespace standin {

// What is kept of a player's battles beside his account. Its id is the player's.
struct BattleRecord {
    static constexpr Sql table = "battle_records";
    static constexpr Sql indexes[] = {"stolen_gold"};

    int id = 0;
    // Those on his last list. He may attack nobody else.
    std::vector<int> listed{};
    Seconds shieldedUntil = 0;
    // From a computer player, and not yet grown back.
    std::int64_t stolenGold = 0;

    // The day of these two counts, which begins at midnight, Greenwich time.
    Seconds day = 0;
    std::map<int, int> winsByOpponent{};
    int lostDefences = 0;

    // With the counts of the day of `call.now`.
    static BattleRecord of(const Call& call, int playerId);

    void fields(auto& f)
    {
        f("id", id);
        f("listed", listed);
        f("shielded_until", shieldedUntil);
        f("stolen_gold", stolenGold);
        f("day", day);
        f("wins_by_opponent", winsByOpponent);
        f("lost_defences", lostDefences);
    }
};

bool isShielded(const Call& call, int playerId);
// Whether nothing but a shield could keep the one from attacking the other.
bool areRivals(const Call& call, const Account& one, const Account& other);

// Players who are a match for those cards, and some who are not quite: only their fruits are looked at.
std::vector<Account> playersNear(const Call& call, const Lineup& lineup);

// Has computer players attack somebody who has just come back, in the time that he was away. He isn't saved.
void raidWhileAway(Call& call, Account& account);

} // namespace standin
