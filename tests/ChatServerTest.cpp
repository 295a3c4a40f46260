/*
 * Lets scripted players talk through the server's hub while the tests move the clock by hand. What
 * reaches a player piles up until takeRecords() hands it over and empties the pile, so each check
 * sees only what came since the last one. Time does not pass by itself: a test raises
 * world.milliseconds and then calls tick(), which gives the server its turn to send statuses and
 * answers.
 */
#include "core/Toolbox.h"
#include "server/Chat.h"
#include "server/ComputerPlayers.h"
#include "server/Hub.h"
#include "server/Phrasebook.h"
#include "server/Presence.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// The chats' rooms on the server, who comes and goes, and what the computer players say.

using namespace standin;

namespace {

std::vector<std::string> textsOf(const std::vector<Json>& records)
{
    std::vector<std::string> texts;
    for (const Json& record : records)
        texts.push_back(record["text"].text());
    return texts;
}

// Somebody who chats with the computer players.
struct Talker {
    explicit Talker(const std::string& restoreKey = "")
    {
        world.server.populate(Others::Active);
        player.load(restoreKey);
        // The room depends on the account's tribe, so it can be worked out only after the load.
        room = channelOfTribe(player.account().tribeId);
    }

    // What the others say within that time.
    std::vector<std::string> listen(Seconds time, Seconds step = 1)
    {
        // Moves the clock first and ticks afterwards, once for each step, so 20 seconds are 20
        // ticks. The step must be positive or the loop would not end, and a time that is no
        // multiple of it is rounded up.
        for (; time > 0; time -= step) {
            world.milliseconds += double(step * 1000);
            world.server.tick();
        }
        std::vector<std::string> texts;
        // This also takes records that were waiting before the call, so a test that wants only new
        // lines has to empty the pile first. The player's own lines come back to him as well and
        // are skipped by his name.
        for (const Json& record : player.takeRecords())
            if (record["push_message_type"] == "chat" && record["sender"] != player.account().name)
                texts.push_back(record["text"].text());
        return texts;
    }

    std::vector<std::string> say(const std::string& text)
    {
        player.say(room, text);
        return listen(20);
    }

