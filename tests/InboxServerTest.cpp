/*
 * Checks on the server alone, without a game, which messages a player is given and how many are
 * counted as new. ScriptedPlayers send the requests, and server.perform leaves messages or
 * broadcasts directly in the server's data between them.
 */
#include "core/Endpoints.h"
#include "features/chat/ChatEndpoints.h"
#include "server/Inbox.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// What the server keeps for a player to read.

using namespace standin;

TEST(InboxServer, TheSamplePlayerHasAMessageOfEachKindAndIsToldOfEachOnce)
{
    TestWorld world;
    ScriptedPlayer player(world.server);
    const std::string key = world.settings.key("samplePlayer");
    EXPECT_EQ(player.load(key)["new_messages"], 17);
    player.post(API_Constants);
    std::set<int> kinds;
    const Json reply = player.post(API_FetchSystemMessages);
    for (const Json& message : reply["data"]["messages"].items())
        kinds.insert(message["message_type"].integer());
    // The set drops repeated types, so 17 kinds for 17 new messages means that no two are alike.
    EXPECT_EQ(kinds.size(), 17U);

    world.server.perform([&](Call& call) { leaveMessage(call, player.account().id, {.text = "Hello"}); });
    EXPECT_EQ(player.load(key)["new_messages"], 1);
    EXPECT_EQ(player.load(key)["new_messages"], 1) << "the first reply may have been lost";
    // Loading alone does not clear the count, since its reply may not have arrived. This next
    // request shows that it did, and from then on the count is 0.
    player.post(API_Constants);
    EXPECT_EQ(player.load(key)["new_messages"], 0);
}

TEST(InboxServer, ABroadcastIsForTheTribeAloneAlsoForLaterMembers)
{
    TestWorld world;
    ScriptedPlayer chief(world.server), newcomer(world.server);
    chief.load(world.settings.key("samplePlayer"));
    newcomer.load();
    const int tribeId = chief.account().tribeId;
    world.server.perform([&](Call& call) {
        leaveBroadcast(call, tribeId, "Tonight", "Bring biscuits.");
        // Left for tribe 0, this must not reach the newcomer, who is in no tribe yet.
        leaveBroadcast(call, 0, "To nobody", "Is anyone there?");
    });
    const auto read = [](ScriptedPlayer& reader) {
        return reader.post(API_FetchTribeBroadcastMessages)["data"]["messages"];
    };
    EXPECT_EQ(read(newcomer).size(), 0);
    // He joins after the broadcast was left and still has to find it, so it is looked up by the
    // reader's tribe at the time of reading.
    newcomer.changeAccount([&](Call&, Account& account) { account.tribeId = tribeId; });
    ASSERT_EQ(read(newcomer).size(), 1);
    EXPECT_EQ(read(newcomer)[0]["strmetadata"], "Tonight");
    EXPECT_EQ(read(newcomer)[0]["text_fa"], "Bring biscuits.");
}
