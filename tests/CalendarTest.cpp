#include "server/Calendar.h"
#include "core/Constants.h"
#include "tests/Launch.h"

namespace {

void skipDays(TestWorld& world, int days)
{
    world.server.perform([days](standin::Call& call) { standin::skipDays(call.database, days); });
}

} // namespace

// The device keeps the constants of each visit, and their version never changes.
TEST(Calendar, APlayerWhoComesBackFindsTheSeasonOfTheDay)
{
    // From 26 July, to the last day of each season and the first of the next.
    const std::pair<int, std::string> visits[] = {{56, ""},       {1, "fall"},   {90, "fall"},   {1, "winter"},
                                                  {90, "winter"}, {1, "norouz"}, {91, "norouz"}, {1, ""}};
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
    skipDays(*world, 90);
    world->milliseconds += 1000;
    world->server.tick();
    world->server.tick();
    EXPECT_EQ(runs, (std::vector{TestWorld::beginning, TestWorld::beginning + 90 * 86'400 + 1}));
}
