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

// What players see of each other before a battle: a `PlayerStatus`, or this.
inline constexpr int shieldStatus = 4;
// People below the level of live battles are offline: their game would ignore a call.
int statusForRivals(const Call& call, const Account& account);
// Push it to all who have him on their last list.
void tellRivals(Call& call, int playerId, int status);
void tellRivals(Call& call, const Account& account);

// Refuses unless the opponent stands on the attacker's last list, and may still be attacked.
std::optional<Refusal> checkOpponent(const Call& call, const Account& attacker, const std::optional<Account>& defender);
// Gives the winner's wins over that player on this day, with this one. Each pays less gold than the one before.
int countWin(Call& call, int winnerId, int loserId);
// The part of the loser's gold that the winner takes. The loser isn't saved, and the winner isn't paid.
std::int64_t takeLoot(Call& call, Account& loser, int wins);
// How hard a fight it was: the rival's power against the best that the player has, so that it doesn't pay to send a
// weak deck.
double challengeOf(const Call& call, const Account& account, std::int64_t rivalPower);
std::int64_t xpForWin(const Tuning& tuning, int level, std::int64_t rivalPower, double challenge);

// What a battle has done for a player in his league.
struct LeagueGain {
    // Lost, if below 0.
    std::int64_t seeds = 0;
    // In gold, for a win.
    std::int64_t bonus = 0;
};
// For a defeat, `wins` is 0. Nothing for somebody without a league. The account isn't saved.
std::optional<LeagueGain> scoreForLeague(const Call& call, Account& account, int wins, double challenge);

bool isShielded(const Call& call, int playerId);
// Whether nothing but a shield could keep the one from attacking the other.
bool areRivals(const Call& call, const Account& one, const Account& other);

// Players who are a match for those cards, and some who are not quite: only their fruits are looked at.
std::vector<Account> playersNear(const Call& call, const Lineup& lineup);
// Those who are a match for that player, and may be attacked.
std::vector<Account> rivalsOf(const Call& call, const Account& account);

// Has computer players attack somebody who has just come back, in the time that he was away. He isn't saved.
void raidWhileAway(Call& call, Account& account);

} // namespace standin
