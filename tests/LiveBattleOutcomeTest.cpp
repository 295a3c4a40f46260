/*
 * Opens the scene that follows a live battle as the sample player and checks its rows, its chat
 * and the way back to the village. A second, scripted player listens on the battle's channel, so
 * the tests can see what the scene sends out. The constructor connects both before a test begins,
 * and open() then brings up the scene for the fixed battle.
 */
#include "core/CommonScenes.h"
#include "features/chat/MessagePipe.h"
#include "features/livebattle/LiveBattleNotificationBarView.h"
#include "features/livebattle/TicketBox.h"
#include "features/navigation/LiveBattleScenes.h"
#include "model/Settings.h"
#include "scene/TableView.h"
#include "tests/AccountSteps.h"
#include "tests/ScriptedPlayer.h"
#include "ui/Screen.h"

namespace {

constexpr int battleId = 7;

// The sample player after a battle, and his opponent, who listens to its chat.
class LiveBattleOutcome : public testing::Test {
protected:
    LiveBattleOutcome()
    {
        opponent.load();
        opponent.subscribe(concat("livebattle", battleId));
        MessagePipe.createHub();
        MessagePipe.initHub();
        game.advance(100);
        // Drops what the connecting itself has brought, so that a test finds just what it causes.
        opponent.takeRecords();
    }

    void open(LiveBattleOutcomeParams outcome)
    {
        // Overwrites whatever number was passed, so that the chat goes to the channel the opponent
        // has joined.
        outcome.battleId = battleId;
        game.open(LiveBattleOutcomeParams::scenePath, outcome);
        game.advance(1500);
    }

    // What the rows say, from the top.
    std::vector<std::string> names() const
    {
        std::vector<std::string> names;
        // Rows that aren't on show are left out, so the result follows the chosen tab. The cast
        // throws if something other than a Text has the id "name".
        Screen::current()->forEachDescendant([&names](const DisplayObject& object) {
            if (object.id == "name" && object.isShowing())
                names.push_back(dynamic_cast<const Text&>(object).text());
        });
        return names;
    }

    TestGame game{HomeParams::scenePath};
    standin::ScriptedPlayer opponent{game.server()};
};

using Texts = std::vector<std::string>;

} // namespace

TEST_F(LiveBattleOutcome, ShowsBothSides)
{
    open({.hasWon = false,
          .friends = {{.id = mainPlayer.id, .name = "Me", .score = -12}, {.name = "Mate", .xpGain = 1500}},
          .enemies = {{.name = "Plum"}}});
    EXPECT_EQ(names(), (Texts{"Me", "Mate"}));
    EXPECT_TRUE(game.shows("-12") && game.shows("+1,500"));
    game.tap("tab2");
    game.advance(1500);
    EXPECT_EQ(names(), Texts{"Plum"});
    // Without a tribe a side is named after its main player.
    EXPECT_EQ(game.text("tribeName"), "Plum");
}

TEST_F(LiveBattleOutcome, AllWhoTookPartGoOnTalking)
{
    const Seconds read = settings[Setting::messageTimeStamp].int64();
    open({});
    fillIn(game, "messageField", "Good fight!");
    push(game, "send");
    EXPECT_EQ(game.get<TextField>("messageField").text(), "");
    EXPECT_EQ(game.get<TableView>("chatLines").rowCount(), 1);
    EXPECT_EQ(settings[Setting::messageTimeStamp].int64(), read);

    scenes.gotoScene(HomeParams{});
    game.advance(100);
    Texts heard;
    for (const Json& record : opponent.takeRecords())
        heard.push_back(record["text"].text());
    EXPECT_EQ(heard, (Texts{"Good fight!", concat("System \"", mainPlayer.name, "\" leave the chat")}));
    EXPECT_EQ(MessagePipe.battleMessages.lines().size(), 1U)
        << "he may be in the next battle, and needn't hear it there";
    // With the opponent gone, a subscriber left on the channel could only be the player himself.
    opponent.hangUp();
    EXPECT_FALSE(game.server().hub().hasSubscribers(concat("livebattle", battleId))) << "he still listens";
}

TEST_F(LiveBattleOutcome, TheFieldMakesWayForTheTicketBar)
{
    open({});
    // Having a ticket doesn't hide the field, opening the bar does, and taking the tickets away
    // brings it back.
    TicketBox::addLiveBattleTutorialTickets(BattleTicket::Type::help);
    EXPECT_TRUE(game.shows("messageField"));
    liveBattleNotificationBarView.openNotificationBarView();
    EXPECT_FALSE(game.shows("messageField"));
    battleManager.removeTickets();
    EXPECT_TRUE(game.shows("messageField"));
}

TEST_F(LiveBattleOutcome, TheVillageShowsWhatTheBattleHasBrought)
{
    open({.showRankupAnimation = true});
    game.pressBack();
    game.advance(300);
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    EXPECT_TRUE(game.shows("rankUp"));
}
