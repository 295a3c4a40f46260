/*
 * Drives the tribe screen through the real client and checks what the player then sees in the
 * list, the menus, the alerts and the tabs. The fixture sets the account's position, prepares the
 * member list and opens the scene; after that a test taps, pushes records and reads rows by their
 * index. An answer has to be prepared before the step that makes the game ask for it. Most helpers
 * let game time run on after they act, so that the next check meets a settled screen.
 */
#include "core/CommonScenes.h"
#include "features/chat/MessagePipe.h"
#include "features/navigation/TribeScenes.h"
#include "features/tribe/TribeEndpoints.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "scene/Switch.h"
#include "scene/TableView.h"
#include "server/Account.h"
#include "tests/TestGame.h"
#include "ui/Screen.h"

#include <gtest/gtest.h>

namespace {

// The strangers in a long list take ids from 100 upwards, so these two stay clear of them.
constexpr int elderId = 9001;
constexpr int memberId = 9002;

// One member as the server would list him. Seven digits of experience make the grouping visible:
// 1234567 has to appear as 1,234,567.
Json recordOf(int id, const char* name, TribePosition position, int rank, int status)
{
    return {{"id", id},       {"name", name},    {"tribe_permission", int(position)},
            {"xp", 1234567},  {"rank", rank},    {"level", 9},
            {"avatar_id", 2}, {"status", status}};
}

// The player's tribe, in which he has an elder and a member beside him.
class TribeManagement : public testing::Test {
protected:
    // The account changes first, because the load is what brings the new position into the client.
    // The load also has to precede open(), which reads mainPlayer.id for the list. Passing through
    // the home scene means that the tribe scene is entered anew on each call.
    void openAs(TribePosition position)
    {
        game.changeAccount([&](standin::Call&, standin::Account& account) { account.position = position; });
        ASSERT_FALSE(game.load());
        game.open(HomeParams::scenePath);
        open(position);
    }

    void open(TribePosition position, int strangers = 0)
    {
        // Comes before the scene opens, since opening it sends the request for the members.
        listMembers(position, strangers);
        game.open(TribeManagerParams::scenePath);
        game.advance(300);
    }

    // The next time that the game asks.
    void listMembers(TribePosition position, int strangers = 0)
    {
        // Given with ranks 30, 20, 10, so that only sorting can bring them into order. On the
        // screen row 0 is the elder, row 1 the player and row 2 the member, and the tests below
        // count on these places.
        Json::Array members{recordOf(memberId, "Lemon", TribePosition::Member, 30, Player_Status_Online),
                            recordOf(mainPlayer.id, "Me", position, 20, Player_Status_Offline),
                            recordOf(elderId, "Elderberry", TribePosition::Elder, 10, Player_Status_Invisible)};
        // The number is both id and rank. After the three above, the stranger with id 108
        // therefore stands in row 3 + 8 = 11.
        for (int rank = 100; rank < 100 + strangers; ++rank)
            members.push_back(recordOf(rank, "Fig", TribePosition::Member, rank, Player_Status_Offline));
        game.answer(API_TribeMembers, Json{{"members", Json::array(members)}});
    }

    // The texts of a row, from the back to the front. Rows are counted from 0.
    std::vector<std::string> row(int index)
    {
        // A mate with a title has five texts: rank, name, title, experience, button. A plain
        // member has no title and so only four, which is how the tests notice a promotion or a
        // demotion.
        std::vector<std::string> texts;
        game.get<Group>(concat("members.row", index)).forEachDescendant([&](DisplayObject& object) {
            if (const auto* text = dynamic_cast<Text*>(&object))
                texts.push_back(text->text());
        });
        return texts;
    }

    // The light is judged by its picture, so anything but the green one counts as not online.
    bool isOnline(int index)
    {
        return game.get<Image>(concat("members.row", index, ".light")).pictureName() == "Members/light-green.png";
    }

    // Looks for the button inside the one row, since other rows have buttons with the same id, and
    // then taps at its place rather than by its name.
    void tapInRow(int index, const std::string& button)
    {
        Ref<DisplayObject> found;
        game.get<Group>(concat("members.row", index)).forEachDescendant([&](DisplayObject& object) {
            if (object.id == button)
                found = object;
        });
        // A failed ASSERT leaves only this helper. The test that called it goes on, so its later
        // checks may fail as well.
        ASSERT_TRUE(found) << button;
        game.tapAt(found->localToContent());
        game.advance(300);
    }

