/*
 * Joins a league's translated name and, where the league spans several ids, its division: id 8
 * gives "Crystal II".
 */
#include "core/LeagueName.h"

#include "core/Language.h"
#include "core/Leagues.h"

std::string leagueName(int leagueId)
{
    const auto league = leagueInfoWithId(leagueId);
    if (!league)
        return "";
    // The range of Legend is the single id 1, so no numeral follows it.
    const bool hasDivisions = league->Server_League_Id_Max > league->Server_League_Id_Min;
    return Language[league->League_Name] + (hasDivisions ? " " + getLeagueNumber(leagueId).value() : "");
}
