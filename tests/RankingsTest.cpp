/*
 * Drives the rankings and league screens through a running game: a test lays down a server reply,
 * opens a scene, lets time pass and reads the rows back as joined texts or picture names. The
 * reply has to be in place before the scene opens, because opening sends the request. Small
 * helpers build the JSON, the Rankings fixture gives its tests a new game each, and League adds a
 * table of six players. Both work on the global mainPlayer and Rank, so what these hold before a
 * call matters as much as the reply. The last test does without the fixtures and lives through a
 * whole week among computer players.
 */
#include "core/ServerTime.h"
#include "data/TutorialData.h"
#include "features/navigation/RankingScenes.h"
#include "features/rankings/Rank.h"
#include "features/rankings/RankingEndpoints.h"
#include "features/tribe/TribeEndpoints.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/Player.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Screen.h"

#include <gtest/gtest.h>

namespace {

// The defaults go in first and the given fields after them, so a test can replace a default as
// well as add to it: a tribe_id of 6 in the second argument takes the place of 0.
Json entry(int id, const Json& more)
{
    Json result{{"id", id}, {"name", concat("Player", id)}, {"tribe_id", 0}};
    for (const auto& [name, value] : more.members())
        result.set(name, value);
    return result;
}

// A reply with both lists, even when one is empty. Callers chain further top-level fields such as
// region or league_rising_rank onto the result.
Json players(Json::Array top, Json::Array near)
{
    return {{"top_players", Json::array(std::move(top))}, {"near_players", Json::array(std::move(near))}};
}

// The two ranks differ on purpose, so that a test can tell which one a tab shows: rank 2 gives a
// weekly rank of 18. The same goes for the scores, 1'000'001 and 70.
Json tribe(int id, int rank)
{
    return {{"id", id},     {"name", concat("Tribe", id)}, {"score", 1'000'001}, {"member_count", 3},
            {"rank", rank}, {"weekly_rank", 20 - rank},    {"weekly_score", 70}};
}

class Rankings : public testing::Test {
protected:
    // The 300 ms let the request go out and its reply fill the rows, so callers can read them at
    // once.
    void open(const std::string& path, int tab = 0)
    {
        game.open(path, Json{{"selectedTab", tab}});
        game.advance(300);
    }

    // Its texts, from the back to the front.
    std::string row(int index)
    {
        // Empty texts are left out and the rest joined by bars. A field that a row doesn't show
        // therefore leaves no gap: a player without a tribe reads "Player1|40|1,000K".
        std::string texts;
        game.get<Group>(concat("ranks.row", index)).forEachDescendant([&](DisplayObject& object) {
            if (const auto* text = dynamic_cast<Text*>(&object); text && !text->text().empty())
                texts += (texts.empty() ? "" : "|") + text->text();
        });
        return texts;
    }

    // The visit can't be broken off, so a match is kept in the flag while the remaining
    // descendants go by.
    bool rowShows(int index, const std::string& picture)
    {
        bool found = false;
        game.get<Group>(concat("ranks.row", index)).forEachDescendant([&](DisplayObject& object) {
            const auto* image = dynamic_cast<Image*>(&object);
            found = found || (image && image->pictureName() == picture);
        });
        return found;
    }

    // Tells whether the menu is there after the tap, not whether the tap brought it. A second tap
    // on the same row closes the menu and so returns false.
    bool tapOpensMenu(int index)
    {
        game.tap(concat("ranks.row", index));
        game.advance(300);
        return game.shows("moreView");
    }

    // Any position but None puts him in tribe 7, which the tests use as his own. Without a
    // position the tribe's id is 0, the same value that entry gives to players without one.
    void become(TribePosition position)
    {
        mainPlayer.changeTribe(Tribe{.id = position == TribePosition::None ? 0 : 7, .name = "Smoothies"}, position);
    }

    TestGame game{{.player = TestGame::Who::Rich}};
};

} // namespace