    // For the rows of mates only: the player's own row has "Leave" where theirs have "More".
    void choose(int index, const char* button)
    {
        tapInRow(index, "More");
        game.tap(button);
        game.advance(300);
    }

    void dismiss()
    {
        game.pressBack();
        game.advance(500);
    }

    // Waits first, so that a request just sent can be answered and its alert can appear. The
    // result is empty when no alert shows.
    std::string notice()
    {
        game.advance(500);
        return game.shows("alertText") ? game.text("alertText") : "";
    }

    // Hands the record straight to the listeners of the pipe, without the server taking part. The
    // server's own account is therefore unchanged by a pushed removal.
    void push(Json record)
    {
        MessagePipe.pushed.emit(record);
        game.advance(300);
    }

    // Each test gets a game of its own, but the calls of openAs within one test share it, along
    // with the answers prepared so far.
    TestGame game{{.player = TestGame::Who::Rich}};
};

} // namespace

TEST_F(TribeManagement, ThePositionDecidesOnTheTabs)
{
    // The number is that of the last tab, counted from 1. For an elder, button 3 has to exist and
    // button 4 must not. Somebody without a position gets the same two tabs as a member.
    const std::pair<TribePosition, int> cases[] = {
        {TribePosition::Member, 2}, {TribePosition::Elder, 3}, {TribePosition::Chief, 4}, {TribePosition::None, 2}};
    for (const auto& [position, tabs] : cases) {
        openAs(position);
        const TabBar& bar = *Screen::current()->bar;
        EXPECT_TRUE(bar.button(tabs)) << int(position);
        EXPECT_FALSE(bar.button(tabs + 1)) << int(position);
        EXPECT_EQ(game.shows("Chief's News"), position == TribePosition::Chief);
    }
}

TEST_F(TribeManagement, MembersStandByRankWithTheirTitlesAndLights)
{
    openAs(TribePosition::Member);
    EXPECT_EQ(row(0), (std::vector<std::string>{"10.", "Elderberry", "Elder", "1,234,567", "More"}));
    // The player's own row offers "Leave", and as a plain member he has no title between name and
    // experience.
    EXPECT_EQ(row(1), (std::vector<std::string>{"20.", "Me", "1,234,567", "Leave"}));
    EXPECT_EQ(row(2), (std::vector<std::string>{"30.", "Lemon", "1,234,567", "More"}));
    EXPECT_EQ(game.text("memberCount"), "Members: 3");

    // The player's own light is what he has chosen, whatever the server lists.
    EXPECT_FALSE(isOnline(0));
    EXPECT_TRUE(isOnline(1));
    EXPECT_TRUE(isOnline(2));
}

TEST_F(TribeManagement, TheMenuOffersWhatTheTwoPositionsAllow)
{
    const std::vector<std::string> all{"Remove", "Promote", "Demote", "Poke", "Profile"};
    struct Case {
        TribePosition own;
        int row;
        std::set<std::string> offers;
    };
    // Row 0 is the elder and row 2 the member. An elder has power over the member but not over his
    // equal, and even a chief is not offered a promotion for an elder or a demotion for a member.
    const Case cases[] = {
        {TribePosition::Member, 0, {"Poke", "Profile"}},
        {TribePosition::Member, 2, {"Poke", "Profile"}},
        {TribePosition::Elder, 0, {"Poke", "Profile"}},
        {TribePosition::Elder, 2, {"Remove", "Promote", "Poke", "Profile"}},
        {TribePosition::Chief, 0, {"Remove", "Demote", "Poke", "Profile"}},
        {TribePosition::Chief, 2, {"Remove", "Promote", "Poke", "Profile"}},
    };
    for (const Case& each : cases) {
        openAs(each.own);
        tapInRow(each.row, "More");
        // Goes through all five buttons, so one that shows without being allowed fails just like
        // one that is missing.
        for (const std::string& button : all)
            EXPECT_EQ(game.shows(button), each.offers.contains(button))
                << int(each.own) << ", row " << each.row << ": " << button;
    }
}

