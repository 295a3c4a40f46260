#include "core/Stores.h"
#include "core/Tuning.h"
#include "features/chat/ChatEndpoints.h"
#include "features/rankings/RankingEndpoints.h"
#include "server/Admissions.h"
#include "server/Inbox.h"
#include "server/Leagues.h"
#include "server/Presence.h"
#include "tests/ScriptedBattles.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// The stand-in's rankings, its leagues, and what a week's end makes of them.

using namespace standin;

namespace {

// One person among the computer players, at the level where leagues begin.
struct LeagueServer : testing::Test {
    // Must come before player, which is built with this world's server.
    TestWorld world;
    ScriptedPlayer player{world.server};
    // Sent with later loads, so that they come back to the same account instead of making another.
    std::string restoreKey;

    LeagueServer()
    {
        world.server.populate(Others::Active);
        restoreKey = player.load()["restore_key"].text();
        // The level is raised between two loads, so that the second one already finds a player who
        // may have a league.
        player.changeAccount([](Call& call, Account& account) { account.level = call.tuning.UnlockLevel_League; });
        reload();
    }

    Json reload() { return player.load(restoreKey); }
    void skip(Seconds time)
    {
        // The clock counts in milliseconds and the time given is in seconds. Moving it changes
        // nothing by itself, as the server catches up in tick.
        world.milliseconds += time * 1000.0;
        world.server.tick();
    }
    Json rank(const char* path) { return player.post(path)["data"]; }
    Json history(int round)
    {
        // The rounds are sent as text, such as "[1]", and count backwards: 1 is the week that
        // ended last.
        return player.post(API_FetchLeagueHistory, {{"rounds", concat('[', round, ']')}})["data"];
    }
    // Nothing if he isn't in the list.
    Json ownRow(const Json& list) const
    {
        // Some lists name the player "id" and others "player_id". The second is read first, as the
        // value to use when "id" is missing.
        for (const Json& row : list.items())
            if (row["id"].integer(row["player_id"].integer()) == player.account().id)
                return row;
        return {};
    }
};

TEST_F(LeagueServer, TenWinsReachTheTickAndAreStillGoodWhenTheWeekEnds)
{
    EXPECT_EQ(player.account().leagueId, 26);
    skip(4 * day);
    int seeds = 0;
    // Counts wins rather than attacks, so a lost fight just means another round. The seeds are
    // added up either way.
    for (int wins = 0; wins < 10;) {
        player.changeAccount([](Call&, Account& account) {
            // Clears the time of last use before each attack, so that the former fights don't
            // weigh on this one.
            for (auto& [id, card] : account.cards)
                card.lastUsedAt = 0;
        });
        auto rivals = listOf(player);
        // Easy prey brings few seeds.
        std::erase_if(rivals, [](const auto& entry) { return entry.second["power_ratio"].number() < 0.5; });
        const Json reply = attack(player, weakestOf(rivals));
        ASSERT_TRUE(reply.has("outcome")) << reply.dump();
        wins += reply["outcome"].boolean();
        seeds += reply["score_added"].integer();
    }
    const Json ranking = rank(API_FetchLeagueRanking);
    const Json own = ownRow(ranking["near_players"]);
    EXPECT_GE(ranking["top_players"].size(), 30);
    EXPECT_EQ(own["weekly_score"].integer(), seeds);
    EXPECT_LE(own["league_rank"].integer(), ranking["league_rising_rank"].integer()) << ranking.dump();

    // Empties what has been recorded so far, so that the count below holds just the messages of
    // the week's end.
    player.takeRecords();
    skip(7 * day);
    EXPECT_EQ(std::ranges::count(player.takeRecords(), Json{{"push_message_type", "league_ended"}}), 1);
    const Account after = player.account();
    EXPECT_EQ(std::tuple(after.leagueId, after.weeklyScore), std::tuple(25, 0));

    const Json last = history(1);
    // Three rounds are there from the start, and this week makes the fourth.
    EXPECT_EQ(last["max_round"].integer(), 4);
    const Json standing = ownRow(last["player_ranking"]["1"]["26"]);
    EXPECT_EQ(standing["weekly_score"].integer(), seeds);
    EXPECT_EQ(standing["rank"].integer(), own["league_rank"].integer());
    // The load after the week's end must tell the former league and place, though the account
    // itself has moved on to 25.
    const Json load = reload();
    EXPECT_EQ(load["prev_league_id"].integer(), 26);
    EXPECT_EQ(load["prev_league_rank"].integer(), own["league_rank"].integer());
    EXPECT_GE(rank(API_FetchLeagueRanking)["top_players"].size(), 30);
}

TEST_F(LeagueServer, MissedWeeksEndOnceEachAndPayOnlyTheOneThatWasPlayed)
{
    player.changeAccount([](Call&, Account& account) { account.weeklyScore = 1000; });
    const Account before = player.account();
    // Three week ends fall into a single tick. The short skip after it gives the server a chance
    // to end them again, which it must not take.
    skip(21 * day);
    skip(1);
    EXPECT_EQ(history(1)["max_round"].integer(), 3 + 3);
    // The played week is now three rounds back. Its winner rose, and so stands in league 25 in the
    // round after it.
    EXPECT_EQ(ownRow(history(3)["player_ranking"]["3"]["26"])["rank"].integer(), 1);
    EXPECT_FALSE(ownRow(history(2)["player_ranking"]["2"]["25"]).isNull());

    const Account after = player.account();
    EXPECT_EQ(after.leagueId, 26) << "up once, and back without seeds";
    EXPECT_EQ(after.cards.size(), before.cards.size() + 3);
    for (const auto& [id, card] : after.cards)
        if (!before.cards.contains(id)) {
            // A prize card has about 0.4 of the power that an average card would have if
            // fruitPower were shared evenly over a deck, give or take 0.1.
            EXPECT_NEAR(double(card.power) * Account::deckSize / double(before.fruitPower()), 0.4, 0.1);
        }
    EXPECT_EQ(after.wonLeagues, 1);
    const auto messages = player.post(API_FetchSystemMessages)["data"]["messages"].items();
    ASSERT_EQ(
        std::ranges::count(messages, int(InboxKind::LeaguePrize), [](auto& m) { return m["message_type"].integer(); }),
        1);
}

TEST_F(LeagueServer, TheBestRivalGetsUsedToAPersonsSeedsButMoreEffortStillWins)
{
    constexpr int usual = 1000;
    // Stops 60 seconds before the week ends and takes the person's own seeds away, so that the
    // first row of the ranking is a rival.
    const auto bestRivalAtTheEnd = [this] {
        skip(reload()["league_remaining_time"].int64() - 60);
        player.changeAccount([](Call&, Account& account) { account.weeklyScore = 0; });
        return rank(API_FetchLeagueRanking)["top_players"][0]["weekly_score"].integer();
    };
    EXPECT_LT(bestRivalAtTheEnd(), usual / 5);
    int best = 0;
    for (int week = 0; week < 4; ++week) {
        // Must be set before the skip, as the week's end reads it. Of the 120 seconds, 60 finish
        // the old week and 60 lead into the next.
        player.changeAccount([](Call&, Account& account) { account.weeklyScore = usual; });
        skip(120);
        best = bestRivalAtTheEnd();
        EXPECT_LT(best, usual * 3 / 2);
    }
    // Without a person's seeds the best rival had less than 200. After four weeks against 1000 he
    // has more than 500, but stayed below 1500 all the time.
    EXPECT_GT(best, usual / 2);
}

TEST_F(LeagueServer, TheLastHourOfAWeekIsAnnouncedOnce)
{
    // Without the subscription the player's records would not show the announcement.
    player.subscribe(channelOf(player.account().id));
    const auto announcements = [&] {
        return std::ranges::count(player.takeRecords(), "system_message",
                                  [](const Json& record) { return record["push_message_type"].text(); });
    };
    // One second before the last hour begins. The next second brings the message, and neither the
    // one after it nor the end of the week brings another.
    skip(reload()["league_remaining_time"].int64() - hour - 1);
    EXPECT_EQ(announcements(), 0);
    skip(1);
    EXPECT_EQ(announcements(), 1);
    skip(1);
    skip(hour);
    EXPECT_EQ(announcements(), 0);
}

TEST_F(LeagueServer, NoLeagueEverRunsEmpty)
{
    // A hundred weeks in one tick. Rising and falling may shift the players about, but must leave
    // at least 4 in every league.
    skip(100 * 7 * day);
    for (int league = highestLeague; league <= lowestLeague; ++league)
        EXPECT_GE(world.server.database().count<Account>("WHERE league_id = ?", league), 4) << league;
}

TEST_F(LeagueServer, EqualPlayersHaveDifferentPlacesAndFiveNeighboursOnEachSide)
{
    // The seven begin as copies, and become separate players when each one loads. Equal xp leaves
    // the order among them to the server.
    std::vector<ScriptedPlayer> twins(7, ScriptedPlayer(world.server));
    for (ScriptedPlayer& twin : twins) {
        twin.load();
        twin.changeAccount([](Call&, Account& account) { account.xp = 777'777; });
    }
    for (const char* path : {API_FetchGlobalRankings, API_FetchLocalRankings, API_FetchRisingRanking}) {
        const Json data = twins[3].post(path)["data"];
        // Compares the text through string_view, as two char pointers would be compared by
        // address.
        const std::string key = path == std::string_view(API_FetchRisingRanking) ? "rising_rank" : "rank";
        EXPECT_EQ(data["top_players"].size(), 100) << path;
        // The places must follow one another without gaps or repeats despite the equal xp. The
        // asking player is at index 5, with five neighbours before him.
        const int first = data["near_players"][0][key].integer();
        for (int index = 0; index < data["near_players"].size(); ++index)
            EXPECT_EQ(data["near_players"][index][key].integer(), first + index) << path;
        EXPECT_EQ(data["near_players"][5]["id"].integer(), twins[3].account().id) << path;
    }
    const Json load = twins[3].post(API_FetchGlobalRankings)["data"];
    EXPECT_EQ(load["rank"], load["near_players"][5]["rank"]);
}

TEST_F(LeagueServer, SeedsCountForTheTribeToo)
{
    const int tribeId = world.server.database().findBy<TribeRecord>("name", "Fresh Sprouts")->id;
    player.changeAccount([&](Call& call, Account& account) {
        enterTribe(call, account, *call.database.find<TribeRecord>(tribeId), TribePosition::Member);
    });
    const auto ownTribe = [&] {
        const Json ranking = rank(API_FetchTribeRankingBasedOnSeed);
        for (const Json& row : ranking["near_tribes"].items())
            if (row["id"].integer() == tribeId)
                return row["weekly_score"].integer();
        // Tells a tribe that isn't listed from one with a score of 0.
        return -1;
    };
    const int before = ownTribe();
    const Json reply = attack(player, weakestOf(listOf(player)));
    // Without this, an attack that brought nothing would pass the next check too.
    EXPECT_GT(reply["score_added"].integer(), 0);
    EXPECT_EQ(ownTribe(), before + reply["score_added"].integer());
}

TEST_F(LeagueServer, TheStoreLeagueTakesWhoeverHasSignedUpAndBeginsAnewEachWeek)
{
    const Json who{{"UserGameId", "kiwi/7"}};
    const auto fightWith = [&](const char* status) {
        return player.post(API_MyketPostScore, Json(who).set("Duration", 3).set("Status", status))["data"]["status"];
    };
    // Before signing up, a win isn't counted and the player isn't known.
    EXPECT_EQ(fightWith("Win"), false);
    EXPECT_FALSE(player.post(API_MyketGetUser, who)["status"].boolean());

    // Pages are opened without the player's session, as a browser would. A reply that isn't JSON
    // gives a null value.
    const auto open = [&](const std::string& url) {
        return Json::parse(world.server.handle({.url = url}).response).value_or(Json());
    };
    // The id itself contains a slash, which is sent as %2F so that it stays part of one name. The
    // first link on the page then completes the signing up.
    const Json page = open(concat(StoreLeaguePages::registration, "grovanta%2Fkiwi%2F7"));
    open("https://get.grovanta.test" + page["links"][0]["url"].text());
    const int rank = player.post(API_MyketGetUser, who)["data"]["rank"].integer();
    EXPECT_EQ(fightWith("Win"), true);
    EXPECT_LT(player.post(API_MyketGetUser, who)["data"]["rank"].integer(), rank);
    fightWith("Lost");
    // A loss takes the score back to 0, and with it the place that the player had before the win.
    EXPECT_EQ(player.post(API_MyketGetUser, who)["data"], (Json{{"score", 0}, {"rank", rank}}));
    // Gives him a score again, as otherwise the 0 after the week would prove nothing.
    fightWith("Win");
    skip(7 * day);
    EXPECT_EQ(player.post(API_MyketGetUser, who)["data"]["score"].integer(), 0);
}

TEST(LeagueZones, AFifteenthMovesButNobodyRisesWithoutSeedsOrLeavesTheEnds)
{
    // A first falling place so high that no member reaches it.
    constexpr int nobody = std::numeric_limits<int>::max();
    struct Case {
        int league, members, withSeeds, rising, falling;
    };
    // Rising is the last place that goes up, falling the first that goes down. A fifteenth is
    // rounded up: 30 members give 2, so places 29 and 30 fall, and 31 give 3, so 29 to 31 do. With
    // seeds for just one, one rises. A lone member stays, league 1 has no way up and 26 none down.
    for (const auto& [league, members, withSeeds, rising, falling] :
         {Case{13, 30, 30, 2, 29}, Case{13, 30, 1, 1, 29}, Case{13, 31, 31, 3, 29}, Case{13, 4, 4, 1, 4},
          Case{13, 1, 1, 0, 2}, Case{1, 30, 30, 0, 29}, Case{26, 30, 30, 2, nobody}}) {
        const auto zones = LeagueZones::of(league, members, withSeeds);
        EXPECT_EQ(std::pair(zones.rising, zones.falling), std::pair(rising, falling)) << league << ' ' << members;
    }
}

} // namespace
