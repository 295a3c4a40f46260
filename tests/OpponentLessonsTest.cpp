/*
 * Plays tutorial scripts on the opponents' screen and checks what the player can reach, what it
 * costs him and which step is due next. The first fixture installs a script and the server's reply
 * before it opens the scene; the second starts the tutorial in a named state instead. The tests
 * then drive the game's clock with taps and waits, and read the result from the screen and from
 * globals such as mainPlayer, scenes and TutorialManager2. Several scripts end with an entry for a
 * scene that isn't visited, so that tutorialId has a place to rest once the steps before it are
 * done.
 */
#include "app/Launcher.h"
#include "core/Constants.h"
#include "features/battle/BattleEndpoints.h"
#include "features/battle/FightScenes.h"
#include "features/livebattle/LiveBattleEndpoints.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/tutorial/TutorialManager.h"
#include "model/Settings.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "tests/Lessons.h"
#include "ui/ZNButtonView.h"
#include "ui/ZNDialogView.h"

// What the tutorial does on the screen of the opponents.

namespace {

const std::string opponentsPath = OpponentsParams::scenePath;

class OpponentLessons : public testing::Test {
protected:
    // The member game is constructed before this body runs, so the gold is set on a game that
    // already stands.
    OpponentLessons() { mainPlayer.gold = 5000; }

    static Json step(const char* key, Json more = Json::object())
    {
        return more.set("type", "action").set("key", key).set("scene", opponentsPath);
    }

    // The defence falls as the id rises: of two foes the first has 1000 * (2 + 1 - 1) = 2000 and
    // the second 1000. With a count of 0 the players are an empty array, but the cost of a scout
    // is still there.
    static Json list(int count)
    {
        Json players = Json::array();
        for (int id = 1; id <= count; ++id)
            players.push({{"id", id},
                          {"name", concat("Foe", id)},
                          {"power_ratio", 1},
                          {"rank", 40},
                          {"level", 3},
                          {"def_power", 1000 * (count + 1 - id)},
                          {"gold", 100},
                          {"status", 0}});
        return {{"players", players}, {"scout_cost", 500}};
    }

    // The script and the reply have to be in place before the scene opens, since opening it starts
    // both the lesson and the request.
    void visit(standin::Substitute answer, Json::Array steps)
    {
        teach(game, std::move(steps));
        game.answer(API_FetchBattleOpponenet, std::move(answer));
        game.open(opponentsPath, OpponentsParams{.isTutorial = true});
        game.advance(400);
    }

    // Turns the page of the mentor who is speaking.
    void listen()
    {
        const auto speaks = [this] { return game.shows("dialogText"); };
        // A failed ASSERT leaves this helper and not the test that called it, so the test goes on
        // with its own checks.
        ASSERT_TRUE(game.advanceUntil(speaks));
        game.advance(500);
        game.tapAt({20, 20});
        game.advance(1500);
    }