// A bad reply must be refused before any of it is applied. Both faulty replies carry a new rank of
// 77, and the first a rising rank too, so a model that stored fields while still reading would be
// caught.
TEST_F(Rankings, AReplyChangesThePlayerOnlyIfItIsWhole)
{
    const int rank = mainPlayer.rank;
    // Lays the reply under the endpoint that belongs to the given member function, calls it, and
    // boils the result down to one string: "1/0" for one top and no near player, or the failure's
    // text. The callbacks write to a local variable, so the reply has to arrive within the 100 ms.
    const auto fetch = [this](Json data, auto call) {
        std::string outcome;
        game.answer(call == &RankModel::fetchLocalRankings ? API_FetchLocalRankings : API_FetchLeagueRanking, data);
        (Rank.*call)([&](const Ranking& ranking) { outcome = concat(ranking.top.size(), "/", ranking.near.size()); },
                     [&](const Failure& failure) { outcome = failure.text; });
        game.advance(100);
        return outcome;
    };
    const Json own = entry(mainPlayer.id, {{"league_rank", 3}, {"weekly_score", 250}});
    // The first entry is complete and the second lacks its tribe_id, so the fault shows only after
    // the player's own row has been read.
    Json incomplete = players({own, {{"id", 5}, {"name", "Fig"}}}, {}).set("rank", 77).set("league_rising_rank", 9);
    EXPECT_EQ(fetch(incomplete, &RankModel::fetchLeagueRanking), "Response did not contain required fields");
    EXPECT_EQ(fetch(players({own}, {}).set("rank", 77), &RankModel::fetchLocalRankings),
              "Response did not contain a region");
    EXPECT_EQ(mainPlayer.rank, rank);
    EXPECT_EQ(Rank.leagueRising, 0);

    // The player's league rank and weekly score come from his own entry in the list, his overall
    // rank from the top level of the reply.
    const Json whole = players({own}, {}).set("rank", 77).set("league_rising_rank", 9).set("region", "Orchard");
    EXPECT_EQ(fetch(whole, &RankModel::fetchLeagueRanking), "1/0");
    EXPECT_EQ(mainPlayer.rank, 77);
    EXPECT_EQ(mainPlayer.leagueRank, 3);
    EXPECT_EQ(mainPlayer.weeklyScore, 250);
    EXPECT_EQ(Rank.leagueRising, 9);
    // Neither the region nor the zones are said again.
    EXPECT_EQ(fetch(players({}, {own}), &RankModel::fetchLocalRankings), "0/1");
    // A reply that leaves out the zones keeps the ones known before, and a region once learned
    // need not be repeated. The 9 is still that of the reply before.
    EXPECT_EQ(Rank.leagueRising, 9);
}

// Row 0 is the player's own summary and row 1 a heading, so the first ranked player stands in row
// 2.
TEST_F(Rankings, ShowTheBestLargeAndTheOwnRowGreen)
{
    // The second entry has pairs of fields that compete. Its row must read 4 from rising_rank
    // rather than 9 from rank, and 1,000,000 from drank rather than 5 from xp. Its missing level
    // shows as 0.
    game.answer(API_FetchGlobalRankings,
                players({entry(1, {{"rank", 1}, {"xp", 1'000'001}, {"level", 40}}), entry(2, {{"rank", 9},
                                                                                              {"rising_rank", 4},
                                                                                              {"xp", 5},
                                                                                              {"drank", 1'000'000},
                                                                                              {"tribe_id", 6},
                                                                                              {"tribe_name", "Figs"}})},
                        {entry(3, {{"rank", 411}, {"tribe_name", "None"}}), entry(mainPlayer.id, {{"rank", 412}})}));
    open(RankingsParams::scenePath);
    EXPECT_TRUE(row(0).starts_with(concat("Level: ", mainPlayer.level)));
    EXPECT_EQ(row(1), "Top 3 players|Tribes|Level|XP");
    EXPECT_EQ(row(2), "Player1|40|1,000K");
    EXPECT_EQ(row(3), "Top 2 players|Tribes|Level|XP");
    EXPECT_EQ(row(4), "4.|Player2|Figs|0|1,000,000");
    // The last rows lie below the edge of the screen. The drag moves the list up by 190, and the
    // second lets it come to rest before rows are read and tapped.
    game.drag({240, 250}, {240, 60});
    game.advance(1000);
    EXPECT_EQ(row(6), "411.|Player3|0|0");
    EXPECT_FALSE(rowShows(6, "cell_background-green.png"));
    EXPECT_TRUE(rowShows(7, "cell_background-green.png"));

    // The player's own row offers no menu. The two taps on row 6 then open the menu and close it
    // again.
    EXPECT_FALSE(tapOpensMenu(7));
    EXPECT_TRUE(tapOpensMenu(6));
    EXPECT_FALSE(tapOpensMenu(6));
}

