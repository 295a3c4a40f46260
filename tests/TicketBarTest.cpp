/*
 * Plays the bar of live battle calls as a finger would, and checks what it shows, which requests
 * it sends and which state changes it reports. The first fixture hands tickets straight to
 * battleManager and scripts the server's answers, so an answer has to be set before the tap that
 * needs it. The second runs the same bar against the server's own rules, where posts from other
 * players bring the ticket about. Game time moves through the tests' own calls, so the pauses
 * between steps are part of each scenario.
 */
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/ServerTime.h"
#include "features/battle/BattleEndpoints.h"
#include "features/battle/FightScenes.h"
#include "features/chat/MessagePipe.h"
#include "features/livebattle/LiveBattleEndpoints.h"
#include "features/livebattle/LiveBattleNotificationBarView.h"
#include "features/livebattle/TicketBox.h"
#include "features/navigation/LiveBattleScenes.h"
#include "model/Settings.h"
#include "server/Admissions.h"
#include "tests/Fighting.h"
#include "tests/ScriptedPlayer.h"

namespace {

using State = LiveBattleNotificationBarView::State;

class TicketBar : public testing::Test {
protected:
    TicketBar()
    {
        settings.saveSetting(Setting::liveBattleIsOn, true);
        liveBattleNotificationBarView.changeState.connect(stage.life, [this](State state) { states.push_back(state); });
    }

    // Takes a second of game time, which counts towards the age of tickets added earlier.
    void attack(int battleId)
    {
        game.answer(API_LiveBattleAck, Json::object());
        battleManager.addTicket({.battleId = battleId, .callerId = 2, .callerName = "Plum", .callerTribe = "Peelers"});
        game.advance(1000);
    }

    // Counts tickets whether or not they are showing, unlike find.
    int ticketCount()
    {
        int count = 0;
        stage.topLayer.forEachDescendant([&](const DisplayObject& object) { count += object.id == "ticket"; });
        return count;
    }

    // Of the screen's width, in points.
    double shownWidth() const { return stage.width() - game.get("ticketBar").x; }

    // Declared before the game, so it is destroyed after it and the handler that fills it never
    // outlives it.
    std::vector<State> states;
    TestGame game{HomeParams::scenePath};
};

// Against the real rules, from the call to the village.
class TicketToBattle : public TicketBar {
protected:
    struct Person : standin::ScriptedPlayer {
        explicit Person(standin::Server& server) : ScriptedPlayer(server)
        {
            id = load()["id"].integer();
            changeAccount([](standin::Call& call, standin::Account& account) {
                account.level = call.tuning.UnlockLevel_LiveBattle;
            });
        }

        // Returns the battle's id, which the tests need to be above zero or pass on to later
        // posts.
        int attack(int opponentId)
        {
            post(API_FetchBattleOpponenet);
            return post(API_Live_Battle, {{"opponent_id", opponentId}})["data"]["battle_id"].integer();
        }

        int id = 0;
    };

    TicketToBattle()
    {
        MessagePipe.createHub();
        MessagePipe.initHub();
        game.advance(200);
    }

