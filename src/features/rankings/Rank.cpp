/*
 * Fetches rankings and past results and turns the replies into rows. The public methods choose a
 * path and the columns to read; fetchPlayers() and fetchTribes() send the request, and
 * readRanking() checks and converts both lists. A complete ranking of players also passes through
 * adopt(), which updates mainPlayer and the league's rules in Rank before the caller's callback
 * runs. The history has its own path, through readHistory(), and leaves that shared state alone.
 */
#include "features/rankings/Rank.h"

#include "core/Network.h"
#include "features/rankings/RankingEndpoints.h"
#include "model/Player.h"

namespace {

// Where an entry has its place and its value. If it has the second field too, that one counts.
struct Columns {
    // Naming one field leaves the second a null pointer, which readRow() skips.
    std::array<const char*, 2> place;
    std::array<const char*, 2> value;
    const char* id = "id";
};

// Shared by the global, the local and the rising ranking.
constexpr Columns byExperience{.place = {"rank", "rising_rank"}, .value = {"xp", "drank"}};
constexpr Columns byLeague{.place = {"league_rank"}, .value = {"weekly_score"}};
constexpr Columns ofPastWeek{.place = {"rank"}, .value = {"weekly_score"}, .id = "player_id"};
constexpr Columns ofTribes{.place = {"rank"}, .value = {"score"}};
constexpr Columns ofTribesBySeeds{.place = {"weekly_rank"}, .value = {"weekly_score"}};

RankedRow readRow(const Json& entry, const Columns& columns)
{
    // The names are read in order into the same field, and one that the entry lacks leaves it as
    // it is. By experience, an entry with rank 7 and rising_rank 2 gets place 2; with rank 7 alone
    // it keeps 7.
    const auto read = [&](const auto& names, auto& field) {
        for (const char* name : names)
            if (name)
                entry[name].into(field);
    };
    RankedRow row;
    entry[columns.id].into(row.id);
    read(columns.place, row.place);
    read(columns.value, row.value);
    entry["name"].into(row.name);
    entry["level"].into(row.level);
    entry["avatar_id"].into(row.avatarId);
    entry["tribe_id"].into(row.tribeId);
    // An entry that has a tribe_id of 0 gets no tribe name. One without the field, as in past
    // weeks, may still name a tribe.
    if (row.tribeId > 0 || !entry.has("tribe_id"))
        entry["tribe_name"].into(row.tribeName);
    return row;
}

// Nothing if the list is missing, or a field in any of its entries.
std::optional<std::vector<RankedRow>> readRows(const Json& entries, const std::vector<std::string>& required,
                                               const Columns& columns)
{
    const auto isComplete = [&](const Json& entry) { return entry.hasAll(required); };
    // An empty list is a good answer and gives no rows, which differs from nothing at all. One
    // incomplete entry rejects the whole list, so no caller sees half a ranking.
    if (!entries.isArray() || !std::ranges::all_of(entries.items(), isComplete))
        return {};
    std::vector<RankedRow> rows;
    for (const Json& entry : entries.items())
        rows.push_back(readRow(entry, columns));
    return rows;
}

std::optional<Ranking> readRanking(const Json& top, const Json& near, const std::vector<std::string>& required,
                                   const Columns& columns)
{
    auto best = readRows(top, required, columns);
    auto neighbours = readRows(near, required, columns);
    // Both lists have to be there, even if one of them is empty.
    if (!best || !neighbours)
        return {};
    return Ranking{std::move(*best), std::move(*neighbours)};
}

// What a ranking of players tells of the one who asked, and of his league.
void adopt(const Json& data)
{
    // Fields that the reply lacks keep their old values, so a ranking that says nothing of the
    // league doesn't wipe what an earlier one told.
    data["rank"].into(mainPlayer.rank);
    data["local_rank"].into(mainPlayer.localRank);
    data["region"].into(mainPlayer.region);
    data["current_league_bonus"].into(mainPlayer.currentLeagueBonus);
    data["next_league_bonus"].into(mainPlayer.nextLeagueBonus);
    data["reward_avg_card_power"].into(mainPlayer.rewardAVGPower);
    for (const char* list : {"top_players", "near_players"}) {
        for (const Json& entry : data[list].items()) {
            // The player may be in both lists. The neighbours are read last, so their entry
            // decides if the two differ.
            if (entry["id"].integer() != mainPlayer.id)
                continue;
            entry["league_rank"].into(mainPlayer.leagueRank);
            entry["weekly_score"].into(mainPlayer.weeklyScore);
        }
    }

    data["league_rising_rank"].into(Rank.leagueRising);
    data["league_falling_rank"].into(Rank.leagueFalling);
    data["winner_ranges"].into(Rank.winnerRanges);
}

// The reply is handled after this has returned, and the lambda keeps just a view of the path. Pass
// the constants of RankingEndpoints.h, not a temporary string.
void fetchPlayers(std::string_view path, const Columns& columns, RankModel::OnRanking onSuccess,
                  FailureCallback onFailure)
{
    const auto take = [=](const Json& data) {
        const auto ranking =
            readRanking(data["top_players"], data["near_players"], {"id", "name", "tribe_id"}, columns);
        if (!ranking)
            return callIfSet(onFailure, incompleteReply());
        // The local ranking alone needs a region. The one already known stands in if the reply
        // names none, so this fails when neither gives one.
        if (path == API_FetchLocalRankings && data["region"].text(mainPlayer.region).empty())
            return callIfSet(onFailure, Failure{"Response did not contain a region"});
        // Comes after the checks, so that a rejected reply changes nothing, and before the
        // callback, which may draw from mainPlayer at once.
        adopt(data);
        callIfSet(onSuccess, *ranking);
    };
    network.request({.path = path, .onFailure = onFailure, .onReply = take, .isRepeatable = true});
}

void fetchTribes(std::string_view path, const Columns& columns, RankModel::OnRanking onSuccess,
                 FailureCallback onFailure)
{
    // Nothing is adopted here: a ranking of tribes leaves mainPlayer and the league's rules as
    // they are.
    const auto take = [=](const Json& data) {
        if (const auto ranking = readRanking(data["top_tribes"], data["near_tribes"],
                                             {"id", "name", "score", "member_count", "rank"}, columns))
            callIfSet(onSuccess, *ranking);
        else
            callIfSet(onFailure, incompleteReply());
    };
    network.request({.path = path, .onFailure = onFailure, .onReply = take, .isRepeatable = true});
}

// Nothing if any entry lacks a field.
std::optional<std::map<int, LeagueWeek>> readHistory(const Json& rounds)
{
    // The reply nests round, league and list, with numbers written as text keys. {"2": {"5":
    // [...]}} becomes weeks[2][5], and with numeric keys week 10 sorts after 9.
    std::map<int, LeagueWeek> weeks;
    for (const auto& [round, leagues] : rounds.members()) {
        for (const auto& [leagueId, entries] : leagues.members()) {
            auto rows = readRows(entries, {"player_id", "name", "level"}, ofPastWeek);
            if (!rows)
                return {};
            // A week enters the map with its first league. A round without leagues therefore has
            // no entry, and callers must be ready to miss it.
            weeks[Json(round).integer()][Json(leagueId).integer()] = std::move(*rows);
        }
    }
    return weeks;
}

} // namespace

