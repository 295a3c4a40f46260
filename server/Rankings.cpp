/*
 * Each handler chooses an order and finds the asker's own place in it, and the shared `rank` makes
 * two lists of that: the top and the neighbourhood. The handlers for players go through
 * `rankPlayers`, which adds the asker's overall and regional rank whichever list was asked for.
 * Those for tribes go through `rankTribes`. The rankings differ in their column, their filter and
 * the names under which a row gets its place.
 */
#include "base/Strings.h"
#include "core/Tuning.h"
#include "features/rankings/RankingEndpoints.h"
#include "server/Leagues.h"

// The best players and tribes, and those around whoever asks.
namespace standin {

namespace {

constexpr int topLength = 100;
// So many above him, and as many below.
constexpr int reach = 5;

constexpr const char* regions[] = {"Orchard Coast", "Melon Plains", "Walnut Hills"};

// Everybody lives in one of them for good.
int regionOf(const Account& account)
{
    // The remainder picks the name: id 7 gives 7 % 3 = 1, Melon Plains. `ofRegion` has the same
    // sum in its query, and the two must agree, or a player is missing from his own region's list.
    return account.id % int(std::ssize(regions));
}

Ranking ofRegion(int region)
{
    // The query has the number of regions written into its text, so a fourth name stops the build
    // here until that 3 is changed as well.
    static_assert(std::ssize(regions) == 3);
    return {"xp", "id % 3 = ?", region};
}

// `describe` makes a row of a record and its place. Without a place of one's own there is nobody near.
template <class Record, class Describe>
Json rank(const Call& call, const Ranking& ranking, int ownPlace, const std::string& whom, Describe describe)
{
    // Places count from 1 and both ends belong to the list, so 1 to 100 asks for 100 rows.
    const auto list = [&](int first, int last) {
        Json rows = Json::array();
        // Rows are numbered as they come, so players with equal scores still get different places.
        // With fewer records than asked for, the list is just shorter.
        for (int place = first; const Record& record : call.database.ranked<Record>(ranking, first, last - first + 1))
            rows.push(describe(record, place++));
        return rows;
    };
    // From place 50 the neighbours are 45 to 55, the asker among them. From place 3 the lower end
    // would be -2 and is raised to 1, which leaves 1 to 8.
    return {{"top_" + whom, list(1, topLength)},
            {"near_" + whom, ownPlace == 0 ? Json::array() : list(std::max(ownPlace - reach, 1), ownPlace + reach)}};
}

// ---- Players.

Json describePlayer(const Call& call, const Account& player)
{
    Json row{{"id", player.id},
             {"name", player.name},
             {"level", player.level},
             {"xp", player.xp},
             {"avatar_id", player.profile.avatarId},
             {"tribe_id", player.tribeId},
             {"weekly_score", player.weeklyScore}};
    // Without a tribe the row has no "tribe_name" at all, rather than an empty one.
    if (const auto tribe = player.tribe(call))
        row.set("tribe_name", tribe->name);
    return row;
}

// `addPlace` tells a row its place.
Json rankPlayers(const Call& call, const Account& account, const Ranking& ranking, int ownPlace,
                 const std::function<void(Json& row, int place)>& addPlace)
{
    const int region = regionOf(account);
    // Of these fields the rows depend on the ranking, but the three set below are about the asker
    // himself.
    return rank<Account>(call, ranking, ownPlace, "players",
                         [&](const Account& player, int place) {
                             Json row = describePlayer(call, player);
                             addPlace(row, place);
                             return row;
                         })
        .set("rank", account.rank(call))
        .set("local_rank", call.database.placeIn<Account>(ofRegion(region), account.id, account.xp))
        .set("region", regions[region]);
}

void addRank(Json& row, int place)
{
    row.set("rank", place);
}

Answer rankGlobally(Call& call, Account& account)
{
    return rankPlayers(call, account, {"xp"}, account.rank(call), addRank);
}

Answer rankLocally(Call& call, Account& account)
{
    // The list and his place in it have to come from the same ranking, or the neighbourhood would
    // be cut out around the wrong row.
    const Ranking ranking = ofRegion(regionOf(account));
    return rankPlayers(call, account, ranking, call.database.placeIn<Account>(ranking, account.id, account.xp),
                       addRank);
}

// By what they have won this week, whatever their league.
Answer rankRising(Call& call, Account& account)
{
    const Ranking ranking{"weekly_score"};
    // The score is read back from the row, so this relies on `describePlayer` having put
    // "weekly_score" there before the place is added.
    return rankPlayers(
        call, account, ranking, call.database.placeIn<Account>(ranking, account.id, account.weeklyScore),
        [](Json& row, int place) { row.set("rising_rank", place).set("drank", row["weekly_score"].int64()); });
}

Answer rankLeague(Call& call, Account& account)
{
    const int leagueId = account.leagueId;
    // League 0 is none yet. The refusal carries the level at which the leagues open, for the gap
    // in its text.
    if (leagueId == 0)
        return Refusal{ErrorCode::LevelTooLow, {call.tuning.UnlockLevel_League}};
    // The zones depend on how many are in the league, and on how many of them have scored at all
    // this week.
    const auto zones =
        LeagueZones::of(leagueId, call.database.count<Account>("WHERE league_id = ?", leagueId),
                        call.database.count<Account>("WHERE league_id = ? AND weekly_score > 0", leagueId));
    // Leagues count down towards the best, so the next one after 5 is 4. Each range of winners
    // begins one beyond the last rank of the prize before it: if `prizeRanks` were 1, 4 and 10,
    // the second prize would go to 2 to 4 and the third to 5 to 10.
    return rankPlayers(call, account, inLeague(leagueId), account.leagueRank(call),
                       [](Json& row, int place) { row.set("league_rank", place); })
        .set("league_rising_rank", zones.rising)
        .set("league_falling_rank", zones.falling)
        .set("current_league_bonus", leagueBonus(leagueId))
        .set("next_league_bonus", leagueBonus(leagueId - 1))
        .set("reward_avg_card_power", prizePower(account))
        .set("winner_ranges", {{"second_min", prizeRanks[0] + 1},
                               {"second_max", prizeRanks[1]},
                               {"third_min", prizeRanks[1] + 1},
                               {"third_max", prizeRanks[2]}});
}

// ---- Tribes.

Answer rankTribes(const Call& call, const Account& account, const Ranking& ranking, std::int64_t TribeRecord::*value)
{
    // Without a tribe his place is 0, which leaves the list of neighbours empty. `value` must be
    // the member that holds the ranking's column, or the place is looked up with the wrong number.
    const auto own = account.tribe(call);
    const int ownPlace = own ? call.database.placeIn<TribeRecord>(ranking, own->id, (*own).*value) : 0;
    // Both "rank" and "weekly_rank" hold the place in the list that was asked for, whichever of
    // the two that is.
    return rank<TribeRecord>(call, ranking, ownPlace, "tribes", [&](const TribeRecord& tribe, int place) {
        return Json{{"id", tribe.id},
                    {"name", tribe.name},
                    {"score", tribe.score},
                    {"weekly_score", tribe.weeklyScore},
                    {"member_count", tribe.memberCount(call.database)},
                    {"rank", place},
                    {"weekly_rank", place}};
    });
}

Answer rankTribesByExperience(Call& call, Account& account)
{
    return rankTribes(call, account, {"score"}, &TribeRecord::score);
}

Answer rankTribesBySeeds(Call& call, Account& account)
{
    return rankTribes(call, account, {"weekly_score"}, &TribeRecord::weeklyScore);
}

} // namespace

void addRankings(Routes& routes)
{
    routes.post(API_FetchGlobalRankings, withAccount(rankGlobally));
    routes.post(API_FetchLocalRankings, withAccount(rankLocally));
    routes.post(API_FetchRisingRanking, withAccount(rankRising));
    routes.post(API_FetchLeagueRanking, withAccount(rankLeague));
    routes.post(API_FetchTribeRanking, withAccount(rankTribesByExperience));
    routes.post(API_FetchTribeRankingBasedOnSeed, withAccount(rankTribesBySeeds));
}

} // namespace standin