    // An ASSERT here leaves only this method; the calling test goes on with its next line.
    void followTheTicket()
    {
        game.advance(1000);
        game.tap("ticketTab");
        game.advance(500);
        game.tap("ticket");
        game.advance(500);
        ASSERT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
        battleManager.sendSelectedCardToBattle(owned("Apple").id);
        // A whole battle is played out, so the limit is 70 seconds of game time instead of the
        // default 20.
        ASSERT_TRUE(
            game.advanceUntil([] { return scenes.currentPath() == LiveBattleOutcomeParams::scenePath; }, 70'000));
        game.advance(1000);
        EXPECT_TRUE(game.shows("Victory!"));
        // What the client has added up for itself must agree with the server's account.
        EXPECT_EQ(mainPlayer.gold, game.account().gold);
        EXPECT_EQ(mainPlayer.xp, game.account().xp);
    }

    // Built after the base class, whose server it needs, but before the constructor's body sets up
    // the hub.
    Person rival{game.server()};
};

} // namespace

TEST_F(TicketBar, PeeksOutWhileSomebodyCalls)
{
    EXPECT_FALSE(game.shows("ticketBar"));
    attack(1);
    game.advance(10'000);
    attack(2);
    EXPECT_TRUE(game.canReach("ticketTab"));
    EXPECT_EQ(shownWidth(), 0);
    // The second call joins a bar that is already out, so the sound isn't played again.
    EXPECT_EQ(std::ranges::count(game.sounds(), "Audio/GV-battle.wav"), 1);

    const double upper = game.find("ticket")->contentBounds().top();
    // The first ticket is 12 seconds old by now and the second 1 second. This step makes them
    // timeout + 3 and timeout - 8, so just the first has run out, and the other moves up. The 12
    // seconds after that end the second as well.
    game.advance((Constants.LIVE_BATTLE_CHOOSE_TIMEOUT - 9) * 1000.0);
    EXPECT_EQ(ticketCount(), 1);
    EXPECT_LT(game.find("ticket")->contentBounds().top(), upper);
    game.advance(12'000);
    EXPECT_FALSE(game.shows("ticketBar"));
}

TEST_F(TicketBar, ATapOpensItAndATapOnATicketFollowsTheCall)
{
    attack(1);
    attack(2);
    game.tap("ticketTab");
    game.advance(500);
    EXPECT_EQ(liveBattleNotificationBarView.state(), State::open);
    EXPECT_GT(shownWidth(), 100);

    // It makes way for whatever else he turns to.
    game.tapAt({5, stage.height() / 2});
    game.advance(500);
    EXPECT_EQ(shownWidth(), 0);

    liveBattleNotificationBarView.openNotificationBarView();
    game.advance(500);
    // The answer must be in place before the tap, which sends the request.
    game.answer(API_LiveBattleChoose, Json{{"created_at", serverNow()}, {"help_cost", 500}});
    game.tap("ticket");
    game.advance(1000);
    ASSERT_EQ(game.requests(API_LiveBattleChoose).size(), 1U);
    EXPECT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
    EXPECT_EQ(states, (std::vector{State::open, State::close, State::open, State::close}));
    scenes.gotoScene(HomeParams{});
    game.advance(1000);
    // Two tickets were waiting and one was followed, yet no bar comes back at Home.
    EXPECT_FALSE(game.shows("ticketBar"));
}

TEST_F(TicketBar, OnlyTheServersAnswerTakesATicketAway)
{
    attack(1);
    battleManager.addTicket(
        {.ticketType = BattleTicket::Type::help, .battleId = 2, .callerId = 3, .callerName = "Mate"});
    game.advance(1000);
    const auto follow = [this](const char* caller) {
        game.tap("ticketTab");
        game.advance(500);
        // The place is kept because the second tap must land there even if the ticket has gone by
        // then; looking it up again by name could throw. The request count at the end shows that a
        // double tap asks once.
        const Point place = game.get(caller).contentBounds().centre();
        game.tapAt(place);
        game.tapAt(place);
        game.advance(5000);
    };
    game.answer(API_LiveBattleHelpJoin, standin::Refusal{ErrorCode::BattleFull});
    follow("Mate");
    game.tap("OK");
    EXPECT_FALSE(game.shows("Mate"));

    // Without a connection there is no verdict on the call, so the ticket has to stay. The second
    // follow("Plum") relies on that: get would throw if the ticket were gone.
    game.answer(API_LiveBattleChoose, standin::Fault::NoConnection);
    follow("Plum");
    game.tap("OK");
    game.advance(1000);
    game.answer(API_LiveBattleChoose, Json{{"created_at", serverNow()}, {"help_cost", 500}});
    follow("Plum");
    EXPECT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
    EXPECT_EQ(game.requests(API_LiveBattleHelpJoin).size(), 1U);
}

TEST_F(TicketBar, FollowsTheFingerAndGoesOnInItsDirection)
{
    attack(1);
    const Point tab = game.get("ticketTab").contentBounds().centre();
    // A pull of 40 points is enough: once let go, the bar runs on to its full width by itself.
    game.drag(tab, tab - Point{40, 5});
    game.advance(500);
    EXPECT_EQ(liveBattleNotificationBarView.state(), State::open);
    const double open = shownWidth();
    // Pulling an open bar 100 points further must not widen it.
    game.drag(tab - Point{open, 0}, tab - Point{open + 100, 0});
    game.advance(500);
    EXPECT_EQ(shownWidth(), open);
    // A ticket is no obstacle.
    const Point ticket = game.get("ticket").contentBounds().centre();
    game.drag(ticket, ticket + Point{40, 5});
    game.advance(500);
    EXPECT_EQ(shownWidth(), 0);
    // A drag that starts on a ticket moves the bar and must not count as a tap on the ticket.
    EXPECT_EQ(game.requests(API_LiveBattleChoose).size(), 0U);
}

TEST_F(TicketBar, DisturbsNoReplay)
{
    attack(1);
    game.open(BattleAnimationParams::scenePath, scenes.row(BattleAnimationParams::scenePath)->sampleParams());
    game.advance(500);
    EXPECT_FALSE(game.shows("ticketBar"));
    scenes.gotoScene(HomeParams{});
    game.advance(500);
    EXPECT_TRUE(game.shows("ticketBar"));
    scenes.gotoScene(LoadingParams{});
    // No time passes after the change of scene, so the bar has to hide at once. After the replay
    // the same ticket brought it back.
    EXPECT_FALSE(game.shows("ticketBar"));
}

TEST_F(TicketToBattle, DefendsThePlayer)
{
    ASSERT_GT(rival.attack(mainPlayer.id), 0);
    followTheTicket();
    game.pressBack();
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
}

TEST_F(TicketToBattle, HelpsAMate)
{
    Person mate(game.server());
    // The mate has to be in the player's own tribe before he calls for help. The value() throws if
    // the player's tribe isn't in the database.
    mate.changeAccount([](standin::Call& call, standin::Account& account) {
        enterTribe(call, account, call.database.find<standin::TribeRecord>(mainPlayer.tribe->id).value(),
                   TribePosition::Member);
    });
    // The battle comes first, since the call for help names its id.
    const int battle = mate.attack(rival.id);
    ASSERT_TRUE(mate.post(API_Live_Battle_help_, {{"battle_id", battle}})["status"].boolean());
    followTheTicket();
    game.tap("tab2");
    EXPECT_TRUE(game.shows(rival.account().name)) << game.tree();
}
