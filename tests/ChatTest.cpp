/*
 * Plays the message screen as the main player, while a scripted mate on the same server writes
 * lines and collects what reaches him. The tests type, tap and let time pass, then compare the
 * visible rows, the draft in the field, the requests sent and the mate's records. The chat depends
 * on the hub that the fixture creates and initialises before it opens the tab. Where an answer
 * matters, a test sets it beforehand or holds it back.
 */
#include "core/CommonScenes.h"
#include "core/Endpoints.h"
#include "core/ServerTime.h"
#include "data/TutorialData.h"
#include "features/chat/ChatEndpoints.h"
#include "features/chat/MessagePipe.h"
#include "features/tribe/TribeEndpoints.h"
#include "features/tutorial/TutorialHosts.h"
#include "scene/TableView.h"
#include "tests/AccountSteps.h"
#include "tests/ScriptedPlayer.h"

using namespace standin;

namespace {

using Texts = std::vector<std::string>;

// A new player in the newcomers' room, and another who has no game.
class Chat : public testing::Test {
protected:
    Chat()
    {
        mate.load();
        // Without a verified number the first line would be held up by the question for one.
        mainPlayer.mobileNumberVerified = true;
        MessagePipe.createHub();
        MessagePipe.initHub();
        openTab(MessagesParams::chatTab);
    }

    void openTab(int tab)
    {
        game.open(MessagesParams::scenePath, MessagesParams{.selectedTab = tab});
        game.advance(300);
    }

    void openSchool(int trainedPlayers = 0)
    {
        game.setLevel(50);
        // The values are set before the tab is opened, so that the screen is built from them.
        mainPlayer.coachTest = mainPlayer.mobileNumberVerified = true;
        mainPlayer.numberOfTrainedPlayers = trainedPlayers;
        openTab(MessagesParams::schoolTab);
    }

    void answerTrainerQuestion(const std::string& answer)
    {
        push(game, "trainerStatus");
        push(game, answer);
    }

    Json lineOfMate(const std::string& text, Seconds age = 0) const
    {
        // The id is the time of sending, so two lines of the same age made in the same second
        // share an id. Tests that need many lines give each an age of its own.
        const Seconds sentAt = serverNow() - age;
        return {{"push_message_type", "chat"},
                {"messageType", 1},
                {"text", text},
                {"sender", "Mate"},
                {"creationDate", sentAt},
                {"id", sentAt},
                {"timestamp", age + 0.5},
                {"channel", MessagePipe.room()}};
    }

    void write(const std::string& text)
    {
        fillIn(game, "messageField", text);
        push(game, "send");
    }

    std::string draft() const { return game.get<TextField>("messageField").text(); }

    // Of the rows in sight, from the top.
    Texts shown(std::string_view part = "text") const
    {
        Texts texts;
        // The table has a row only for what is in sight, and the first null ends the list.
        for (int index = 0; const Group* row = game.get<TableView>("chatLines").row(index); ++index)
            texts.push_back(partOf(*row, part).text());
        return texts;
    }

    static Text& partOf(const Group& row, std::string_view part)
    {
        // The row must contain a Text with this id, because the result is dereferenced.
        Text* found = nullptr;
        row.forEachDescendant([&](DisplayObject& object) {
            if (object.id == part)
                found = dynamic_cast<Text*>(&object);
        });
        return *found;
    }

    // All that the mate has heard.
    Texts heardByMate()
    {
        // Each call empties the mate's records, so it returns only the lines since the call
        // before.
        Texts texts;
        for (const Json& record : mate.takeRecords())
            if (record["push_message_type"].text() == "chat")
                texts.push_back(record["text"].text());
        return texts;
    }

    // The mate is in another room, so a subscriber here can only be the player.
    bool isInSchool() { return game.server().hub().hasSubscribers("tribe-1"); }

    TestGame game{TestGame::Options{.player = TestGame::Who::Fresh}};
    ScriptedPlayer mate{game.server()};
};

} // namespace

TEST_F(Chat, TwoWhoWriteInTheSameSecondSeeBothLines)
{
    fillIn(game, "messageField", "Hi!");
    // The mate's line arrives while the player's own is still in the field, and both are sent
    // within one second.
    mate.publish(lineOfMate("سلام"));
    game.press({"return"});
    game.advance(200);

    EXPECT_EQ(draft(), "");
    EXPECT_EQ(heardByMate(), (Texts{"سلام", "Hi!"}));
    ASSERT_EQ(shown().size(), 2U);
    const auto& table = game.get<TableView>("chatLines");
    for (int index : {0, 1}) {
        const Text& text = partOf(*table.row(index), "text");
        // With equal times either line may be on top, so a row is recognised by its text and not
        // by its index.
        const bool isOwn = text.text() == "Hi!";
        EXPECT_EQ(partOf(*table.row(index), "sender").text(), isOwn ? mainPlayer.name : "Mate");
        EXPECT_EQ(text.contentBounds().centre().x > stage.centre().x, isOwn);
    }
}

