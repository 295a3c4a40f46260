/*
 * Checks the inbox from the server's records to the rows on screen. Most tests set the reply of an
 * endpoint, open the messages scene and press its buttons by their labels, then look at the
 * requests sent, the player's tribe and the current scene. Two tests let the test server decide
 * instead, with a ScriptedPlayer as the other person. The wording of the messages is checked
 * without a scene, straight from fetchSystemMessages.
 */
#include "server/Inbox.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/chat/ChatEndpoints.h"
#include "features/chat/Message.h"
#include "features/tribe/TribeEndpoints.h"
#include "model/Card.h"
#include "model/Player.h"
#include "platform/Phone.h"
#include "scene/TableView.h"
#include "scene/Text.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

using standin::Fault;

namespace {

const std::string messagesScene = MessagesParams::scenePath;

// The tribe is in intmetadata1 and the applicant in intmetadata2; the answer has to send them back
// as tribe_id 7 and new_member_id 55.
Json joinRequest(int id, const char* name = "Plum")
{
    return {{"id", id},           {"message_type", 2}, {"strmetadata", name}, {"intmetadata1", 7},
            {"intmetadata2", 55}, {"text", ""},        {"created_at", 1000}};
}

// The text holds the rank of the inviting tribe, and strmetadata its name.
Json invitation(int id)
{
    return {{"id", id}, {"message_type", 4}, {"strmetadata", "Fig"}, {"intmetadata1", 9}, {"text", "1200"}};
}

struct Inbox : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};

    // The reply must be set before the scene opens, because opening asks for it. The path has to
    // be the one that the chosen tab reads, and the 300 ms let the reply arrive.
    void openWith(Json::Array messages, std::string_view path = API_FetchSystemMessages,
                  int tab = MessagesParams::inboxTab)
    {
        game.answer(path, Json{{"messages", std::move(messages)}});
        game.open(messagesScene, MessagesParams{.selectedTab = tab});
        game.advance(300);
    }

    void press(const std::string& name)
    {
        game.tap(name);
        game.advance(500);
    }

    // Gives the wording of one record, or nothing if its kind is skipped. The callbacks write to a
    // local variable, so the reply has to arrive during the advance below. A failed request fails
    // the test.
    std::vector<std::string> texts(const Json& record)
    {
        std::vector<std::string> found;
        game.answer(API_FetchSystemMessages, Json{{"messages", Json::array({record})}});
        fetchSystemMessages(
            [&](const std::vector<Message>& messages) {
                for (const Message& message : messages)
                    found.push_back(message.text);
            },
            [](const Failure& failure) { ADD_FAILURE() << failure.text; });
        game.advance(300);
        return found;
    }
};

} // namespace

