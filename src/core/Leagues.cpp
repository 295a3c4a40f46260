/*
 * Finds the table row whose inclusive id range holds a league id, and derives division and icon
 * from that row.
 */
#include "core/Leagues.h"

#include "base/Strings.h"

std::optional<LeagueInfo> leagueInfoWithId(int leagueId)
{
    for (const LeagueInfo& league : League_Info)
        if (leagueId >= league.Server_League_Id_Min && leagueId <= league.Server_League_Id_Max)
            return league;
    return {};
}

std::optional<std::string> getLeagueNumber(int leagueId)
{
    // No range in the table spans more than five ids. Id 14 is in Gold, 14 - 12 = 2, hence "III".
    constexpr const char* numerals[] = {"I", "II", "III", "IV", "V"};
    if (const auto league = leagueInfoWithId(leagueId))
        return numerals[leagueId - league->Server_League_Id_Min];
    return {};
}

std::optional<std::string> Get_League_Rank_Icon_Image(int leagueId)
{
    if (const auto league = leagueInfoWithId(leagueId))
        return concat("League ICON ", league->row, ".png");
    return {};
}
