#include "server/Leagues.h"

#include "base/Strings.h"
#include "core/Tuning.h"
#include "features/rankings/RankingEndpoints.h"
#include "rules/Amounts.h"
#include "server/ComputerPlayers.h"
#include "server/Inbox.h"
#include "server/Presence.h"

namespace standin {

namespace {

// The clock counts from a Thursday.
constexpr Seconds mondayBeforeClock = -3 * day;

// If more have been missed, the machine's clock is wrong, which is to cost nobody his league.
constexpr int mostMissedWeeks = 104;
constexpr int partThatMoves = 15;
constexpr int lowestBonus = 50;
// In shares of the winner's own best cards, so that they are of use to him at any time, and never make his others
// useless.
constexpr double prizeOfLowestLeague = 0.4;
constexpr double prizeOfHighestLeague = 0.8;

constexpr int fewestMembers = 30;
constexpr int pastWeeksOfNewWorld = 3;
// The history shows so many of each league, and whoever asks.
constexpr int historyLength = 10;

// What the keenest win in a week of the lowest league that no person is in, and how much more in each above it.
constexpr int keenestSeeds = 80;
constexpr int keenestSeedsPerStep = 20;
// What the others make of that in a usual week. Who wins ten times as much as somebody else has it an eighth easier in
// his league.
constexpr double usualShare = 0.23;
constexpr double evenness = 0.95;
// A tenth of them win at least five times as much as usual, and the best up to ten times.
constexpr double eagerness = 0.9;
// A computer player wins half of his week's seeds in this time, half of the others in the same again, and so on.
constexpr Seconds seedsHalfLife = 12 * hour;
constexpr Seconds pauseBetweenWins = 600;

// How many leagues up that one is. The lowest is the first.
int stepsTo(int leagueId)
{
    return lowestLeague + 1 - leagueId;
}

int weekAt(Seconds now)
{
    return int((now - mondayBeforeClock) / week);
}

Seconds startOf(int number)
{
    return mondayBeforeClock + number * week;
}

// What a person wins in a usual week, as far as his last ones tell. Its id is his.
struct Zeal {
    static constexpr Sql table = "league_zeal";

    int id = 0;
    std::int64_t seeds = keenestSeeds;

    static Zeal of(const Call& call, int playerId)
    {
        return call.database.find<Zeal>(playerId).value_or(Zeal{.id = playerId});
    }

    void fields(auto& f)
    {
        f("id", id);
        f("seeds", seeds);
    }
};

// The usual seeds of the keenest person in each league. They stay the same until Monday, so whoever does more than
// usual gets a better place.
using Paces = std::map<int, std::int64_t>;

Paces pacesOf(const Call& call, const std::vector<Account>& players)
{
    Paces paces;
    for (const Account& player : players)
        if (!player.isComputer)
            paces[player.leagueId] = std::max(paces[player.leagueId], Zeal::of(call, player.id).seeds);
    return paces;
}

Paces presentPaces(const Call& call)
{
    return pacesOf(call, call.database.select<Account>("WHERE league_id > 0 AND is_computer = 0"));
}

// What a computer player has won since Monday.
std::int64_t seedsAt(Seconds now, const Account& player, const Paces& paces)
{
    const int number = weekAt(now);
    const double luck = Random(std::uint64_t(number) << 32 | std::uint64_t(player.id)).real();
    const double share = 1 - std::exp2(-double(now - startOf(number)) / seedsHalfLife);
    const auto pace = paces.find(player.leagueId);
    const double keenest = pace == paces.end() ? keenestSeeds + keenestSeedsPerStep * (stepsTo(player.leagueId) - 1)
                                               : double(pace->second);
    return std::int64_t(usualShare * std::pow(keenest, evenness) * luck / (1 - eagerness * luck) * share);
}

// The only record of its table: the week that is running.
struct Season {
    static constexpr Sql table = "league_season";

    int id = 1;
    int week = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("week", week);
    }
};

// Where somebody stood when a week ended. His name and his tribe may be others by now.
struct Standing {
    int playerId = 0;
    std::string name{};
    int level = 0;
    std::int64_t weeklyScore = 0;
    std::string tribeName{};

    void fields(auto& f)
    {
        f("player_id", playerId);
        f("name", name);
        f("level", level);
        f("weekly_score", weeklyScore);
        f("tribe_name", tribeName);
    }
};

// A week that is over. Its id is the number that players know it by.
struct PastWeek {
    static constexpr Sql table = "league_weeks";

    int id = 0;
    // By league, the best first.
    std::map<int, std::vector<Standing>> leagues{};

    void fields(auto& f)
    {
        f("id", id);
        f("leagues", leagues);
    }
};

// Ends any number of weeks for some players, who are read and saved only once.
class WeekEnds {
public:
    WeekEnds(Call& call, std::vector<Account> players) : call_(call), players_(std::move(players))
    {
        for (const TribeRecord& tribe : call.database.all<TribeRecord>())
            tribes_[tribe.id] = tribe;
    }