TEST_F(Inbox, EachKindIsWordedInTheLanguageOfTheGame)
{
    // Whichever card comes first will do, as its name is looked up and not written into the
    // expectation.
    const int kiwi = Card.baseCards().begin()->first;
    const std::string kiwiName = Card.baseCardWithId(kiwi)->name;
    const int self = mainPlayer.id;
    // Each record stands beside its English wording. Missing details shorten it: a join request
    // without a level loses its whole bracket. Gold is cut to thousands and not rounded, so
    // 2345678 becomes 2,345 K. A promotion is worded by whether intmetadata1 is the player's own
    // id. In a prize, unknown card ids are left out, and a list that can't be read names no cards.
    const std::tuple<Json, std::string> cases[] = {
        {{{"message_type", 0}, {"text", "Hi"}}, "Hi"},
        {{{"message_type", 1}, {"text", "News"}, {"text_fa", "خبر"}}, "News"},
        {{{"message_type", 2}, {"strmetadata", "Plum"}, {"text", "12345"}, {"text_fa", "31"}},
         "Plum wants to join your tribe (Rank: 12,345, Level: 31)"},
        {{{"message_type", 2}, {"strmetadata", "Plum"}, {"text", "12345"}}, "Plum wants to join your tribe"},
        {{{"message_type", 3}, {"strmetadata", "Jam"}}, "You're in! Welcome to Jam."},
        {{{"message_type", 4}, {"strmetadata", "Fig"}, {"text", "9"}}, "Fig invites you to their tribe (Rank: 9)"},
        {{{"message_type", 6}, {"strmetadata", "Fig"}}, "Fig poked you. Wakey wakey!"},
        {{{"message_type", 7}, {"text_fa", "سلام"}}, "سلام"},
        {{{"message_type", 7}}, Language["message not set"]},
        {{{"message_type", 8}, {"text", "Bye"}}, "Bye"},
        {{{"message_type", 9}, {"strmetadata", "Fig"}}, "Fig removed you from the tribe."},
        {{{"message_type", 10}, {"strmetadata", "Fig"}, {"intmetadata1", self}, {"text", mainPlayer.name}},
         "Congratulations! Fig made you an elder."},
        {{{"message_type", 10}, {"strmetadata", "Fig"}, {"intmetadata1", self + 1}, {"text", "Plum"}},
         "Fig made Plum an elder."},
        {{{"message_type", 11}, {"strmetadata", "Fig"}, {"intmetadata1", self}},
         "Fig made you a regular member again."},
        {{{"message_type", 11}, {"strmetadata", "Fig"}, {"text", "Plum"}}, "Fig made Plum a regular member again."},
        {{{"message_type", 12}, {"strmetadata", "Plum"}}, "Plum accepted the invitation to your tribe."},
        {{{"message_type", 13}, {"strmetadata", "Plum"}}, "Plum has joined the tribe. Say hello!"},
        {{{"message_type", 14}, {"strmetadata", "Plum"}, {"intmetadata2", 2345678}},
         "Plum donated 2,345 K gold to the tribe."},
        {{{"message_type", 15}, {"strmetadata", "Fig"}, {"text", "Plum"}}, "Fig removed Plum from the tribe."},
        {{{"message_type", 16},
          {"strmetadata", concat("[", kiwi, ", 99999999]")},
          {"intmetadata1", 7},
          {"intmetadata2", 3}},
         concat("Your prize for round 3 of the ", Language["League Crystal"], " I league: ", kiwiName)},
        {{{"message_type", 16}, {"strmetadata", "nonsense"}, {"intmetadata1", 1}},
         concat("Your prize for round 0 of the ", Language["League Legend"], " league: ")},
    };
    for (const auto& [record, expected] : cases) {
        const auto found = texts(record);
        ASSERT_EQ(found.size(), 1) << record.dump();
        // The texts carry left-to-right marks, which can't be seen in a failure message, so they
        // are taken out before comparing.
        EXPECT_EQ(replaceAll(found[0], "\u200E", ""), expected);
    }
    EXPECT_NE(texts({{"message_type", 5}, {"strmetadata", "Fig"}}).at(0).find("Fig"), std::string::npos);
    // A record of a kind without wording is dropped, not shown as an empty message.
    EXPECT_TRUE(texts({{"message_type", 17}, {"text", "Later"}}).empty());

    // With both texts present, the language of the game decides between them. Numbers in the
    // wording also change to Persian digits and separators.
    Language.setLanguagePrefrence("fa");
    EXPECT_EQ(texts({{"message_type", 7}, {"text", "Hi"}, {"text_fa", "سلام"}}).at(0), "سلام");
    EXPECT_TRUE(texts({{"message_type", 2}, {"strmetadata", "Plum"}, {"text", "1200"}, {"text_fa", "31"}})
                    .at(0)
                    .ends_with("(رتبه: ۱،۲۰۰، سطح: ۳۱)"));
}

TEST_F(Inbox, ALongMessageIsShownWhole)
{
    // The server's clock is moved away from the local one. The message's age must be reckoned by
    // serverNow(), where 7200 seconds make the 2 hours expected below.
    serverClock.timeDelta = 5000;
    std::string speech;
    for (int count = 0; count < 150; ++count)
        speech += "melon ";
    openWith(
        {Json{{"id", 1}, {"message_type", 7}, {"text", speech}, {"created_at", serverNow() - 7200}}, joinRequest(2)});
    const Text& text = game.get<Text>(speech);
    // The text may neither shrink nor be cut to fit; the row has to grow with it.
    EXPECT_FALSE(text.hasShrunk() || text.layout().isCut());
    EXPECT_TRUE(game.shows("2 hr ago"));
    // The next row begins below it.
    EXPECT_GT(game.get("messages.row1").contentBounds().top(), text.contentBounds().bottom());
}