void RankModel::fetchGlobalRankings(OnRanking onSuccess, FailureCallback onFailure) const
{
    fetchPlayers(API_FetchGlobalRankings, byExperience, std::move(onSuccess), std::move(onFailure));
}

void RankModel::fetchLocalRankings(OnRanking onSuccess, FailureCallback onFailure) const
{
    fetchPlayers(API_FetchLocalRankings, byExperience, std::move(onSuccess), std::move(onFailure));
}

void RankModel::risingRankings(OnRanking onSuccess, FailureCallback onFailure) const
{
    fetchPlayers(API_FetchRisingRanking, byExperience, std::move(onSuccess), std::move(onFailure));
}

// The reply also brings bonuses, thresholds and prize ranges, so it is worth asking for even when
// the rows aren't shown, as the tab with the stairs does.
void RankModel::fetchLeagueRanking(OnRanking onSuccess, FailureCallback onFailure) const
{
    fetchPlayers(API_FetchLeagueRanking, byLeague, std::move(onSuccess), std::move(onFailure));
}

void RankModel::fetchTribeRankings(OnRanking onSuccess, FailureCallback onFailure) const
{
    fetchTribes(API_FetchTribeRanking, ofTribes, std::move(onSuccess), std::move(onFailure));
}

void RankModel::fetchTribeRankingsBasedOnSeeds(OnRanking onSuccess, FailureCallback onFailure) const
{
    fetchTribes(API_FetchTribeRankingBasedOnSeed, ofTribesBySeeds, std::move(onSuccess), std::move(onFailure));
}

void RankModel::fetchLeagueHistory(const std::vector<int>& rounds, OnHistory onSuccess, FailureCallback onFailure) const
{
    // Three outcomes: a missing main field and an incomplete entry fail with different messages,
    // and otherwise all weeks arrive together. Rounds that are asked for but not in the reply are
    // no failure.
    const auto take = [=](const Json& data) {
        if (!data.hasAll({"max_round", "player_ranking"}))
            callIfSet(onFailure, Failure{"Response did not contain a data field"});
        else if (const auto weeks = readHistory(data["player_ranking"]))
            callIfSet(onSuccess, *weeks, data["max_round"].integer());
        else
            callIfSet(onFailure, incompleteReply());
    };
    // The list goes as a text.
    network.request({.path = API_FetchLeagueHistory,
                     .body = {{"rounds", Json::from(rounds).dump()}},
                     .onFailure = onFailure,
                     .onReply = take,
                     .isRepeatable = true});
}