TEST_F(TribeManagement, WhatTheChiefDoesShowsInTheListUnlessTheServerRefuses)
{
    openAs(TribePosition::Chief);
    game.answer(API_PromoteUser, standin::Refusal{641});
    // After a refusal the game asks for the members again, so the same three have to be ready for
    // it. Lemon is still a plain member in them.
    listMembers(TribePosition::Chief);
    choose(2, "Promote");
    EXPECT_NE(notice(), "This member is now an elder of the tribe.");
    dismiss();
    // Four texts mean that no title has appeared.
    EXPECT_EQ(row(2).size(), 4);

    game.answer(API_PromoteUser, Json{});
    choose(2, "Promote");
    EXPECT_EQ(notice(), "This member is now an elder of the tribe.");
    // The id proves that the menu acted on the mate of the tapped row, not merely on somebody.
    EXPECT_EQ(game.requests(API_PromoteUser).back()["member_id"].integer(), memberId);
    dismiss();
    // His rank is still 30, so the new elder remains in row 2.
    EXPECT_EQ(row(2)[2], "Elder");

    game.answer(API_DemoteUser, Json{});
    choose(2, "Demote");
    game.tap("Done Button");
    game.advance(500);
    EXPECT_EQ(row(2).size(), 4);

    game.answer(API_PokeUser, Json{});
    choose(2, "Poke");
    EXPECT_EQ(notice(), "Poke! That should wake them up.");
    dismiss();

    choose(0, "Remove");
    game.tap("Cancel");
    game.advance(500);
    // Cancelling the question must keep the request from being sent at all, not just hide its
    // result.
    EXPECT_TRUE(game.requests(API_KickUser).empty());
    game.answer(API_KickUser, Json{});
    choose(0, "Remove");
    game.tap("Continue");
    EXPECT_EQ(notice(), "This player is no longer in the tribe.");
    EXPECT_EQ(game.text("memberCount"), "Members: 2");
    // With the elder gone, the player moves up from row 1 to row 0.
    EXPECT_EQ(row(0)[1], "Me");
}

TEST_F(TribeManagement, AMateWhoIsGoneLeavesTheListThoughTheRemovalFailed)
{
    const auto remove = [this] {
        openAs(TribePosition::Chief);
        // Replaces the list only after the scene has shown all three, so this one answers the
        // request that follows the failed removal. It lacks the member whom the chief is about to
        // remove.
        game.answer(API_TribeMembers,
                    Json{{"members", Json::array({recordOf(elderId, "Elderberry", TribePosition::Elder, 10, 1)})}});
        choose(2, "Remove");
        game.tap("Continue");
        EXPECT_NE(notice(), "");
        dismiss();
        // Merely dropping the tapped row would leave 2. A count of 1 shows that the list was
        // fetched again.
        EXPECT_EQ(game.text("memberCount"), "Members: 1");
    };
    game.answer(API_KickUser, standin::Fault::Lost);
    remove();
    // He has left by himself. Each server has a code of its own for that.
    game.answer(API_KickUser, standin::Refusal{4711});
    remove();
}

TEST_F(TribeManagement, ThePlayerHidesHisLightUnlessThatFails)
{
    openAs(TribePosition::Member);
    game.answer(API_TribeInvisible, standin::Fault::NoConnection);
    game.tap("visibility");
    // Long enough for the game to give up on the request.
    game.advance(30000);
    // The switch is on while the player is visible. The tap turned it off, and the failure has to
    // turn it back on.
    EXPECT_TRUE(game.get<Switch>("visibility").isOn());
    EXPECT_TRUE(game.shows("alertText"));
    EXPECT_TRUE(isOnline(1));
    dismiss();

    game.answer(API_TribeInvisible, Json{});
    game.tap("visibility");
    game.advance(300);
    // The choice is checked in the settings as well as in the row, because the player's own light
    // is drawn from what he has chosen.
    EXPECT_EQ(settings[Setting::tribeStatus].integer(), Player_Status_Invisible);
    EXPECT_FALSE(isOnline(1));
}

TEST_F(TribeManagement, TheSwitchFollowsWhatTheServerKnowsOfTheChoice)
{
    // Both values in turn, and without a new load in between, so the scene has to take the choice
    // from the server each time it opens.
    for (const bool isInvisible : {true, false}) {
        game.changeAccount([=](standin::Call&, standin::Account& account) { account.isInvisible = isInvisible; });
        game.open(HomeParams::scenePath);
        game.open(TribeManagerParams::scenePath);
        game.advance(300);
        EXPECT_EQ(game.get<Switch>("visibility").isOn(), !isInvisible);
    }
}

