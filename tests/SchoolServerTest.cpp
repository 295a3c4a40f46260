/*
 * Takes a trainer through the server's school without a game, on a clock that the test moves
 * itself. The server is ticked in steps, and the messages from the hub tell who has finished. What
 * they say is then compared with the server's own record of his trainees and gold.
 */
#include "core/Tuning.h"
#include "features/tribe/TribeEndpoints.h"
#include "server/Hub.h"
#include "server/School.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// The school on the server: trainers, their trainees and their pay.

using namespace standin;

TEST(SchoolServer, ATrainersTraineesFinishOneByOneAndALevelOfThemIsPaid)
{
    TestWorld world;
    world.server.populate(Others::Active);
    ScriptedPlayer trainer(world.server);
    trainer.load();
    EXPECT_EQ(trainer.post(API_TribeCoach, {{"make_me_coach", true}})["data"]["code"], ErrorCode::LevelTooLow);
    trainer.changeAccount([](Call& call, Account& account) { account.level = call.tuning.UnlockLevel_School; });
    EXPECT_EQ(trainer.post(API_TribeCoach, {{"make_me_coach", true}})["data"]["coaching"]["tribe_id"], schoolRoom);

    const auto trainees = [&] {
        std::vector<Account> all;
        world.server.perform([&](Call& call) { all = traineesOf(call, trainer.account()); });
        return all;
    };
    std::vector<std::string> finished;
    std::int64_t toldGold = 0;
    const auto teachFor = [&](Seconds time, Seconds step = 10) {
        // Time passes in ticks of step seconds: 200 makes 20 ticks, five hours in steps of 3600
        // only five. Messages are taken after each tick, so names are kept in the order of their
        // arrival.
        for (; time > 0; time -= step) {
            world.milliseconds += double(step * 1000);
            world.server.tick();
            for (const Json& record : trainer.takeRecords())
                if (record["push_message_type"] == "trainee_trained" && record["time_length"].integer() > 0) {
                    finished.push_back(record["trainee_name"].text());
                    toldGold = record["player_gold"].int64();
                }
        }
    };
    const std::int64_t gold = trainer.account().gold;
    teachFor(10);
    const std::vector<Account> first = trainees();
    EXPECT_EQ(first.size(), 5U);
    teachFor(200);
    EXPECT_EQ(finished, std::vector{first[0].name});
    EXPECT_EQ(trainees().size(), 5U);

    trainer.hangUp();
    teachFor(5 * 3600, 3600);
    EXPECT_EQ(finished.size(), 1U);
    // Without a line takeRecords gives nothing, so it is the gold that shows that the server has
    // paid nothing meanwhile.
    EXPECT_EQ(trainer.account().gold, gold);
    trainer.subscribe(concat("user", trainer.account().id));
    teachFor(60);
    // The first trainee and the five who were there after him. The set counts a repeated name
    // once.
    EXPECT_EQ(std::set(finished.begin(), finished.end()).size(), 6U);
    EXPECT_EQ(std::pair(trainer.account().trainedPlayers, trainer.account().gold), std::pair(6, gold + 100'000));
    EXPECT_EQ(toldGold, gold + 100'000) << "his game would still call him poor";
}