TEST_F(Inbox, AnAnsweredRequestKeepsItsTextAndLosesItsButtons)
{
    struct Case {
        const char* button;
        const char* decision;
    };
    for (const auto& [button, decision] : {Case{"Accept", "approve"}, Case{"Reject", "reject"}}) {
        // One request and 19 further messages make the list long enough for the request to be
        // scrolled out of sight.
        Json::Array messages{joinRequest(41)};
        for (int id = 1; id < 20; ++id)
            messages.push_back({{"id", id}, {"message_type", 7}, {"text", "Hello"}});
        openWith(messages);

        // A refused answer decides nothing, so all three buttons must remain for another try.
        game.answer(API_AcceptJoinRequest, standin::Refusal{77});
        press(button);
        press("OK");
        EXPECT_TRUE(game.shows("Accept") && game.shows("Reject") && game.shows("Profile"));

        game.answer(API_AcceptJoinRequest, Json::object());
        press(button);
        const Json sent = game.requests(API_AcceptJoinRequest).back();
        // Both buttons use the same endpoint and differ in this field alone.
        EXPECT_EQ(sent["decision"], decision);
        EXPECT_EQ(sent["req_id"], 41);
        EXPECT_EQ(sent["tribe_id"], 7);
        EXPECT_EQ(sent["new_member_id"], 55);
        auto& list = game.get<TableView>("messages");
        // Scrolling to the end and back takes the answered row off the screen and shows it again.
        // The buttons must stay away then too, not merely vanish at the press.
        list.scrollTo(list.maxOffset());
        list.scrollTo(0);
        EXPECT_TRUE(game.shows("\u200EPlum wants to join your tribe"));
        EXPECT_FALSE(game.shows("Accept") || game.shows("Reject") || game.shows("Profile"));
    }
}

TEST_F(Inbox, AChiefLetsInWhoHasAskedTheServer)
{
    // The tribe is set to take members by request, and the chief's older messages are removed, so
    // that "Accept" can only mean the applicant's row.
    game.changeAccount([](standin::Call& call, standin::Account& chief) {
        auto tribe = chief.tribe(call).value();
        tribe.status = Tribe_Status_Invite_Only;
        call.database.save(tribe);
        // The sample player's others to decide on.
        for (const auto& message : call.database.where<standin::InboxMessage>("player_id", chief.id))
            call.database.remove(message);
    });
    standin::ScriptedPlayer applicant(game.server());
    applicant.load();
    // His level is raised to the one at which tribes open, before he asks to join.
    applicant.changeAccount(
        [](standin::Call& call, standin::Account& account) { account.level = call.tuning.UnlockLevel_Tribe; });
    applicant.post(API_JoinRequest, {{"tribe_id", mainPlayer.tribe->id}});
    game.open(messagesScene, MessagesParams{.selectedTab = MessagesParams::inboxTab});
    game.advance(300);
    press("Accept");
    // No reply was set here, so the request and the chief's decision both went through the
    // server's own rules, and its account shows the result.
    EXPECT_EQ(applicant.account().tribeId, mainPlayer.tribe->id);
    EXPECT_FALSE(game.shows("Accept"));
}

TEST_F(Inbox, AMemberIsWarnedBeforeHeAcceptsAnInvitation)
{
    const Json newTribe = Json::parse(R"({"id": 9, "name": "Jam", "description": "", "gold": 5, "rank": 2, "score": 3,
                                          "donates_number": 0})")
                              .value();
    // The player is already in a tribe, so accepting would cost him that one and a question comes
    // first. Cancel must leave the request unsent.
    openWith({invitation(3)});
    press("Accept");
    press("Cancel");
    EXPECT_TRUE(game.requests(API_AcceptInviteRequest).empty());

    press("Accept");
    game.answer(API_AcceptInviteRequest, Json{{"tribe", newTribe}});
    press("OK");
    EXPECT_EQ(mainPlayer.tribe->id, 9);
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);

    // Without a tribe there is nothing to lose, so the same button now works at once, with no
    // question between.
    mainPlayer.changeTribe({}, TribePosition::None);
    game.advance(50);
    openWith({invitation(4), joinRequest(5)});
    EXPECT_FALSE(game.shows("Profile")) << "he has no tribe that could let anybody in";
    game.answer(API_AcceptInviteRequest, Json{{"tribe", newTribe}});
    // The join request beside it shows no buttons, so this label belongs to the invitation. The 2
    // requests counted below are this one and the one confirmed earlier.
    press("Accept");
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    EXPECT_EQ(game.requests(API_AcceptInviteRequest).size(), 2);

    // He may be in yet another tribe by now.
    openWith({invitation(3)});
    // With the reply lost, the game can't know whether the server has changed his tribe. It
    // therefore offers a reload instead of going on with the old state.
    game.answer(API_AcceptInviteRequest, Fault::Lost);
    press("Accept");
    press("OK");
    EXPECT_EQ(game.text("Done Button"), Language["Reload"]);
}

