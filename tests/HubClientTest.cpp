/*
 * Checks how QuillhubClient keeps its channels and unsent lines through lost, mute and restarted
 * connections. Most tests use the fixture's simulated transport: they publish on the hub or
 * through the client, let game time pass, and compare the texts that the handler has noted. The
 * last test sends the same kind of lines over real TCP through a Relay that can spoil or cut the
 * connection.
 */
#include "core/Constants.h"
#include "features/chat/QuillhubClient.h"
#include "tests/RealServer.h"
#include "tests/Relay.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

using Texts = std::vector<std::string>;

// Longer than the client ever waits between two tries.
constexpr int longestSilence = 20'000;

// The channel is fixed, so a test hears its own published line only while it is subscribed to
// tribe0.
Json chatLine(const std::string& text)
{
    return standin::chatLine(text, "Kiwi", TestWorld::beginning).set("channel", "tribe0");
}

class HubClientTest : public testing::Test {
protected:
    // The callback writes to the fixture's heard, whichever channel the record came from.
    QuillhubClient::Callback note()
    {
        return [this](const Json& record) { heard.push_back(record["text"].text()); };
    }

    void push(const std::string& channel, const Texts& texts)
    {
        for (const std::string& text : texts)
            game.server().hub().publish(channel, {{"text", text}});
    }

    // Emptying heard with each call means that an expectation covers just the texts since the call
    // before.
    Texts heardAfter(int milliseconds)
    {
        game.advance(milliseconds);
        return std::exchange(heard, {});
    }

    TestGame game;
    // Members are built in the order of their declaration, so the game exists before the client is
    // created and is destroyed after it.
    std::unique_ptr<QuillhubClient> hub = QuillhubClient::create(Constants.API_Chat_Host, Constants.Chat_Port);
    Texts heard;
};

} // namespace

TEST_F(HubClientTest, HearsItsChannelsAndItsOwnLines)
{
    hub->subscribe("user1");
    // The handler comes only with the second channel, yet the lines of user1 are expected through
    // it too: it serves the client as a whole, not one channel.
    hub->subscribe("tribe0", note());
    push("user1", {"one", "two"});
    push("user2", {"not for us"});
    EXPECT_TRUE(hub->publish(chatLine("سلام")));
    EXPECT_EQ(heardAfter(100), (Texts{"one", "two", "سلام"}));

    hub->unsubscribeChannel("user1");
    push("user1", {"three"});
    EXPECT_EQ(heardAfter(100), Texts{});
    // Two subscriptions, a publication and an unsubscription have shared a single connection.
    EXPECT_EQ(game.transport().connectionAttempts(), 1);
    EXPECT_EQ(QuillhubClient::create("", 1337), nullptr);
}

