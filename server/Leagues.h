#pragma once

#include "core/Leagues.h"
#include "server/Account.h"

// The weekly contest for seeds. It begins in league 26, and whoever has a league is in it. Each Monday, 00:00 UTC, the
// best fifteenth of a league goes one up and the last one down, and all begin again without seeds.
namespace standin {

inline constexpr int highestLeague = 1;
inline constexpr int lowestLeague = std::end(League_Info)[-1].Server_League_Id_Max;

// Its members by their seeds.
Ranking inLeague(int leagueId);
Seconds startOfLeagueWeek(const Call& call);
Seconds endOfLeagueWeek(const Call& call);
// The same by the world's records, whatever a clock says. 0 in a new world.
Seconds startOfRunningWeek(Database& database);
// In gold, for a win. 0 if there is no such league.
std::int64_t leagueBonus(int leagueId);

// What the ranks of a league lead to if the week ends now.
struct LeagueZones {
    // Up to this rank to the next league, and from that one on back.
    int rising;
    int falling;

    static LeagueZones of(int leagueId, int members, int membersWithSeeds);
};

// A week's best win cards of about that power: the first three, up to the second rank two, and up to the third one.
inline constexpr int prizeRanks[] = {1, 5, 10};
std::int64_t prizePower(const Account& player);

// Gives the player a league as soon as his level has one, and sees that a person has rivals there. He isn't saved.
void settleLeague(Call& call, Account& account);
// Takes them, if below 0. Nothing happens without a tribe.
void addTribeSeeds(const Call& call, int tribeId, std::int64_t seeds);
// Gives the computer players' leagues a past, unless they have one.
void beginLeagues(Call& call);

} // namespace standin
