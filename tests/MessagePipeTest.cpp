/*
 * Plays the game's chat against the test server's hub and checks which lines reach which log, in
 * what order, and how they count as unread. The fixture connects the pipe once in its constructor;
 * a test calls reconnect() again after removeHub() or after changing who the player is. From there
 * the path is the same: line() builds a record for the room that is current at that moment, hear()
 * publishes it and lets time pass, and texts() flattens a log for comparison. MessagePipe and
 * mainPlayer are globals, so the order of changes and reconnects within a test matters.
 */
#include "features/chat/MessagePipe.h"
#include "core/Constants.h"
#include "core/ServerTime.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

constexpr int newcomersRoom = -12;

// The sample player with his line to the hub, and a mate in his tribe.
class Pipe : public testing::Test {
protected:
    Pipe()
    {
        // The members are built before this body runs, so the game and its server are there to
        // connect to.
        reconnect();
        MessagePipe.message.connect(stage.life, [this] { ++told; });
    }

    // As at a start, and when the game comes back.
    void reconnect()
    {
        // The hub has to exist before it is initialised, and the time that passes afterwards lets
        // the subscriptions arrive. Without it, a record published next could find nobody
        // listening.
        MessagePipe.createHub();
        MessagePipe.initHub();
        game.advance(100);
    }

    // The newcomers' room -12 becomes "tribe-12"; the minus sign belongs to the name.
    static std::string channel(int roomId) { return concat("tribe", roomId); }
    bool listensTo(const std::string& name) { return game.server().hub().hasSubscribers(name); }

    // The channel is read from the pipe at the time of the call, so a record built before a change
    // of room still names the old one. A negative age dates the line in the future.
    static Json line(const std::string& text, int age = 0)
    {
        // Shared by all calls, so the timestamps run 1.25, 2.25 and so on. They tell lines apart
        // that have the same sender, id and second.
        static int number = 0;
        return {{"push_message_type", "chat"},
                {"text", text},
                {"messageType", 1},
                {"sender", "Kiwi7"},
                {"creationDate", serverNow() - age},
                {"id", 1000},
                {"timestamp", ++number + 0.25},
                {"channel", MessagePipe.room()}};
    }

    // A record without a channel goes to livebattle7. All are published before time passes, so
    // they arrive together in the given order.
    void hear(const std::vector<Json>& records)
    {
        for (const Json& record : records)
            game.server().hub().publish(record["channel"].text("livebattle7"), record);
        game.advance(100);
    }

    // A space follows each text, so a log of two lines reads "a b " and an empty one "".
    static std::string texts(const ChatLog& chat)
    {
        std::string all;
        for (const ChatMessage& each : chat.lines())
            all += each.text + ' ';
        return all;
    }

    TestGame game{{.player = TestGame::Who::Rich}};
    int told = 0;
};

} // namespace

TEST_F(Pipe, FollowsThePlayerFromRoomToRoomAndSaysHelloOnce)
{
    standin::ScriptedPlayer newcomer(game.server());
    newcomer.subscribe(channel(newcomersRoom));
    const std::string own = concat("user", mainPlayer.id);
    // A copy, because the steps below replace the player's tribe.
    const Tribe first = *mainPlayer.tribe;
    mainPlayer.trainer = true;
    mainPlayer.coachTribeID = -3;
    reconnect();

    // The tribe's room wins over the newcomers' room, which is used when there is no tribe; with
    // neither, the room is empty. The fourth step enters the newcomers' room for the first time
    // and greets, the sixth enters it again and must not.
    const struct {
        std::optional<int> tribe, newcomers;
        std::string room;
        std::size_t greetings = 0;
    } steps[] = {{{}, {}, ""},
                 {first.id, {}, channel(first.id)},
                 {77, newcomersRoom, "tribe77"},
                 {{}, newcomersRoom, channel(newcomersRoom), 1},
                 {first.id, newcomersRoom, channel(first.id)},
                 {{}, newcomersRoom, channel(newcomersRoom)}};
    std::string former = channel(first.id);
    for (const auto& step : steps) {
        // Goes to the room that is about to be left, so that the check for an empty log has
        // something to find if the log isn't cleared.
        hear({line("old")});
        // Throws away what the newcomer has just heard, or "old" would be counted among the
        // greetings.
        newcomer.takeRecords();
        mainPlayer.firstChatId = step.newcomers;
        mainPlayer.changeTribe(step.tribe ? std::optional(Tribe{.id = *step.tribe}) : std::nullopt, {});
        // Room, log and count must be right at once; the subscriptions below are given time first.
        EXPECT_EQ(MessagePipe.room(), step.room);
        EXPECT_EQ(texts(MessagePipe.messages), "") << step.room;
        EXPECT_EQ(MessagePipe.unreadMessage, 0);
        game.advance(100);
        EXPECT_TRUE(listensTo(own) && listensTo("tribe-3")) << step.room;
        EXPECT_TRUE(step.room.empty() || listensTo(step.room)) << step.room;
        // The newcomer has his own line to his room.
        EXPECT_FALSE(former != step.room && former != channel(newcomersRoom) && listensTo(former)) << former;
        former = step.room;

        const auto greetings = newcomer.takeRecords();
        ASSERT_EQ(greetings.size(), step.greetings) << step.room;
        if (!greetings.empty()) {
            EXPECT_EQ(greetings[0]["text"], "Hello");
            EXPECT_EQ(greetings[0]["sender"], mainPlayer.name);
        }
    }
}