TEST_F(HubClientTest, ComesBackByItselfWithTheChannelsThatItHasByThen)
{
    hub->subscribe("user1", note());
    hub->subscribe("tribe4", note());
    game.transport().setReachable(false);
    game.advance(100);
    hub->unsubscribeChannel("tribe4");
    hub->subscribe("tribe0", note());
    // False means not sent yet, rather than lost: "patient" is heard below once the server can be
    // reached, and ahead of the later "fresh".
    EXPECT_FALSE(hub->publish(chatLine("patient")));

    game.advance(120'000);
    // Fewer than 15 attempts in 120 seconds means more than 8 seconds between them on average, so
    // a client that tries again without growing patient fails here.
    EXPECT_LT(game.transport().connectionAttempts(), 15);
    EXPECT_FALSE(hub->publish(chatLine("fresh")));
    game.transport().setReachable(true);
    EXPECT_EQ(heardAfter(longestSilence), (Texts{"patient", "fresh"}));
    EXPECT_TRUE(game.server().hub().hasSubscribers("user1"));
    // The channel was given up while the line was down, so the new connection must not ask for it
    // again.
    EXPECT_FALSE(game.server().hub().hasSubscribers("tribe4"));
}

TEST_F(HubClientTest, SendsAgainOnlyWhatADeadLineHasSwallowed)
{
    hub->subscribe("tribe0", note());
    hub->publish(chatLine("early"));
    EXPECT_EQ(heardAfter(100), Texts{"early"});
    game.transport().muteLines();
    // A mute line still looks connected, so publishing reports success although nothing comes
    // back. The missing echo is what marks the line as unsent.
    EXPECT_TRUE(hub->publish(chatLine("swallowed")));
    EXPECT_EQ(heardAfter(100), Texts{});
    // Taking the unsent lines also removes them from the client. That is why "swallowed" does not
    // turn up after the reconnection below, while "swallowed too" does.
    EXPECT_EQ(hub->takeUnsent().size(), 1U);

    hub->publish(chatLine("swallowed too"));
    game.transport().setReachable(false);
    game.advance(100);
    game.transport().setReachable(true);
    // The hub tells again what has been said in the room.
    EXPECT_EQ(heardAfter(longestSilence), (Texts{"early", "swallowed too"}));
    EXPECT_TRUE(hub->takeUnsent().empty());
}

TEST_F(HubClientTest, SubscribingAsksForThreeConnectionsAtMostUntilItStartsAfresh)
{
    game.transport().setReachable(false);
    game.advance(longestSilence);
    EXPECT_FALSE(hub->reconnect());
    EXPECT_EQ(game.transport().connectionAttempts(), 1);

    for (int room = 0; room < 6; ++room) {
        hub->subscribe("tribe" + std::to_string(room));
        game.advance(20);
    }
    // One attempt was counted before the loop. Of the six subscriptions, three add an attempt
    // each, which makes 4, and the others leave the count alone.
    EXPECT_EQ(game.transport().connectionAttempts(), 4);

    game.transport().setReachable(true);
    // Starting afresh forgets the channels, so the client stays unconnected even with the server
    // in reach. The next subscription connects at once, without any game time passing, and brings
    // back user1 but not tribe0.
    hub->removeHub();
    game.advance(longestSilence);
    EXPECT_FALSE(hub->isConnected());
    hub->subscribe("user1");
    EXPECT_TRUE(game.server().hub().hasSubscribers("user1"));
    EXPECT_FALSE(game.server().hub().hasSubscribers("tribe0"));
}

TEST_F(HubClientTest, AHandlerMayThrowRestartOrDestroyIt)
{
    // The lambda captures itself by reference, to subscribe again after a restart. It notes the
    // record first, so that heard.back() is the line being handled.
    const QuillhubClient::Callback handler = [&](const Json& record) {
        note()(record);
        if (heard.back() == "throw")
            throw std::runtime_error("thrown");
        if (heard.back() == "destroy")
            hub.reset();
        if (heard.back() == "restart") {
            hub->removeHub();
            hub->subscribe("user2", handler);
        }
    };
    hub->subscribe("user1", handler);

    push("user1", {"throw", "restart", "dropped"});
    // A throwing handler does not keep the next line from being delivered, and its error is
    // collected by the game. A restart ends the delivery, so "dropped" from the same batch is
    // never heard.
    EXPECT_EQ(heardAfter(100), (Texts{"throw", "restart"}));
    EXPECT_EQ(game.takeErrors().size(), 1);
    push("user2", {"again", "destroy", "dropped"});
    // The client is destroyed while its own handler is still running. It must return without
    // touching itself or delivering the rest.
    EXPECT_EQ(heardAfter(100), (Texts{"again", "destroy"}));
}

TEST(HubClient, HoldsItsLineOverRealTcpThroughGarbageACutAndARestart)
{
    RealServer server;
    Relay relay(server.hubPort());
    // The game is given the relay's port for the hub, so the test can disturb the line without
    // either end taking part.
    TestGame game({.realServer = server.settings(server.port(), relay.port())});
    relay.run();
    Texts heard;
    const auto hub = QuillhubClient::create(Constants.API_Chat_Host, Constants.Chat_Port);
    // Each new connection brings the room's earlier lines again.
    hub->subscribe("tribe0", [&](const Json& record) {
        if (const std::string text = record["text"].text(); std::ranges::count(heard, text) == 0)
            heard.push_back(text);
    });
    // Succeeds when the line just published has come back as the newest one. As repeated texts are
    // not noted, each call needs a text that has not been used before.
    const auto echoes = [&](const std::string& text) {
        hub->publish(chatLine(text));
        return game.advanceUntil([&] { return !heard.empty() && heard.back() == text; });
    };
    const auto breaks = [&] { return game.advanceUntil([&] { return !hub->isConnected(); }); };
    const auto comesBack = [&] { return game.advanceUntil([&] { return hub->isConnected(); }); };

    EXPECT_TRUE(echoes("while connecting"));

    // Three disturbances in a row: bytes that belong to no frame, a properly encoded frame whose
    // payload is not JSON, and a start mark with nothing behind it. The next real line must still
    // be found after them.
    relay.slipIn("\xff\xfe<html>" + HubFrame{.payload = "no JSON"}.encode(platform.settings.key("hub")) +
                 "__JSON__START__");
    EXPECT_TRUE(echoes("after garbage"));

    relay.cutInHalf();
    // Published while the line is being cut, this text has to survive the reconnection; the final
    // list expects it before "after the cut".
    hub->publish(chatLine("cut in half"));
    ASSERT_TRUE(breaks() && comesBack());
    EXPECT_TRUE(echoes("after the cut"));

    // SIGKILL can't be handled by the process, so the server has no chance to say goodbye to its
    // clients.
    server.stop(SIGKILL);
    ASSERT_TRUE(breaks() && server.start());
    EXPECT_TRUE(echoes("after the restart"));
    EXPECT_EQ(heard, (Texts{"while connecting", "after garbage", "cut in half", "after the cut", "after the restart"}));
}
