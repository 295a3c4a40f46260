#include "server/Chat.h"
#include "server/Hub.h"
#include "server/Presence.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// The chats' rooms on the server, and who comes and goes.

using namespace standin;

namespace {

std::vector<std::string> textsOf(const std::vector<Json>& records)
{
    std::vector<std::string> texts;
    for (const Json& record : records)
        texts.push_back(record["text"].text());
    return texts;
}

} // namespace

TEST(ChatServer, WhoeverComesHearsTheNewestLinesOfTheRoomOnce)
{
    TestWorld world;
    ScriptedPlayer writer(world.server), late(world.server);
    writer.load();
    std::vector<std::string> newest;
    for (int number = 1; number <= 45; ++number) {
        writer.say("tribe0", toText(number));
        if (number > 5)
            newest.push_back(toText(number));
    }
    writer.say("tribe7", "From outside");

    late.load();
    EXPECT_EQ(textsOf(late.takeRecords()), newest);
    late.subscribe("tribe0");
    late.subscribe("tribe7");
    EXPECT_TRUE(late.takeRecords().empty());
    // His chat is empty again when he comes back.
    late.send({HubFrame::Kind::Unsubscribe, "tribe0"});
    late.subscribe("tribe0");
    EXPECT_EQ(textsOf(late.takeRecords()), newest);
}

TEST(ChatServer, WhatALineOverdoesIsPutRight)
{
    TestWorld world;
    ScriptedPlayer writer(world.server);
    writer.load();
    writer.publish(chatLine(std::string(300'000, 'a'), "Mango", 9'999'999'999)
                       .set("channel", "tribe0")
                       .set("avatar_id", std::string(300'000, 'b'))
                       .set("ballast", std::string(300'000, 'c')));
    const auto records = writer.takeRecords();
    ASSERT_EQ(records.size(), 1U);
    EXPECT_EQ(records[0]["text"].text().size(), 2048U);
    EXPECT_EQ(records[0]["creationDate"].int64(), world.now());
    EXPECT_LT(records[0].dump().size(), 2300U);
}

TEST(ChatServer, MatesHearWhoComesAndGoesUnlessHeIsInvisible)
{
    TestWorld world;
    ScriptedPlayer mate(world.server), player(world.server);
    mate.load(world.settings.key("samplePlayer"));
    player.load();
    player.changeAccount([&](Call&, Account& account) { account.tribeId = mate.account().tribeId; });
    const auto statuses = [&] {
        world.milliseconds += 1000;
        world.server.tick();
        std::vector<int> heard;
        for (const Json& record : mate.takeRecords())
            if (record["push_message_type"] == "tribe_player_status" && record["player_id"] == player.account().id)
                heard.push_back(record["status"].integer());
        return heard;
    };
    using Statuses = std::vector<int>;
    EXPECT_EQ(statuses(), Statuses{Player_Status_Online});
    EXPECT_EQ(statuses(), Statuses{});
    player.hangUp();
    EXPECT_EQ(statuses(), Statuses{Player_Status_Offline});
    player.changeAccount([](Call&, Account& account) { account.isInvisible = true; });
    player.subscribe(channelOf(player.account().id));
    EXPECT_EQ(statuses(), Statuses{});
}