TEST_F(Pipe, KeepsEachLineOnceTheNewestFirstAndCountsTheUnread)
{
    int changes = 0;
    MessagePipe.unreadChanged.connect(stage.life, [&] { ++changes; });
    const Json early = line("early", 10);
    // Two in the same second, one by somebody else with the same numbers.
    const Json late = line("late");
    // Same id, date and timestamp as late, but another sender and text, so it must count as a line
    // of its own.
    const Json twin = Json(late).set("sender", "Lime").set("text", "twin");
    // Five records hold three different lines. The one that is ten older comes third and still has
    // to end up last.
    hear({late, twin, early, late, early});
    EXPECT_EQ(texts(MessagePipe.messages), "twin late early ");
    EXPECT_EQ(MessagePipe.unreadMessage, 3);
    EXPECT_EQ(told, 3);
    EXPECT_EQ(changes, 3);

    MessagePipe.markAsRead();
    EXPECT_EQ(MessagePipe.unreadMessage, 0);
    EXPECT_EQ(changes, 4);

    // The game was put away; the hub tells it all again, and what was said meanwhile.
    MessagePipe.removeHub();
    game.advance(2000);
    reconnect();
    hear({early, late, twin, line("missed")});
    EXPECT_EQ(texts(MessagePipe.messages), "missed twin late early ");
    EXPECT_EQ(MessagePipe.unreadMessage, 1);

    // With the four lines already there this makes 49, of which the log keeps 40. The unread count
    // stops at 20.
    std::vector<Json> many;
    for (int count = 0; count < 45; ++count)
        many.push_back(line(toText(count), 1));
    hear(many);
    EXPECT_EQ(MessagePipe.unreadMessage, 20);
    EXPECT_EQ(MessagePipe.messages.lines().size(), 40U);
    const int heard = told;
    hear({early, late});
    EXPECT_EQ(told, heard) << "lines that a full chat has dropped came back";
}

TEST_F(Pipe, CountsALineOnceThoughTheDevicesClockLags)
{
    serverClock.timeDelta -= 1;
    // The age of -1 makes up for the second taken off the clock, so the line is dated one ahead of
    // what the device takes for now.
    const Json exact = line("exact", -1);
    hear({exact});
    MessagePipe.markAsRead();
    // What is read in an older room doesn't make it new again.
    MessagePipe.messages = {};
    // With the log emptied, the pipe can't know "exact" by its presence. Reading this much older
    // line must not move the reading mark back, or "exact" would count again.
    hear({line("old", 5000)});
    MessagePipe.markAsRead();
    reconnect();
    hear({exact});
    EXPECT_EQ(MessagePipe.unreadMessage, 0);
}

TEST_F(Pipe, SaysWhatWaitedForTheLineWhenTheGameComesBack)
{
    game.transport().setReachable(false);
    game.advance(100);
    // Accepted although the line is down. It has to outlive removeHub() too, which comes before
    // the connection returns.
    EXPECT_TRUE(MessagePipe.say("patience", MessagePipe.room()));
    MessagePipe.removeHub();
    game.transport().setReachable(true);
    reconnect();
    game.advance(2000);
    EXPECT_EQ(texts(MessagePipe.messages), "patience ");
}

