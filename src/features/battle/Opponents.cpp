/*
 * Fetches the list of opponents, keeps it for a few more calls, and counts the player's wins of
 * the day in a file. Replies are checked, filtered and rated before they enter the cache. Status
 * changes and scouting then edit the cached entries, while a caller has its own copy from the List
 * it was given. The wins are kept apart from the cache, so they outlast it and must be filled into
 * a list by opponentArrayAttackInToday.
 */
#include "features/battle/Opponents.h"

#include "base/Files.h"
#include "base/Log.h"
#include "core/Analytics.h"
#include "core/Constants.h"
#include "core/DateConvert.h"
#include "core/FileNames.h"
#include "core/Network.h"
#include "features/battle/BattleEndpoints.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "rules/Fights.h"

namespace {

using Status = Opponent::Status;

// A fetched list serves the call that asked for it and five more; the next one goes to the server
// again.
constexpr int maxCacheOpponentFetchCount = 5;
constexpr int weathers = 4;
constexpr int ratings = 4;
constexpr int shieldCode = 4;

Status statusWithCode(int code)
{
    switch (code) {
    case Player_Status_Online: return Status::online;
    case Player_Status_Busy: return Status::busy;
    case shieldCode: return Status::shield;
    default: return Status::offline;
    }
}

std::optional<Opponent> readOpponent(const Json& entry)
{
    if (!entry.hasAll({"id", "name", "power_ratio", "rank", "level", "def_power", "gold"})) {
        log("Network error! The response did not contain proper values:", entry.dump());
        return {};
    }
    auto opponent = entry.as<Opponent>();
    // A missing code reads as -1 and fails the test, as does one outside the range; the status
    // then stays as the entry was read.
    if (const int code = entry["status"].integer(-1); code >= Player_Status_Offline && code <= Player_Status_Busy)
        opponent.status = statusWithCode(code);
    // Drawn once on reading, so an opponent keeps his weather for as long as the list is cached.
    opponent.weather = dice.between(1, weathers);
    return opponent;
}

void rateByPower(std::vector<Opponent>& list)
{
    // Pointers are sorted and not the list, whose order must stay. The list must not grow while
    // they are in use.
    std::vector<Opponent*> ranking;
    for (Opponent& opponent : list)
        ranking.push_back(&opponent);
    std::ranges::stable_sort(ranking, std::greater(), [](const Opponent* opponent) { return opponent->power; });
    const int count = int(ranking.size());
    // Spreads the ratings evenly from the strongest down. Five opponents get 4, 3, 2, 1, 1: for
    // the second, (2 * 4 - 1) / 5 is 1, and 4 - 1 = 3. The last place gets 1 whatever the count,
    // so a single opponent is rated 1.
    for (int place = 1; place <= count; ++place)
        ranking[place - 1]->powerRating = ratings - (place * ratings - 1) / count;
}

// Nothing if only bad entries leave it empty.
std::optional<std::vector<Opponent>> readList(const Json& entries)
{
    std::vector<Opponent> list;
    bool hasBadEntry = false;
    for (const Json& entry : entries.items()) {
        const auto opponent = readOpponent(entry);
        hasBadEntry |= !opponent;
        if (!opponent || (mainPlayer.tribe && opponent->tribeName == mainPlayer.tribe->name))
            continue;
        // Those online go to the front, each before the ones already there; the others keep the
        // order of the reply.
        list.insert(opponent->status == Status::online ? list.begin() : list.end(), *opponent);
    }
    if (hasBadEntry && list.empty())
        return {};
    // Comes after the player's own tribe has been left out, so its members do not shift the
    // ratings.
    rateByPower(list);
    return list;
}

std::string countsPath()
{
    return platform.folders.documents + Path_AttacksInTodayFile;
}

Json today()
{
    const DateConvert::Date date = DateConvert::localDate(platform.wallClock());
    return {{"year", date.year}, {"month", date.month}, {"day", date.day}};
}

// By the player who has won, then by opponent.
using Wins = std::map<int, std::map<int, int>>;

Wins winsOfToday()
{
    const Json file = readJsonFile(countsPath());
    // Counts from another day are ignored, so they start again from nothing when the local date
    // changes.
    return file["date"] == today() ? file["data"].as<Wins>() : Wins();
}

} // namespace