TEST_F(Chat, CountsAsReadWhileItsScreenIsThere)
{
    // Another tab of the same screen is enough for a line to count as read, whereas on the home
    // screen it does not.
    openTab(MessagesParams::inboxTab);
    mate.publish(lineOfMate("one"));
    game.advance(2000);
    EXPECT_EQ(MessagePipe.unreadMessage, 0);

    game.open("Scenes.Home");
    mate.publish(lineOfMate("two"));
    game.advance(200);
    EXPECT_EQ(MessagePipe.unreadMessage, 1);
    openTab(MessagesParams::chatTab);
    EXPECT_EQ(MessagePipe.unreadMessage, 0);
    EXPECT_EQ(shown(), (Texts{"two", "one"}));
}

TEST_F(Chat, ShowsTheNewestLinesEachInARowAsHighAsItNeeds)
{
    std::string longText;
    for (int count = 0; count < 60; ++count)
        longText += "بادمجان و watermelon\n";
    for (int age = 1; age <= 45; ++age)
        mate.publish(lineOfMate(age % 3 == 0 ? longText : concat("line ", age), age));
    game.advance(200);

    auto& table = game.get<TableView>("chatLines");
    ASSERT_EQ(table.rowCount(), ChatLog::capacity);
    EXPECT_EQ(shown().at(0), "line 1");
    for (int index = 0; index < table.rowCount(); ++index) {
        // A row exists only while it is in sight, so each is scrolled to before it is measured.
        table.scrollToRow(index);
        const Group* row = table.row(index);
        ASSERT_TRUE(row);
        const DisplayObject& bubble = row->child(row->childCount() - 1);
        const Text& text = partOf(*row, "text");
        EXPECT_FALSE(text.layout().isCut());
        // The long text has 60 line breaks, so fewer than 30 lines mean that they are not all
        // kept. The check above rules out that the layout merely cut off the rest.
        EXPECT_LT(text.layout().lineCount(), 30);
        EXPECT_GE(bubble.height(), text.height());
        // Together with the line before, this keeps the text inside its bubble and the bubble
        // inside its row, so that neighbouring rows do not overlap.
        EXPECT_LE(bubble.bounds().bottom(), row->touchArea->bottom());
    }
}