TEST_F(Pipe, WhatABattlesChatHasMissedDoesNotReachTheNext)
{
    ChatMessage remark = ChatMessage::fromPlayer("well fought");
    remark.isLiveBattle = true;
    MessagePipe.subscribeForBattleChat(7);
    game.transport().setReachable(false);
    game.advance(100);
    // Three things wait for the line: a remark and a goodbye for battle 7, and a line for the
    // tribe's room. After the move to battle 8 just the last may still be delivered.
    hub->publish(Json::from(remark));
    MessagePipe.say("patience", MessagePipe.room());
    MessagePipe.sayGoodbye();
    MessagePipe.unsubscribeForBattleChat(7);

    standin::ScriptedPlayer other(game.server());
    other.subscribe("livebattle8");
    MessagePipe.subscribeForBattleChat(8);
    game.transport().setReachable(true);
    game.advance(20'000);
    EXPECT_EQ(texts(MessagePipe.messages), "patience ");
    EXPECT_TRUE(other.takeRecords().empty());
}

TEST_F(Pipe, TakesNoLineThatIsIncompleteOrFromARoomThatWasLeft)
{
    for (const char* key : {"creationDate", "sender", "id", "text", "timestamp", "messageType", "channel"})
        for (const Json& value : {Json(), Json::array({1}), Json("tribe")}) {
            // Any text will do as a sender or a text, so those two pairs are left out: 7 keys
            // times 3 values, less 2, makes 19 bad records.
            const bool isTextual =
                value.isText() && (std::string_view("sender") == key || std::string_view("text") == key);
            if (!isTextual)
                game.server().hub().publish(MessagePipe.room(), Json(line("x")).set(key, value));
        }
    // Built before the change of tribe, so it names the former room. It then comes over the
    // player's own channel, which stays open, and has to be refused by the channel it names.
    const Json late = line("late");
    mainPlayer.changeTribe(Tribe{.id = 77}, TribePosition::Member);
    game.server().hub().publish(concat("user", mainPlayer.id), late);
    game.advance(200);
    EXPECT_EQ(texts(MessagePipe.messages), "");
    EXPECT_EQ(MessagePipe.unreadMessage, 0);
}

TEST_F(Pipe, PutsRightWhatASenderOverdoes)
{
    const Json future = line("later", -100'000'000);
    hear({future, line(std::string(300'000, 'a')), line("a\n\n\nb")});
    for (const ChatMessage& each : MessagePipe.messages.lines()) {
        EXPECT_LE(each.creationDate, serverNow() + 2);
        EXPECT_LE(std::ssize(each.text), Constants.Messages_MessageMaxLength);
        EXPECT_EQ(each.text.find('\n'), std::string::npos);
    }
    MessagePipe.markAsRead();
    // Goes past the tolerance of 2, so "next" is newer than the date the future line was cut down
    // to. Had the mark been set by the original date, "next" would count as read.
    game.advance(3000);
    hear({line("next")});
    EXPECT_EQ(MessagePipe.unreadMessage, 1);
}

TEST_F(Pipe, GivesATrainerHisSchoolsLinesApart)
{
    constexpr int school = -3;
    // A function, so that each lesson gets a timestamp of its own and isn't taken for a
    // repetition.
    const auto fromSchool = [] { return line("lesson").set("channel", channel(school)); };
    // A trainee has the same room as his own.
    mainPlayer.changeTribe(Tribe{.id = school}, {});
    hear({fromSchool()});
    EXPECT_EQ(texts(MessagePipe.messages), "lesson ");

    int lessons = 0;
    MessagePipe.coachMessage.connect(stage.life, [&] { ++lessons; });
    mainPlayer.changeTribe(Tribe{.id = 5}, TribePosition::Member);
    mainPlayer.trainer = true;
    mainPlayer.coachTribeID = school;
    MessagePipe.subscribeForCoachChat(school);
    hear({fromSchool(), line("tribe")});
    EXPECT_EQ(texts(MessagePipe.coachMessages), "lesson ");
    EXPECT_EQ(texts(MessagePipe.messages), "tribe ");
    // One lesson and one tribe line: both logs add to the same count.
    EXPECT_EQ(MessagePipe.unreadMessage, 2);
    EXPECT_EQ(lessons, 1);

    MessagePipe.unsubscribeForCoachChat(school);
    mainPlayer.trainer = false;
    hear({fromSchool()});
    EXPECT_EQ(texts(MessagePipe.messages), "tribe ");
}

TEST_F(Pipe, WordsTheDeedsInALiveBattlesChatInTheReadersLanguage)
{
    // Without a channel, hear() sends the record to livebattle7.
    const auto say = [](const char* sender, const char* text) {
        Json record = line(text).set("sender", sender).set("isLiveBattle", true);
        record.erase("channel");
        return record;
    };
    const Json leaving = say("#System Message", R"(System "Ki"wi" left chat)");
    MessagePipe.subscribeForBattleChat(7);
    // The name itself contains a quote, so it has to be read up to the last one. A player who
    // types the same words keeps them unchanged, and so does a system line that tells of no known
    // deed.
    hear({leaving, say("Kiwi", R"(System "Ki"wi" left chat)"), say("#System Message", R"(System "Kiwi"Hello)")});
    std::vector<std::string> heard;
    for (const ChatMessage& each : MessagePipe.battleMessages.lines())
        heard.push_back(each.sender + '|' + each.text);
    EXPECT_EQ(heard, (std::vector<std::string>{R"(|System "Kiwi"Hello)", R"(Kiwi|System "Ki"wi" left chat)",
                                               R"(|Player "Ki"wi" left the chat)"}));
    EXPECT_EQ(MessagePipe.unreadMessage, 0);
}