    // A week in which no person has played.
    void playThrough(int week)
    {
        const Paces paces = pacesOf(call_, players_);
        for (Account& player : players_)
            player.weeklyScore = player.isComputer ? seedsAt(startOf(week + 1) - 1, player, paces) : 0;
    }

    void end()
    {
        std::map<int, std::vector<Account*>> leagues;
        for (Account& player : players_)
            leagues[player.leagueId].push_back(&player);

        PastWeek past;
        for (auto& [leagueId, members] : leagues) {
            std::ranges::stable_sort(members, std::greater(), &Account::weeklyScore);
            for (const Account* member : members)
                past.leagues[leagueId].push_back(standingOf(*member));
        }
        call_.database.save(past);
        for (auto& [leagueId, members] : leagues)
            move(leagueId, members, past.id);
    }

    void beginRunningWeek()
    {
        for (auto& [id, tribe] : tribes_)
            tribe.weeklyScore = 0;
        const Paces paces = pacesOf(call_, players_);
        for (Account& player : players_) {
            player.weeklyScore = player.isComputer ? seedsAt(call_.now, player, paces) : 0;
            call_.database.save(player);
            if (const auto tribe = tribes_.find(player.tribeId); tribe != tribes_.end())
                tribe->second.weeklyScore += player.weeklyScore;
            if (!player.isComputer)
                call_.publish(channelOf(player.id), {{"push_message_type", "league_ended"}});
        }
        for (auto& [id, tribe] : tribes_)
            call_.database.save(tribe);
    }

private:
    Standing standingOf(const Account& player) const
    {
        const auto tribe = tribes_.find(player.tribeId);
        return {.playerId = player.id,
                .name = player.name,
                .level = player.level,
                .weeklyScore = player.weeklyScore,
                .tribeName = tribe == tribes_.end() ? "" : tribe->second.name};
    }

    void move(int leagueId, const std::vector<Account*>& members, int round)
    {
        const auto withSeeds = std::ranges::count_if(members, [](auto* member) { return member->weeklyScore > 0; });
        const auto zones = LeagueZones::of(leagueId, int(members.size()), int(withSeeds));
        for (int rank = 1; Account * member : members) {
            member->previousLeagueId = leagueId;
            member->previousLeagueRank = rank;
            if (member->weeklyScore > 0)
                reward(*member, round);
            member->leagueId += rank >= zones.falling ? 1 : rank <= zones.rising ? -1 : 0;
            ++rank;
        }
    }

    void reward(Account& player, int round)
    {
        const int rank = player.previousLeagueRank;
        player.wonLeagues += rank == 1;
        if (player.isComputer)
            return;
        Zeal zeal = Zeal::of(call_, player.id);
        zeal.seeds = (zeal.seeds + player.weeklyScore) / 2;
        call_.database.save(zeal);
        const auto power = double(prizePower(player));
        std::vector<int> kinds;
        for (const int lastRank : prizeRanks)
            if (rank <= lastRank)
                kinds.push_back(giveCardOfPower(call_, call_.random, player, false, power).baseId);
        if (!kinds.empty())
            leaveMessage(call_, player.id,
                         {.kind = InboxKind::LeaguePrize,
                          .name = Json::from(kinds).dump(),
                          .first = player.leagueId,
                          .second = round});
    }