TEST_F(Chat, KeepsWhatCantBeSentAndQueuesWhatCan)
{
    // Without a hub a line has nowhere to go and must stay in the field. With a hub that is merely
    // cut off, the field is emptied and the line waits for the connection.
    MessagePipe.removeHub();
    write("patience");
    EXPECT_EQ(draft(), "patience");

    MessagePipe.createHub();
    MessagePipe.initHub();
    game.advance(200);
    game.transport().setReachable(false);
    game.advance(200);
    push(game, "send");
    EXPECT_EQ(draft(), "");
    game.transport().setReachable(true);
    // Leaves time to connect again. The line must then appear once, although it was pushed twice.
    game.advance(20'000);
    EXPECT_EQ(shown(), Texts{"patience"});
}

TEST_F(Chat, AsksForAPhoneNumberBeforeTheFirstLineAndKeepsItMeanwhile)
{
    mainPlayer.mobileNumberVerified = false;
    write("  ");
    EXPECT_EQ(scenes.overlayPath(), "") << "blanks are no line";
    write("Hello there");
    EXPECT_EQ(scenes.overlayPath(), GetPhoneNumberParams::scenePath);
    // Leaving the question must not cost the player his text.
    escapeTo(game, "");
    EXPECT_EQ(draft(), "Hello there");

    push(game, "send");
    const std::string code = askForCode(game, "09123456789");
    // Types a code that is wrong whatever the right one is: "1", or "2" if the code happens to be
    // "1".
    fillIn(game, "mobileField", code == "1" ? "2" : "1");
    push(game, "confirmButton");
    closeAlert(game);
    game.advance(overlayPause);
    EXPECT_EQ(heardByMate(), Texts{});

    fillIn(game, "mobileField", code);
    push(game, "confirmButton");
    // The right code sends the line that was waiting, without another push of the send button.
    EXPECT_EQ(heardByMate(), Texts{"Hello there"});
    EXPECT_EQ(draft(), "");
    EXPECT_EQ(scenes.overlayPath(), "");
}

TEST_F(Chat, CopiesALineAndThanksForAReportOnceItHasArrived)
{
    mate.publish(lineOfMate("OK"));
    game.advance(200);
    push(game, "bubble");
    push(game, "Copy");
    EXPECT_EQ(platform.desktop->clipboard(), "OK");

    game.answer(API_TribeReportChat, Refusal{ErrorCode::Inconsistency});
    push(game, "bubble");
    push(game, "⚠ Report");
    ASSERT_TRUE(showsAlert(game, "Chat Text"));
    closeAlert(game);

    game.answer(API_TribeReportChat, Json::object());
    push(game, "bubble");
    // Holds the server's answer back, so the thanks must not show yet. They may appear only after
    // the release.
    game.hold();
    push(game, "⚠ Report");
    EXPECT_FALSE(game.shows(Language["Report a harmful message"]));
    game.release();
    EXPECT_TRUE(showsAlert(game, "Report a harmful message"));
    const Json report = game.requests(API_TribeReportChat).back();
    EXPECT_EQ(report["player_name"].text(), "Mate");
    EXPECT_EQ(report["message"].text(), "OK");
}

TEST_F(Chat, MovesIntoTheSchoolAndOutOfItOnlyWhenTheServerAgrees)
{
    openSchool();
    EXPECT_TRUE(game.shows("schoolDescription"));
    answerTrainerQuestion("Yes");
    EXPECT_TRUE(isInSchool());
    EXPECT_FALSE(game.shows("schoolDescription"));
    write("Welcome!");
    EXPECT_EQ(shown(), Texts{"Welcome!"});
    // The mate is still in the newcomers' room, so a line written in the school must not reach
    // him.
    EXPECT_EQ(heardByMate(), Texts{});

    // The server refuses the wish to leave, so the player has to stay subscribed to the school.
    game.answer(API_TribeCoach, Refusal{ErrorCode::Inconsistency});
    answerTrainerQuestion("No");
    closeAlert(game);
    EXPECT_TRUE(isInSchool());
    // Saying yes again while he is already in must not empty the list of lines.
    answerTrainerQuestion("Yes");
    EXPECT_EQ(shown(), Texts{"Welcome!"});

    answerTrainerQuestion("No");
    EXPECT_FALSE(isInSchool());
    EXPECT_TRUE(game.shows("schoolDescription"));
}

TEST_F(Chat, ShowsATrainerWhatHeHasAchieved)
{
    openSchool(12);
    mainPlayer.trainer = true;
    // The tab was first built for a player who is no trainer, so it is opened again.
    openTab(MessagesParams::schoolTab);
    EXPECT_EQ(game.text("traineeProgress"), "Level 3: 12 of 15 trained");
    // Another finishes.
    ++mainPlayer.numberOfTrainedPlayers;
    // The count was raised without the screen knowing. The record says nothing of trainees; its
    // arrival alone makes the screen read the count again.
    game.server().hub().publish(Hub::everyone, {{"push_message_type", "news"}});
    game.advance(200);
    EXPECT_EQ(game.text("traineeProgress"), "Level 3: 13 of 15 trained");
    push(game, "trainingReward");
    EXPECT_EQ(game.text("goldAmount"), "+ 300,000");
    escapeTo(game, "");

    // The list may name the trainer himself. That says nothing of his position in a tribe.
    const auto trainee = [](int id, const char* name, int level) {
        return Json{{"id", id},   {"name", name},   {"tribe_permission", 3}, {"xp", 0},
                    {"rank", id}, {"level", level}, {"avatar_id", 1}};
    };
    game.answer(API_TribeMembers,
                Json{{"members", Json::Array{trainee(mainPlayer.id, "I", 50), trainee(9, "Pip", 4)}}});
    push(game, "newTrainee");
    // This flag asks for the trainer's pupils instead of the members of a tribe.
    EXPECT_TRUE(game.requests(API_TribeMembers).back()["coach_tribe"].boolean());
    EXPECT_TRUE(game.shows("Pip"));
    EXPECT_TRUE(game.shows("Level 4"));
    EXPECT_EQ(mainPlayer.positionInTribe, TribePosition::None);
}

TEST_F(Chat, TheTutorialLetsAPlayerOnlyBecomeATrainer)
{
    openSchool();
    bool isDone = false;
    // The callback runs when the step of the tutorial is finished, which must happen only once the
    // player has become a trainer.
    EXPECT_TRUE(tutorialHosts.perform(*scenes.current(), {.key = "pointAtTrainerStatus", .isTutorial = true},
                                      [&] { isDone = true; }));
    answerTrainerQuestion("No");
    EXPECT_FALSE(isDone || mainPlayer.trainer);
    // The question is still open after the no, so the answer is pushed without touching
    // trainerStatus again.
    push(game, "Yes");
    game.advance(1000);
    EXPECT_TRUE(isDone && mainPlayer.trainer);
}