    TestGame game{{.player = TestGame::Who::Fresh}};
};

TEST_F(OpponentLessons, LeadFromThePicturesThroughAScoutToTheDeck)
{
    // Five steps belong to this screen and the sixth entry to another, so an id of 6 at the end
    // means that the five are done.
    visit(list(2),
          {step("showImageDetails", {{"text", "Olive raises the alarm"}, {"image", "Olive"}, {"size", "semi"}}),
           step("sparklePowersBackGround"),
           step("makeVisibleScoutButton"),
           step("pointAtScout"),
           step("pointAtAttackButton"),
           {{"scene", "elsewhere"}}});
    game.pressBack();
    EXPECT_FALSE(game.canReach("Attack Button"));
    EXPECT_TRUE(game.shows("Foe2")) << "the weakest of them";
    listen();
    EXPECT_TRUE(game.shows("Rich"));
    game.tap("next");
    EXPECT_TRUE(game.shows("Strong"));
    game.tapAt(stage.centre());
    game.advance(400);
    EXPECT_FALSE(game.shows("playerComparison"));

    EXPECT_FALSE(game.canReach("Attack Button"));
    game.tap("Scout");
    game.advance(400);
    // Foe2 has 1000 * (2 + 1 - 2) = 1000, and the scout has taken 500 of the 5000 gold. Next stays
    // locked, because the lesson now wants the attack.
    EXPECT_EQ(game.text("opponentPower"), "1,000");
    EXPECT_EQ(mainPlayer.gold, 4500);
    EXPECT_FALSE(game.canReach("Next Button"));
    game.tap("Attack Button");
    game.advance(100);
    EXPECT_EQ(scenes.currentPath(), ChooseDeckParams::scenePath);
    EXPECT_EQ(TutorialManager2.tutorialId, 6);
}

TEST_F(OpponentLessons, GoOnWithoutAScoutThatCantBeHad)
{
    visit(list(1), {step("pointAtScout"), step("pointAtScout"), {{"scene", "elsewhere"}}});
    game.answer(API_Scout, standin::Refusal{ErrorCode::Unexpected});
    // Exactly the cost of a scout, so it is the server that refuses and not an empty pocket.
    mainPlayer.gold = 500;
    game.tap("Scout");
    ASSERT_TRUE(showsAlert(game, "Scout"));
    EXPECT_EQ(TutorialManager2.tutorialId, 1);
    // With 10 gold he can't pay the 500, so closing the alert passes over both scout steps at
    // once, from 1 to 3.
    mainPlayer.gold = 10;
    closeAlert(game);
    EXPECT_EQ(TutorialManager2.tutorialId, 3);
    // The lesson is over, and so he can leave.
    game.advance(100);
    EXPECT_TRUE(game.canReach("help"));
}

TEST_F(OpponentLessons, ShowTheScoutButtonForOneMoreOpponentWhoHasBeenScouted)
{
    visit(list(1), {step("makeVisibleScoutButton"), {{"scene", "elsewhere"}}});
    // Moves on to the entry for another scene, so that this first scout happens outside the lesson
    // and its button disappears as usual.
    TutorialManager2.updateTutorialIndexAndId(2, 2);
    game.tap("Scout");
    game.advance(300);
    EXPECT_FALSE(game.shows("Scout"));

    // Back to the first step before the scene is opened again, so that the lesson is due when it
    // opens. The button then outlasts one press of Next, but not the second.
    TutorialManager2.updateTutorialIndexAndId(1, 1);
    game.open(HomeParams::scenePath);
    game.open(opponentsPath);
    opponents.changeStatus(1, 2);
    EXPECT_TRUE(game.shows("Scout"));
    game.tap("Next Button");
    EXPECT_TRUE(game.shows("Scout"));
    game.tap("Next Button");
    EXPECT_FALSE(game.shows("Scout"));
}

TEST_F(OpponentLessons, WithoutOpponentsTheyArePassedOverAndAfterAFailureTheyBeginAgain)
{
    // An empty list and a refusal pass over both steps, from 1 to 3. Without a connection the
    // lesson stays at 1, to be tried again.
    const struct {
        standin::Substitute answer;
        int next;
    } cases[] = {{list(0), 3}, {standin::Refusal{ErrorCode::Unexpected}, 3}, {standin::Fault::NoConnection, 1}};
    const Json second = step("pointAtAttackButton", {{"sequenceStart", 1}});
    for (const auto& each : cases) {
        TestGame& world = game;
        visit(each.answer, {step("pointAtScout"), second, {{"scene", "elsewhere"}}});
        ASSERT_TRUE(showsAlert(world, "Fetch Opponents"));
        EXPECT_EQ(TutorialManager2.tutorialId, each.next);
        closeAlert(world);
        EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
        // The cases share one game. Without this, opponents kept from one case could stand in for
        // the reply that the next one has queued.
        opponents.clearCachedBattleOpponents();
    }
}

TEST_F(OpponentLessons, SaveTheirBreathIfALoadComesBeforeTheOpponents)
{
    teach(game, {step("showImageDetails", {{"text", "Olive raises the alarm"}, {"image", "Olive"}})});
    // Keeps the opponents' reply back until the reload has begun, so that it arrives in the middle
    // of the load.
    game.hold();
    game.open(opponentsPath, OpponentsParams{.isTutorial = true});
    game.advance(400);
    launcher.reload();
    game.release();
    EXPECT_FALSE(game.advanceUntil([this] { return game.shows("dialogText"); }, 1000));
    // The load still has to be running here, or the silence of the mentor would prove nothing
    // about it.
    EXPECT_TRUE(launcher.isAtWork());
}

class LiveBattleLessons : public testing::Test {
protected:
    void visit(const char* state)
    {
        TutorialManager::startTutorialWithInitialState("liveBattle", state);
        game.open(opponentsPath);
        game.advance(400);
    }

    TestGame game{{.player = TestGame::Who::Rich}};
};

TEST_F(LiveBattleLessons, SendThePlayerAgainstAWeakAndAStrongPracticeOpponent)
{
    settings.setSettingForKey(Setting::liveBattleIsOn, false);
    mainPlayer.power = 1000;
    // The first pair fixes the type of the list, so the others can do with braces. Against a power
    // of 1000, the weak opponent has a tenth and the strong one half as much again.
    for (const auto& [state, power] :
         {std::pair{"liveBattleState1", "100"}, {"liveBattleState2", "1,500"}, {"liveBattleHero", "1,500"}}) {
        visit(state);
        EXPECT_EQ(game.text("opponentPower"), power);
        game.pressBack();
        EXPECT_FALSE(game.canReach("Next Button"));
        game.tap("Attack Button");
        game.advance(100);
        ASSERT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
        ASSERT_TRUE(battleManager.current());
        EXPECT_EQ(battleManager.current()->id, -1);
        EXPECT_TRUE(battleManager.current()->cards().empty());
    }
    // Neither the opponents nor the fights have been asked of the server, which fits the battle's
    // id of -1 and its lack of cards.
    EXPECT_TRUE(game.requests(API_Live_Battle).empty());
    EXPECT_TRUE(game.requests(API_FetchBattleOpponenet).empty());

    settings.setSettingForKey(Setting::isShowingTutorial, false);
    game.open(opponentsPath);
    game.advance(300);
    EXPECT_FALSE(game.shows(Language["TestOpponent"]));
}

TEST_F(LiveBattleLessons, ExplainWhoCanBeAttackedAndLeadHome)
{
    visit("liveBattleState3");
    std::set<std::string> heard;
    // Runs at each poll of advanceUntil and does the reading as well: it notes the text and taps
    // to turn the page. A text may be met at several polls, so a set keeps one of each. The path
    // is checked first, so that what is said at home isn't counted.
    const auto hasEnded = [&] {
        if (scenes.currentPath() == opponentsPath && game.shows("dialogText")) {
            heard.insert(game.text("dialogText"));
            game.tapAt({20, 20});
        }
        return scenes.currentPath() == HomeParams::scenePath;
    };
    ASSERT_TRUE(game.advanceUntil(hasEnded));
    EXPECT_EQ(heard.size(), 3u);
    EXPECT_EQ(settings[Setting::activeTutorialState], "liveBattleState4");
}

} // namespace