TEST_F(TribeManagement, AMateWhoComesLightsUpWhereTheListStands)
{
    openAs(TribePosition::Member);
    open(TribePosition::Member, 20);
    game.get<TableView>("members").scrollToRow(8);
    // The name differs from the "Fig" in the list, so the row has to be found by the id, which
    // comes as text here. That is row 11; its neighbour stays dark, and row 0 stays out of sight
    // because the list must not jump back to its top.
    push({{"push_message_type", "tribe_player_status"}, {"player_id", "108"}, {"player_name", "Plum"}, {"status", 1}});
    EXPECT_TRUE(isOnline(11));
    EXPECT_FALSE(isOnline(10));
    EXPECT_FALSE(game.shows("members.row0"));
}

TEST_F(TribeManagement, WhoWasAdmittedMeanwhileIsListedAfterTheHelp)
{
    openAs(TribePosition::Elder);
    game.tap("help");
    // Prepared while the help is open, so the newcomer can only appear if the way back asks for
    // the members again.
    game.answer(
        API_TribeMembers,
        Json{{"members", Json::array({recordOf(7, "Newcomer", TribePosition::Member, 5, Player_Status_Online)})}});
    game.tap("back");
    game.advance(300);
    EXPECT_TRUE(game.shows("Newcomer"));
}

TEST_F(TribeManagement, WhoIsRemovedWhileHeReadsTheHelpComesBackToNoTribe)
{
    openAs(TribePosition::Member);
    game.tap("help");
    push({{"push_message_type", "tribe_kick"}});
    // The same step leads to the tribe's list in the test before. After the removal it has to end
    // at home instead.
    game.tap("back");
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
}

// Nothing that belongs to the tribe may stay behind, whatever the player is doing.
TEST_F(TribeManagement, ARemovedPlayerIsHomeAtOnce)
{
    // Each moment leaves something else open when the removal arrives, and nothing closes it
    // beforehand. The player is a chief throughout, since only he has the fourth tab, the news
    // button and the right to remove an elder.
    const std::pair<const char*, Action> moments[] = {
        {"the list", [] {}},
        {"a menu", [this] { tapInRow(0, "More"); }},
        {"a question", [this] { choose(0, "Remove"); }},
        {"a profile", [this] { choose(0, "Profile"); }},
        {"the chief's message", [this] { game.tap("Chief's News"); }},
        {"a donation", [] { scenes.showOverlay(DonateParams{}); }},
        {"the invitation tab", [this] { game.tap("tab4"); }},
    };
    for (const auto& [moment, begin] : moments) {
        openAs(TribePosition::Chief);
        begin();
        push({{"push_message_type", "tribe_kick"}});
        EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath) << moment;
        EXPECT_FALSE(scenes.overlay()) << moment;
        EXPECT_FALSE(game.shows("moreView")) << moment;
    }
}

TEST_F(TribeManagement, WhoLeavesIsHomeHoweverHeClosesTheNotice)
{
    openAs(TribePosition::Member);
    tapInRow(1, "Leave");
    // Three tries follow: one cancelled, one without a connection, one that succeeds. Only the
    // last may end the membership.
    game.tap("Cancel");
    game.advance(500);
    EXPECT_TRUE(mainPlayer.isInTribe());

    game.answer(API_LeaveTribe, standin::Fault::NoConnection);
    tapInRow(1, "Leave");
    game.tap("Continue");
    game.advance(30000);
    EXPECT_TRUE(game.shows("alertText"));
    EXPECT_TRUE(mainPlayer.isInTribe());
    dismiss();

    game.answer(API_LeaveTribe, Json{});
    tapInRow(1, "Leave");
    game.tap("Continue");
    EXPECT_EQ(notice(), "You've left the tribe. Safe travels!");
    // The notice is closed with the back key instead of its button, and that has to lead home too.
    dismiss();
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    EXPECT_FALSE(mainPlayer.tribe);
}

TEST_F(TribeManagement, ARefusedInvitationKeepsTheName)
{
    openAs(TribePosition::Elder);
    game.tap("tab3");
    game.tap("Invite");
    EXPECT_EQ(notice(), "Type a player's name first, or who would we invite?");
    dismiss();
    // An empty name is turned down by the client itself, so no request may have gone out.
    EXPECT_TRUE(game.requests(API_SendInviteRequest).empty());

    game.tap("playerName");
    game.type("Nobody at all");
    game.tap("Invite");
    EXPECT_NE(notice(), "Your invitation is on its way!");
    dismiss();
    EXPECT_EQ(game.text("playerName"), "Nobody at all");
}