TEST(NewMember, ReadsHisChiefAsSoonAsHeHasAcceptedTheInvitation)
{
    TestGame game{{.player = TestGame::Who::Fresh}};
    // A fresh player is brought to the level at which he may join a tribe before he is invited.
    game.setLevel(Constants.Player_TribeJoinLevelLimit);
    standin::ScriptedPlayer chief(game.server());
    chief.load(BuildSettings::load().key("samplePlayer"));
    chief.post(API_SendInviteRequest, {{"invitee_name", mainPlayer.name}});
    // The broadcast is sent before the player joins, so he can find it only if messages older than
    // his membership count.
    chief.post(API_BroadcastChiefMassage, {{"title", "Welcome"}, {"message", "Good to have you."}});

    game.open(messagesScene, MessagesParams{.selectedTab = MessagesParams::inboxTab});
    game.advance(300);
    // Before he has a tribe, the third tab has another use. After the acceptance, the scene opened
    // at the same tab shows the chief's words.
    EXPECT_EQ(game.text("tab3"), "School");
    game.tap("Accept");
    game.advance(500);
    game.open(messagesScene, MessagesParams{.selectedTab = 3});
    game.advance(300);
    EXPECT_TRUE(game.shows("Good to have you."));
}

TEST_F(Inbox, OnlyWebPagesAreOpened)
{
    // Other schemes, an empty link and a plain name must give no button at all, instead of one
    // that does nothing. The message itself is still listed.
    for (const char* link : {"file:///etc/passwd", "intent://scan", "javascript:alert(1)", "", "Plum"}) {
        openWith({Json{{"id", 1}, {"message_type", 1}, {"text", "News"}, {"strmetadata", link}}});
        EXPECT_FALSE(game.shows("More")) << link;
    }
    openWith({Json{{"id", 1}, {"message_type", 1}, {"text", "News"}, {"strmetadata", "https://example.com/a"}}});
    press("More");
    // The whole list is compared, so the page is opened once and none of the earlier links was.
    EXPECT_EQ(phone.openedURLs, std::vector<std::string>{"https://example.com/a"});
}

TEST_F(Inbox, TheChiefsNewsHaveTitlesAndNoButtons)
{
    // Broadcasts have their own endpoint and tab, so both are passed here in place of the
    // defaults.
    openWith({Json{{"id", 1}, {"message_type", 18}, {"strmetadata", "Raid"}, {"text", "Tonight at nine"}}},
             API_FetchTribeBroadcastMessages, 3);
    EXPECT_TRUE(game.shows("Raid") && game.shows("Tonight at nine"));
    // Pressing the tab asks again, and the refusal must replace the earlier news with a notice.
    game.answer(API_FetchTribeBroadcastMessages, standin::Refusal{77});
    press("tab3");
    EXPECT_TRUE(game.shows(Language["Network error"]));
}

TEST_F(Inbox, SaysWhenThereIsNothingAndWhenItCantBeRead)
{
    // An empty list is a proper answer and gets its own notice. An object without a list, as in
    // the first case below, counts as a failure just like a refusal.
    openWith({});
    EXPECT_TRUE(game.shows("noMessages"));
    for (const standin::Substitute& failure : std::vector<standin::Substitute>{Json::object(), standin::Refusal{100}}) {
        game.answer(API_FetchSystemMessages, failure);
        press("tab2");
        EXPECT_EQ(scenes.overlayPath(), "Scenes.AlertOverlay");
        press("OK");
        // The waiting sign must go after a failure as well, or the tab would seem to be loading
        // for ever.
        EXPECT_FALSE(game.shows("activityIndicator"));
    }
}