    Call& call_;
    std::vector<Account> players_;
    std::map<int, TribeRecord> tribes_;
};

void endWeeks(Call& call)
{
    const auto season = call.database.find<Season>(Season().id);
    Season running{.week = weekAt(call.now)};
    if (season && season->week >= running.week)
        return;
    call.database.save(running);
    if (!season || running.week - season->week > mostMissedWeeks)
        return;

    WeekEnds weeks(call, call.database.select<Account>("WHERE league_id > 0 ORDER BY id"));
    weeks.end();
    for (int missed = season->week + 1; missed < running.week; ++missed) {
        weeks.playThrough(missed);
        weeks.end();
    }
    weeks.beginRunningWeek();
}

// Tells whoever plays in a league when the last hour of the week begins.
void announceLastHour(Call& call, bool& wasLastHour)
{
    const bool isLastHour = endOfLeagueWeek(call) - call.now <= hour;
    if (std::exchange(wasLastHour, isLastHour) || !isLastHour)
        return;
    for (const Account& player : peopleOnline(call))
        if (player.leagueId != 0)
            call.publish(channelOf(player.id),
                         {{"push_message_type", "system_message"},
                          {"text_en", "The leagues' week ends in an hour. Last chance to win seeds!"},
                          {"text_fa", "یه ساعت دیگه هفته لیگ تموم می\u200Cشه. آخرین فرصت برای جمع کردن دونه!"}});
}

void winSeeds(Call& call, Seconds)
{
    // After a long pause the old week is still open, and these seeds belong to the new one.
    endWeeks(call);
    std::map<int, std::int64_t> tribeSeeds;
    const Paces paces = presentPaces(call);
    for (Account& player : computerPlayers(call)) {
        const std::int64_t won = player.leagueId == 0 ? 0 : seedsAt(call.now, player, paces) - player.weeklyScore;
        if (won <= 0)
            continue;
        player.weeklyScore += won;
        call.database.save(player);
        tribeSeeds[player.tribeId] += won;
    }
    for (const auto& [tribeId, seeds] : tribeSeeds)
        addTribeSeeds(call, tribeId, seeds);
}

// They are about as strong as he is.
void provideRivals(Call& call, const Account& account)
{
    const int missing = fewestMembers - call.database.count<Account>("WHERE league_id = ?", account.leagueId);
    if (missing <= 0 || call.database.count<Account>("WHERE is_computer = 1") == 0)
        return;
    const auto power = double(account.fruitPower());
    const Paces paces = presentPaces(call);
    for (int count = 0; count < missing; ++count) {
        Account rival = makeComputerPlayer(call, call.random, inventName(call, call.random, call.random.chance(0.5)),
                                           std::max(weakestDeck, power * call.random.real(0.6, 1.4)));
        rival.leagueId = account.leagueId;
        rival.weeklyScore = seedsAt(call.now, rival, paces);
        call.database.save(rival);
    }
}

Json describe(const Standing& standing, int rank)
{
    Json entry = Json::from(standing).set("rank", rank).set("final_score", standing.weeklyScore);
    if (standing.tribeName.empty())
        entry.erase("tribe_name");
    return entry;
}

Json describe(const PastWeek& past, int playerId)
{
    Json leagues = Json::object();
    for (const auto& [leagueId, standings] : past.leagues) {
        Json entries = Json::array();
        for (int rank = 1; const Standing& standing : standings) {
            if (rank <= historyLength || standing.playerId == playerId)
                entries.push(describe(standing, rank));
            ++rank;
        }
        leagues.set(toText(leagueId), entries);
    }
    return leagues;
}

// Rounds count back: 1 is last week.
Answer leagueHistory(Call& call)
{
    const auto rounds = readIdList(call.body["rounds"]);
    if (!rounds)
        return Refusal{ErrorCode::Inconsistency};
    Json ranking = Json::object();
    for (const int round : *rounds)
        if (round > 0)
            for (const PastWeek& past : call.database.select<PastWeek>("ORDER BY id DESC LIMIT 1 OFFSET ?", round - 1))
                ranking.set(toText(round), describe(past, call.playerId));
    return {{"max_round", call.database.count<PastWeek>()}, {"player_ranking", ranking}};
}

} // namespace

Ranking inLeague(int leagueId)
{
    return {"weekly_score", "league_id = ?", leagueId};
}

Seconds startOfLeagueWeek(const Call& call)
{
    return startOf(weekAt(call.now));
}

Seconds endOfLeagueWeek(const Call& call)
{
    return startOf(weekAt(call.now) + 1);
}

Seconds startOfRunningWeek(Database& database)
{
    const auto season = database.find<Season>(Season().id);
    return season ? startOf(season->week) : 0;
}

std::int64_t leagueBonus(int leagueId)
{
    return leagueId >= highestLeague ? lowestBonus * stepsTo(leagueId) * stepsTo(leagueId) : 0;
}

LeagueZones LeagueZones::of(int leagueId, int members, int membersWithSeeds)
{
    // Whoever is alone is neither the best nor the last.
    const int moving = members == 1 ? 0 : (members + partThatMoves - 1) / partThatMoves;
    return {.rising = leagueId == highestLeague ? 0 : std::min(moving, membersWithSeeds),
            .falling = leagueId == lowestLeague ? std::numeric_limits<int>::max() : members - moving + 1};
}

std::int64_t prizePower(const Account& player)
{
    const double climbed = double(lowestLeague - player.leagueId) / (lowestLeague - highestLeague);
    return wholeAmount(double(player.fruitPower()) / Account::deckSize *
                       std::lerp(prizeOfLowestLeague, prizeOfHighestLeague, climbed));
}

void settleLeague(Call& call, Account& account)
{
    if (account.leagueId == 0 && account.level >= call.tuning.UnlockLevel_League)
        account.leagueId = lowestLeague;
    if (account.leagueId != 0 && !account.isComputer)
        provideRivals(call, account);
}

void addTribeSeeds(const Call& call, int tribeId, std::int64_t seeds)
{
    if (auto tribe = call.database.find<TribeRecord>(tribeId)) {
        tribe->weeklyScore = std::max<std::int64_t>(tribe->weeklyScore + seeds, 0);
        call.database.save(*tribe);
    }
}

void beginLeagues(Call& call)
{
    if (call.database.find<Season>(Season().id))
        return;
    Season season{.week = weekAt(call.now)};
    call.database.save(season);
    WeekEnds weeks(call, call.database.select<Account>("WHERE league_id > 0 AND is_computer = 1 ORDER BY id"));
    for (int age = pastWeeksOfNewWorld; age > 0; --age) {
        weeks.playThrough(season.week - age);
        weeks.end();
    }
    weeks.beginRunningWeek();
}

void addLeagues(Routes& routes)
{
    routes.post(API_FetchLeagueHistory, leagueHistory);
    routes.habit("win seeds", pauseBetweenWins, winSeeds);
    routes.everySecond(endWeeks);
    routes.everySecond([wasLastHour = true](Call& call) mutable { announceLastHour(call, wasLastHour); });
}

} // namespace standin