Status Opponent::shownStatus() const
{
    // The made-up opponent shows his status even with live battles switched off, as the lesson
    // needs it.
    const bool isLive = isPractice() || settings[Setting::liveBattleIsOn].boolean();
    return isLive ? status.value_or(Status::offline) : Status::offline;
}

Opponents::Opponents()
{
    // A list has nobody of the player's own tribe.
    mainPlayer.tribeChanged.connect(life_, [this] { clearCachedBattleOpponents(); });
}

void Opponents::fetchBattleOpponent(std::function<void(const List&)> onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Get Opponents Called");
    if (cachedBattleOpponents_ && cachedUsageCount_ < maxCacheOpponentFetchCount) {
        ++cachedUsageCount_;
        return callIfSet(onSuccess, List{.players = *cachedBattleOpponents_, .scoutCost = calculateScoutCost()});
    }

    // Emptied before the request, so a failure leaves no old list behind and the next call asks
    // again.
    cachedBattleOpponents_.reset();
    cachedUsageCount_ = 0;
    const auto take = [=, this](const Json& data) {
        // The reply may be an object with `players` or the bare list itself.
        const auto list = readList(data.has("players") ? data["players"] : data);
        if (!list)
            return callIfSet(onFailure, incompleteReply());
        cachedBattleOpponents_ = list;
        callIfSet(onSuccess,
                  List{.players = *list, .scoutCost = data["scout_cost"].int64(usualScoutCost), .isNew = true});
    };
    network.request({.path = API_FetchBattleOpponenet, .onFailure = onFailure, .onReply = take, .isRepeatable = true});
}

// The pointer leads into the cached list and must not be kept beyond the next fetch or clearing.
Opponent* Opponents::cachedOpponent(int playerId)
{
    if (!cachedBattleOpponents_)
        return nullptr;
    const auto found = std::ranges::find(*cachedBattleOpponents_, playerId, &Opponent::id);
    return found == cachedBattleOpponents_->end() ? nullptr : &*found;
}

void Opponents::changeStatus(int playerId, int code)
{
    if (!cachedBattleOpponents_)
        return;
    if (Opponent* opponent = cachedOpponent(playerId))
        opponent->status = statusWithCode(code);
    // Sent even if the player is not in the cached list, so listeners must look for the id
    // themselves.
    statusChanged.emit(playerId, statusWithCode(code));
}

void Opponents::scout(int playerId, std::int64_t cost, Action onSuccess, FailureCallback onFailure)
{
    Analytics::logEvent("Scout Used");
    // The opponent is looked up by id when the answer comes, because the list may have been
    // replaced in the meantime. Gold is taken off here and not when the request is sent.
    const auto book = [=, this](const Json&) {
        mainPlayer.gold -= cost;
        if (Opponent* opponent = cachedOpponent(playerId))
            opponent->isPowerVisit = true;
        callIfSet(onSuccess);
    };
    // If the answer is lost he may have paid, and must not have to pay again.
    const auto fail = [=, this](const Failure& failure) {
        if (Opponent* opponent = cachedOpponent(playerId); opponent && failure.mayHaveBeenDone())
            opponent->isPowerVisit = true;
        callIfSet(onFailure, failure);
    };
    network.request({.path = API_Scout, .onFailure = fail, .onReply = book});
}

std::int64_t Opponents::calculateScoutCost()
{
    return Fights::scoutCost(Constants, mainPlayer.q);
}

void Opponents::opponentArrayAttackInToday(std::vector<Opponent>& list)
{
    auto wins = winsOfToday()[mainPlayer.id];
    // An opponent not yet beaten today gets 0, as the map makes a new entry for him. The file is
    // read once for the whole list.
    for (Opponent& opponent : list)
        opponent.attacksInToday = wins[opponent.id];
}

int Opponents::getAttackInTodayToOpponentWithId(int playerId)
{
    return winsOfToday()[mainPlayer.id][playerId];
}

void Opponents::setAttacksInTodayForOpponent(int playerId)
{
    // Adds one win to the day's counts and writes them all back with today's date. Entries of
    // other players on this device are kept, while those of an earlier day are dropped.
    auto wins = winsOfToday();
    ++wins[mainPlayer.id][playerId];
    writeFile(countsPath(), Json{{"data", Json::from(wins)}, {"date", today()}}.dump());
}
