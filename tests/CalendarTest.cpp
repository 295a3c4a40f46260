/*
 * Tests of how the server's date moves on, both when whole days are skipped and when the clock of
 * the world jumps. skipDays shifts the date through the server's database, while a change to
 * milliseconds moves the clock itself. The outcome is read from what a client gets: the season,
 * the daily reward and the time under "now". The last two tests hold that time to one rule, that a
 * later load brings no earlier "now".
 */
#include "server/Calendar.h"
#include "core/Constants.h"
#include "tests/Launch.h"
#include "tests/ScriptedPlayer.h"

namespace {

void skipDays(TestWorld& world, int days)
{
    world.server.perform([days](standin::Call& call) { standin::skipDays(call.database, days); });
}

// Names the stored calendar by table and key alone, which is what forgetCalendar hands over for
// removal. Both have to match the record the server keeps, or the removal would miss it.
struct CalendarRecord {
    static constexpr standin::Sql table = "calendar";
    int id = 1;
    void fields(auto& f) { f("id", id); }
};

void forgetCalendar(TestWorld& world)
{
    world.server.perform([](standin::Call& call) { call.database.remove(CalendarRecord()); });
}

} // namespace

// The device keeps the constants of each visit, and their version never changes.
TEST(Calendar, APlayerWhoComesBackFindsTheSeasonOfTheDay)
{
    // From 26 July, to the last day of each season and the first of the next.
    const std::pair<int, std::string> visits[] = {{56, ""},       {1, "fall"},   {90, "fall"},   {1, "winter"},
                                                  {90, "winter"}, {1, "norouz"}, {91, "norouz"}, {1, ""}};
    // One world outlives the visits, so the skipped days add up: the second visit comes 57 days
    // after the start, the third 147.
    const auto world = std::make_shared<TestWorld>();
    for (const auto& [days, season] : visits) {
        skipDays(*world, days);
        TestGame game({.player = TestGame::Who::Fresh, .world = world});
        EXPECT_EQ(concat(Constants.Is_Fall ? "fall" : "", Constants.Is_Winter ? "winter" : "",
                         Constants.Is_Norouz ? "norouz" : ""),
                  season);
    }
}

TEST(Calendar, WhatFallsDueInSkippedDaysHappensOnce)
{
    const auto world = std::make_shared<TestWorld>();
    std::vector<Seconds> runs;
    world->server.routes().everySecond([&](standin::Call& call) { runs.push_back(call.now); });
    world->server.tick();
    // Ninety days and one second lie between two ticks, yet the work runs once, 90 * 86'400 + 1 =
    // 7'776'001 seconds after the beginning. The last tick finds no new second and adds nothing.
    skipDays(*world, 90);
    world->milliseconds += 1000;
    world->server.tick();
    world->server.tick();
    EXPECT_EQ(runs, (std::vector{TestWorld::beginning, TestWorld::beginning + 90 * 86'400 + 1}));
}

TEST(Calendar, AWrongClockCostsNeitherRewardsNorTheLeagueAndIsFollowedAgainOnceItCanBe)
{
    using Days = std::vector<int>;
    constexpr int ahead = 20 * 365;
    constexpr int behind = -50 * 365;
    // Each start has the day_index it is paid. A jump ahead sets the count to 1, the return to day
    // 2 gives 1 again, and from there it climbs. A jump back alone just leaves it at 2 for that
    // start.
    const struct {
        Days starts;
        Days rewards;
        bool isFollowed;
    } cases[] = {{{1, ahead, 2, 3, 4}, {2, 1, 1, 2, 3}, false},
                 {{1, behind, 2, 3, 4}, {2, 2, 3, 4, 5}, true},
                 {{1, ahead, behind, 2, 3, 4}, {2, 1, 1, 1, 2, 3}, false}};
    for (const auto& [starts, rewards, isFollowed] : cases) {
        // The sum tells the cases apart: 7302, -18248 and -10950.
        SCOPED_TRACE(starts[1] + starts[2]);
        TestWorld world;
        standin::ScriptedPlayer player(world.server);
        player.load(world.settings.key("samplePlayer"));
        player.changeAccount([](standin::Call&, standin::Account& account) { account.leagueId = 12; });
        Days paid;
        Seconds latest = 0;
        int minutes = 0;
        for (const int day : starts) {
            minutes += 5;
            world.milliseconds = day * 86'400'000.0 + minutes * 60'000;
            const Json data = player.load(world.settings.key("samplePlayer"));
            paid.push_back(data["daily_reward"]["day_index"].integer());
            EXPECT_GE(data["now"].int64(), latest);
            latest = data["now"].int64();
        }
        EXPECT_EQ(paid, rewards);
        EXPECT_EQ(latest == world.now(), isFollowed);
        EXPECT_EQ(player.account().leagueId, 12);
    }
}

TEST(Calendar, AWorldThatKnewNoWrongClocksYetGoesOnAfterAllThatHasHappenedInIt)
{
    TestWorld world;
    standin::ScriptedPlayer player(world.server);
    for (const int day : {7300, 7303, 7306}) {
        world.milliseconds = day * 86'400'000.0;
        const Seconds latest = player.load(world.settings.key("samplePlayer"))["now"].int64();
        // Without its calendar the server has only the rest of its database to tell how late it
        // is, while the clock says day 0. The second removal lets the next round begin without a
        // calendar too.
        forgetCalendar(world);
        world.milliseconds = 0;
        EXPECT_GE(player.load(world.settings.key("samplePlayer"))["now"].int64(), latest) << day;
        forgetCalendar(world);
    }
}