    // Has to come before player, which is built on its server and must be destroyed first.
    TestWorld world;
    ScriptedPlayer player{world.server};
    std::string room;
};

const std::string& topicOf(const std::string& text)
{
    // The first English answer serves as the mark of a topic: two texts have the same topic if
    // they lead to the same one.
    return phrasebook().answersTo(text).said.en.front();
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
    // A client whose line broke sends again what may not have arrived.
    const Json last = writer.takeRecords().back();
    // If the repetition counted as a new line, the list that the latecomer gets would no longer
    // equal newest.
    writer.publish(last);

    late.load();
    EXPECT_EQ(textsOf(late.takeRecords()), newest);
    // Loading has already put him into this room, so subscribing again must not bring the old
    // lines a second time. The line sent to tribe7 from outside must not turn up either.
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
    writer.publish(chatLine(std::string(100'000, 'a'), "Mango", 9'999'999'999)
                       .set("channel", "tribe0")
                       .set("avatar_id", std::string(100'000, 'b'))
                       .set("ballast", std::string(100'000, 'c')));
    const auto records = writer.takeRecords();
    ASSERT_EQ(records.size(), 1U);
    EXPECT_EQ(records[0]["text"].text().size(), 2048U);
    // The sender's date lies far in the future and is replaced by the server's own time.
    EXPECT_EQ(records[0]["creationDate"].int64(), world.now());
    // The text alone takes 2048 characters, which leaves about 250 for everything else, so neither
    // the huge avatar_id nor the unknown field can have been passed on.
    EXPECT_LT(records[0].dump().size(), 2300U);
}

TEST(ChatServer, MatesHearWhoComesAndGoesUnlessHeIsInvisible)
{
    TestWorld world;
    ScriptedPlayer mate(world.server), player(world.server);
    mate.load(world.settings.key("samplePlayer"));
    player.load();
    // Puts both into one tribe, since statuses go to mates.
    player.changeAccount([&](Call&, Account& account) { account.tribeId = mate.account().tribeId; });
    // Lets one second pass and returns the statuses of this player that the mate has heard since
    // the last call. An empty list therefore means that nothing new was announced.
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
    // The flag is set while he is away, so that his return is the first thing it has to hide.
    player.changeAccount([](Call&, Account& account) { account.isInvisible = true; });
    player.subscribe(channelOf(player.account().id));
    EXPECT_EQ(statuses(), Statuses{});
}

TEST(ChatServer, ComputerPlayersComeAndGoButNeverLeaveATribeDeserted)
{
    TestWorld world;
    world.server.populate(Others::Still);
    world.server.perform([](Call& call) {
        const std::vector<Account> players = computerPlayers(call);
        // Moves only the time of this call, minute by minute through an hour, and asks for each
        // player's status directly, without ticks or messages.
        for (int minute = 0; minute < 60; ++minute, call.now += 60) {
            std::set<int> lively;
            for (const Account& player : players)
                if (statusForMates(call, player) == Player_Status_Online)
                    lively.insert(player.tribeId);
            // One more than there are tribes, because the players without a tribe share one
            // tribeId and somebody among them must be online too.
            EXPECT_EQ(std::ssize(lively), 1 + call.database.count<TribeRecord>()) << minute;
        }
    });

    world.server.populate(Others::Active);
    ScriptedPlayer player(world.server);
    player.load(world.settings.key("samplePlayer"));
    // Throws away what came with the load, so that only changes within the next 20 minutes count.
    player.takeRecords();
    std::set<int> statuses;
    for (int minute = 0; minute < 20; ++minute) {
        world.milliseconds += 60'000;
        world.server.tick();
        for (const Json& record : player.takeRecords())
            if (record["push_message_type"] == "tribe_player_status" && record["player_id"] != player.account().id)
                statuses.insert(record["status"].integer());
    }
    EXPECT_EQ(statuses, (std::set<int>{Player_Status_Offline, Player_Status_Online}));
}

TEST(SmallTalk, FitsWhatWasSaidHoweverItIsSpelt)
{
    // The second has nothing but the topic.
    const std::pair<const char*, const char*> cases[] = {
        {"HELLOOO!!", "hi"},
        {"سلااااام به همه", "hi"},
        {"Hi, how do I get gold?", "gold"},
        {"what's up?", "how are you"},
        {"حالت چطوره؟", "how are you"},
        {"تو مأموريت گير كردم", "boss"},
        {"قهرمان‌ها رو چی‌کار کنم", "hero"},
        {"Is it raining?", "?"},
        {"this is all mine", "blah"},
        {"oh shit", "stupid"},
        {"", "blah"},
    };
    // A subject wins over a greeting, as in the question about gold. Drawn-out letters, capitals
    // and different forms of a Persian letter make no difference. The word "this" contains the
    // letters of "hi" but must not pass for a greeting, so that line ends up with the same topic
    // as the empty one.
    for (const auto& [text, topic] : cases)
        EXPECT_EQ(topicOf(text), topicOf(topic)) << text;
}

TEST(SmallTalk, WelcomesOnceAndAnswersInTheLanguageOfTheLineAndNeverTwiceAlike)
{
    Talker talker;
    EXPECT_EQ(talker.listen(10).size(), 1U);
    std::string last;
    for (int times = 0; times < 6; ++times) {
        const bool isPersian = times % 2 == 0;
        const auto answers = talker.say(isPersian ? "سلام" : "Hello");
        ASSERT_EQ(answers.size(), 1U);
        EXPECT_EQ(Toolbox::isStringPersianInAndroid(answers[0]), isPersian) << answers[0];
        EXPECT_NE(std::exchange(last, answers[0]), answers[0]);
    }
    // He comes back to a few lines, not to a flood.
    const auto monologue = talker.listen(6 * 3600, 60);
    // Six hours in steps of a minute are 360 ticks, in which the player himself says nothing.
    EXPECT_GE(monologue.size(), 2U);
    EXPECT_LE(monologue.size(), 5U);
    // A set drops repetitions, so equal sizes mean that no line came twice.
    EXPECT_EQ(std::set(monologue.begin(), monologue.end()).size(), monologue.size());
}

TEST(SmallTalk, LeavesPeopleWhoTalkWithEachOtherInPeaceMostly)
{
    Talker talker;
    ScriptedPlayer friendly(talker.world.server);
    friendly.load();
    // Lets the welcomes pass, so that they are not counted as answers.
    talker.listen(30);
    int answers = 0;
    for (int times = 0; times < 12; ++times) {
        friendly.say(talker.room, "So they say");
        // His friend's line is among them.
        answers += int(talker.listen(10).size()) - 1;
        answers += int(talker.say("Yes, so they say").size());
    }
    // Each of the 12 rounds has two lines that could be answered, one from each friend. One answer
    // to each would make 24, so fewer than half may get one.
    EXPECT_LT(answers, 12);
}

TEST(SmallTalk, MatesTalkInTheTribeAndNobodyDoesWhileTheyAreToKeepStill)
{
    Talker talker(BuildSettings::load().key("samplePlayer"));
    talker.listen(10);
    EXPECT_EQ(talker.say("How are you?").size(), 1U);
    // Calling populate() again changes the behaviour in the running world, and the same question
    // that was just answered now gets silence.
    talker.world.server.populate(Others::Still);
    EXPECT_TRUE(talker.say("How are you?").empty());
}