// An invitation needs both a position from Elder upwards and a player who isn't in the inviter's
// own tribe. The Chief meets tribes 9 and 7: only 9 is foreign to him, so only there does the
// button appear.
TEST_F(Rankings, EldersAndChiefsInviteStrangers)
{
    struct Case {
        TribePosition position;
        int tribeId;
        bool canInvite;
    };
    for (const auto& [position, tribeId, canInvite] :
         {Case{TribePosition::None, 0, false}, Case{TribePosition::Member, 0, false},
          Case{TribePosition::Elder, 0, true}, Case{TribePosition::Chief, 9, true},
          Case{TribePosition::Chief, 7, false}}) {
        // Position and tribe make one number, unique as long as the tribe's id stays below 10.
        SCOPED_TRACE(int(position) * 10 + tribeId);
        become(position);
        // The reply and the scene are renewed for each case, so the menu starts out closed and the
        // tap opens it.
        game.answer(API_FetchGlobalRankings, players({entry(51, {{"rank", 1}, {"tribe_id", tribeId}})}, {}));
        open(RankingsParams::scenePath, RankingsParams::globalTab);
        ASSERT_TRUE(tapOpensMenu(2));
        EXPECT_TRUE(game.shows("Profile"));
        EXPECT_EQ(game.shows("Invite"), canInvite);
    }

    // The last case left him Chief of the stranger's tribe, so he has to change before he can
    // invite.
    become(TribePosition::Elder);
    game.answer(API_FetchGlobalRankings, players({entry(51, {{"rank", 1}})}, {}));
    open(RankingsParams::scenePath, RankingsParams::globalTab);
    ASSERT_TRUE(tapOpensMenu(2));
    game.answer(API_SendInviteRequest, Json::object());
    game.tap("Invite");
    game.advance(500);
    EXPECT_EQ(game.requests(API_SendInviteRequest).at(0)["invitee_name"], "Player51");
    EXPECT_TRUE(game.shows("alertText"));
}

TEST_F(Rankings, TabsFollowTheTribeAndTheServer)
{
    // Hidden tabs add nothing, so one string checks which tabs there are, their order and their
    // labels.
    const auto tabs = [this] {
        std::string labels;
        for (const char* tab : {"tab1", "tab2", "tab3"})
            labels += game.shows(tab) ? "|" + game.text(tab) : "";
        return labels;
    };
    // Answers by path for as long as the test runs, since the screen asks again whenever it is
    // opened or its tab changes. An empty result puts nothing in the reply's place.
    game.transport().meddle = [](const std::string& path) -> std::optional<standin::Substitute> {
        if (path == API_FetchTribeRanking || path == API_FetchTribeRankingBasedOnSeed)
            return Json{{"top_tribes", Json::array({tribe(7, 2)})}, {"near_tribes", Json::array()}};
        if (path.starts_with("ranking/"))
            return players({}, {}).set("region", "Orchard");
        return {};
    };
    become(TribePosition::None);
    // He asks for the tribes' tab without having a tribe, and gets the screen with its one tab.
    open(RankingsParams::scenePath, RankingsParams::tribesTab);
    EXPECT_EQ(tabs(), "|World");

    // The scene is already open here: joining a tribe must bring the other two tabs without
    // opening it anew.
    become(TribePosition::Member);
    game.advance(300);
    EXPECT_EQ(tabs(), "|World|Tribes by XP|Tribes by Seeds");
    open(RankingsParams::scenePath, RankingsParams::tribesTab);
    EXPECT_EQ(row(1), "2.|Tribe7|1,000K");
    EXPECT_TRUE(rowShows(1, "cell_background-green.png"));
    game.tap("tab3");
    game.advance(300);
    // The third tab takes the weekly figures: 20 - 2 gives place 18, with a score of 70. The row
    // is his own tribe's, and it has no menu.
    EXPECT_EQ(row(1), "18.|Tribe7|70");
    EXPECT_FALSE(tapOpensMenu(1));
}

// Only the list depends on the reply. The level in row 0 comes from the player himself and stays,
// while the alert appears and the waiting indicator goes away.
TEST_F(Rankings, AFailureIsToldAndLeavesTheLevel)
{
    game.answer(API_FetchGlobalRankings, standin::Refusal{100});
    open(RankingsParams::scenePath);
    EXPECT_TRUE(game.shows("alertText"));
    EXPECT_TRUE(game.shows("levelProgress"));
    EXPECT_FALSE(game.shows("ranks.row1"));
    EXPECT_FALSE(activityIndicator.isShowing());
}

class League : public Rankings {
protected:
    // The player is fourth of six.
    void answerLeague()
    {
        // Both lists hold the same six, so each zone can be checked among the near players as
        // well. The scores fall with the place, from 6999 to 6994, and the player's is 6996.
        Json::Array all;
        for (int place = 1; place <= 6; ++place)
            all.push_back(
                entry(place == 4 ? mainPlayer.id : place, {{"league_rank", place}, {"weekly_score", 7000 - place}}));
        game.answer(
            API_FetchLeagueRanking,
            players(all, all)
                .set("league_rising_rank", 2)
                .set("league_falling_rank", 6)
                .set("reward_avg_card_power", 12'345)
                .set("winner_ranges", {{"second_min", 2}, {"second_max", 3}, {"third_min", 4}, {"third_max", 5}}));
    }

    void openLeague()
    {
        // League and end have to be set before the scene opens. The end is a day, an hour and 61
        // seconds away: the odd seconds keep the hour from running out while the screen loads.
        mainPlayer.leagueId = 8;
        mainPlayer.leagueEndTime = serverNow() + 86400 + 3600 + 61;
        answerLeague();
        open(LeagueParams::scenePath);
    }
};

// The prizes' places come from the winner ranges, 2 to 3 and 4 to 5, and the power of 12'345 is
// shortened to 12K.
TEST_F(League, SumsUpPrizesTimeAndStanding)
{
    openLeague();
    EXPECT_TRUE(
        row(0).starts_with("League Crystal II|1) 3 cards, power 12K|2-3) 2 cards, power 12K|4-5) 1 card, power 12K"));
    EXPECT_EQ(game.text("leagueRank"), "4");
    EXPECT_EQ(game.text("weeklyScore"), "6996");
    EXPECT_EQ(game.text("leagueTime"), "1 day 1 hr");
    // A phone that has slept has missed its minutes.
    game.skip(86400);
    // A day and 61 seconds have gone, which leaves about an hour. The text names the two largest
    // units, so the minutes appear once no day is left.
    game.advance(61'000);
    EXPECT_EQ(game.text("leagueTime"), "1 hr 0 min");
}

TEST_F(League, MarksWhoRisesAndWhoFalls)
{
    openLeague();
    // One letter for each row from 1 to 15: t for rising, s for falling, a dash for neither. The
    // table rises up to place 2 and falls from place 6, so the six near players in rows 10 to 15
    // give "tt---s". The large top three bear no tick, although two of them rise.
    std::string marks;
    for (int index = 1; index <= 15; ++index) {
        // Goes on until the row has come into view, so the list must really have all 15 rows or
        // the loop doesn't end.
        while (!game.shows(concat("ranks.row", index))) {
            game.drag({240, 250}, {240, 200});
            game.advance(600);
        }
        marks += rowShows(index, "League/GV-tick.png") ? 't' : rowShows(index, "League/GV-death-skull.png") ? 's' : '-';
    }
    // A heading and three rows, a heading and three rows, a heading and six rows.
    EXPECT_EQ(marks, "-------s-tt---s");
}

TEST_F(League, TheTutorialExplainsPrizesAndSeedsOnceTheyAreThere)
{
    bool isDone = false;
    const auto listen = [&](const std::string& path, DisplayObject& host) {
        if (path == LeagueParams::scenePath) {
            EXPECT_TRUE(tutorialHosts.perform(host, TutorialStep{.key = "callHighlight"}, [&] { isDone = true; }));
        }
    };
    // The listener has to be there before the scene opens, because the host reports itself while
    // that happens. The step is performed right then, and must still find what it points at.
    tutorialHosts.hostShown.connect(stage.life, listen);
    openLeague();
    EXPECT_TRUE(isDone);
}

TEST_F(League, HistoryIsReadWeekByWeekAndEachWeekOnce)
{
    // One week's reply, in which the same player stands in three leagues. The leagues' keys are
    // out of order, so the order of the rows is the screen's own doing. Each league gives a
    // heading and one player, which puts the headings in rows 0, 2 and 4.
    const auto answer = [this](const char* round, int maxRound) {
        const Json player{
            {"player_id", mainPlayer.id}, {"name", "Me"}, {"level", 9}, {"rank", 2}, {"weekly_score", 1500}};
        const Json week{{"4", Json::array({player})}, {"12", Json::array({player})}, {"1", Json::array({player})}};
        game.answer(API_FetchLeagueHistory, Json{{"max_round", maxRound}, {"player_ranking", {{round, week}}}});
    };
    openLeague();
    answer("1", 2);
    game.tap("tab3");
    game.advance(300);
    EXPECT_EQ(game.requests(API_FetchLeagueHistory).at(0)["rounds"], "[1]");
    EXPECT_EQ(game.text("week"), "1 week ago");
    // The highest league has no divisions, and only a league's first division stands beneath its emblem.
    EXPECT_EQ(row(1), "2.|Me|1500");
    EXPECT_EQ(row(2), "III");
    EXPECT_TRUE(rowShows(4, "League/League4.png"));

    // Week 1 is the newest, so this tap must send nothing.
    game.tap("newerWeek");
    EXPECT_EQ(game.requests(API_FetchLeagueHistory).size(), 1u);
    answer("2", 2);
    // Goes to week 2, back to 1, to 2 again, and then tries to pass the last week, which max_round
    // sets at 2. Only the first tap needs the server, so there are two requests in all.
    for (const char* arrow : {"olderWeek", "newerWeek", "olderWeek", "olderWeek"}) {
        game.tap(arrow);
        game.advance(300);
    }
    EXPECT_EQ(game.text("week"), "2 weeks ago");
    EXPECT_EQ(game.requests(API_FetchLeagueHistory).size(), 2u);

    // Choosing the tab again asks anew. With no finished round there is a notice instead of a
    // week.
    game.answer(API_FetchLeagueHistory, Json{{"max_round", 0}, {"player_ranking", Json::array()}});
    game.tap("tab3");
    game.advance(300);
    EXPECT_TRUE(game.shows("noHistory"));
    EXPECT_FALSE(game.shows("week"));
}

// One among the computer players, who is far ahead of them.
TEST(LeagueJourney, AWeekAtTheTopEndsOneDivisionHigher)
{
    // The score is changed on the server's side, so the game has to load again before it knows of
    // it.
    TestGame game{{.player = TestGame::Who::None, .others = standin::Others::Active}};
    game.start();
    ASSERT_TRUE(comesHome(game));
    game.setLevel(8);
    game.changeAccount([](standin::Call&, standin::Account& account) { account.weeklyScore = 5000; });
    ASSERT_FALSE(game.load());
    EXPECT_EQ(mainPlayer.leagueId, 26);
    // At midnight, by the server's clock.
    EXPECT_GT(mainPlayer.leagueEndTime, serverNow());
    EXPECT_EQ(mainPlayer.leagueEndTime % 86'400, 0);
    game.open(HomeParams::scenePath);
    game.advance(500);
    game.tap("league");
    game.advance(500);
    EXPECT_EQ(game.text("leagueRank"), "1");
    EXPECT_GE(Rank.leagueRising, 1);

    // Seven days take the clock past the end of the week. The game then has up to a minute to
    // learn of the new league, where a lower id is a higher one: 26 becomes 25.
    game.skip(7 * 86'400);
    ASSERT_TRUE(game.advanceUntil([] { return mainPlayer.leagueId == 25; }, 60'000));
    ASSERT_TRUE(comesHome(game));
    // Opens straight on the history, where the finished week is now the newest. His place in it,
    // 1, is kept apart from the rank in the new league.
    game.open(LeagueParams::scenePath, LeagueParams{3});
    game.advance(500);
    EXPECT_EQ(game.text("week"), "1 week ago");
    EXPECT_EQ(mainPlayer.preLeagueRank, 1);
}
