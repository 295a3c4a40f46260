/*
 * Walks through the lessons on the live battle board by pressing whatever the lesson offers. A
 * lesson is entered by its state name, pressed through until the board is left, and judged by the
 * state it stores for the next one. On the way the tests read the current battle directly, to
 * check powers and cards at a chosen moment. They also cover a player without cards, one who is
 * interrupted, and a real battle that is already running.
 */
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/battle/FightScenes.h"
#include "features/livebattle/LiveBattleEndpoints.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/tutorial/TutorialManager.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "tests/TestGame.h"
#include "ui/Spotlight.h"
#include "ui/ZNButtonView.h"

#include <gtest/gtest.h>

namespace {

// The names are handed to the tutorial as starting states and compared with what it stores at the
// end. The usual chain is weakEnemy, strongEnemy, hero, afterBattles; without a hero card,
// strongEnemy leads straight to afterBattles.
constexpr char weakEnemy[] = "liveBattleState1";
constexpr char strongEnemy[] = "liveBattleState2";
constexpr char hero[] = "liveBattleHero";
constexpr char afterBattles[] = "liveBattleState3";

// The player knows nothing, and only presses what is lit, or the mentor.
class BoardLessons : public testing::Test {
protected:
    void enter(const char* state)
    {
        TutorialManager::startTutorialWithInitialState("liveBattle", state);
        game.open(LiveBattleParams::scenePath);
        game.advance(500);
    }

    // A balloon goes before the spotlight and is dismissed by a tap in the corner. With neither on
    // show nothing is tapped, but the 300 ms still pass, so repeated presses also carry the lesson
    // through its waiting times.
    void press()
    {
        if (game.shows("balloon"))
            game.tapAt({5, 5});
        else if (spotlight.isShowing())
            game.tapAt(game.get("darkness").position());
        game.advance(300);
    }

    // Until that is so, or he has given up.
    bool pressUntil(const std::function<bool()>& condition)
    {
        // At 300 ms a press this gives up after 90 seconds of game time. The condition is tested
        // before each press, so nothing is pressed once it holds.
        for (int presses = 0; presses < 300 && !condition(); ++presses)
            press();
        return condition();
    }

    // The state that the lesson leaves behind.
    std::string follow()
    {
        EXPECT_TRUE(pressUntil([] { return scenes.currentPath() != LiveBattleParams::scenePath; }));
        EXPECT_EQ(scenes.currentPath(), OpponentsParams::scenePath);
        return settings[Setting::activeTutorialState].text();
    }

    static const LiveBattle& battle() { return *battleManager.current(); }
    static std::int64_t enemyPower() { return battle().powerOfSide(false); }

    // He keeps a single fruit of that power, and no hero.
    static void keepOneCard(std::int64_t power)
    {
        const auto fruit =
            std::ranges::find_if(mainPlayer.cards, [](const auto& entry) { return !entry.second.isPlayersHero(); });
        // This has to be a copy: the assignment to the map below destroys the entry that the
        // iterator points to. The player must own at least one card that is no hero.
        UserCard card = fruit->second;
        card.power = power;
        mainPlayer.cards = {{card.id, card}};
        mainPlayer.heroSet.clear();
    }

    TestGame game{{.player = TestGame::Who::Rich}};
};

} // namespace

TEST_F(BoardLessons, LeadThroughThreeBattlesAndLeaveNoTrace)
{
    // Almost no gold, no tribe and cards that have all just been used: the lessons must work
    // regardless. The same values are compared at the end to show that nothing was spent, won or
    // marked as used.
    mainPlayer.gold = 7;
    mainPlayer.tribe.reset();
    for (auto& [id, card] : mainPlayer.cards)
        card.setLastUsageDate(serverNow());
    const auto achievements = mainPlayer.achievements.size();
    const Seconds used = mainPlayer.cards.begin()->second.lastUsageDate;

    enter(weakEnemy);
    EXPECT_EQ(follow(), strongEnemy);
    enter(strongEnemy);
    EXPECT_EQ(follow(), hero);
    enter(hero);
    EXPECT_EQ(follow(), afterBattles);

    EXPECT_EQ(battleManager.find(-1), nullptr);
    EXPECT_EQ(mainPlayer.gold, 7);
    EXPECT_EQ(mainPlayer.achievements.size(), achievements);
    for (const auto& [id, card] : mainPlayer.cards)
        EXPECT_EQ(card.lastUsageDate, used);
    // The lesson's cards, call for help and hero ability must stay within the client, so none of
    // these paths may have been requested.
    for (const char* path : {API_Live_Battle_SetCard, API_Live_Battle_help_, API_LiveBattleTriggerAbility})
        EXPECT_TRUE(game.requests(path).empty()) << path;
}

TEST_F(BoardLessons, TheWeakEnemyIsBeatenAndARoundIsLost)
{
    keepOneCard(40);
    enter(weakEnemy);
    ASSERT_TRUE(pressUntil([] { return enemyPower() > 0; }));
    EXPECT_EQ(game.text("powerPlate"), "+30");
    EXPECT_FALSE(game.get<ZNButtonView>("chooseButton").isEnabled());
    // His only card is gone after the first round, so the second one runs out without him and the
    // lesson has to carry on.
    EXPECT_TRUE(pressUntil([this] { return game.shows("ownSlot2.missed"); }));
    EXPECT_EQ(follow(), strongEnemy);
}

TEST_F(BoardLessons, AFriendTurnsTheBattleAndWithoutAHeroTheLastOneIsLeftOut)
{
    keepOneCard(40);
    enter(strongEnemy);
    EXPECT_FALSE(game.get<ZNButtonView>("requestHelpButton").isEnabled());
    ASSERT_TRUE(pressUntil([] { return enemyPower() > 0; }));
    EXPECT_EQ(enemyPower(), 161);
    ASSERT_TRUE(pressUntil([] { return battle().powerOfSide(true) > 40; }));
    // The friend brings 322, twice the 161 of the enemy, so his side goes from 40 to 362.
    EXPECT_EQ(battle().powerOfSide(true), 40 + 322);
    EXPECT_EQ(follow(), afterBattles);
}

TEST_F(BoardLessons, TheHerosPowerRaisesTheCardsOnTheBoard)
{
    enter(hero);
    ASSERT_TRUE(pressUntil([] { return battle().hasHero(mainPlayer.id); }));
    const LiveBattle::PlayedCard fruit = *battle().cardOf(mainPlayer.id, 1);
    const int attribute = battle().cardOf(mainPlayer.id, LiveBattles::heroRound)->card.base().powerAttribute;
    // Taken with the hero on the board but before the ability is used, so that the difference is
    // the ability's work alone. A fruit of 600 with an attribute of 5 would gain 600 * 5 / 60 =
    // 50; the tolerance of 2 leaves room for rounding.
    const std::int64_t before = battle().powerOfSide(true);
    ASSERT_TRUE(pressUntil([] { return !battle().abilities().empty(); }));
    const std::int64_t raise = battle().powerOfSide(true) - before;
    EXPECT_NEAR(double(raise), double(fruit.card.power) * attribute / 60, 2);
    EXPECT_EQ(battle().powerOf(fruit), fruit.card.power + raise);
    EXPECT_EQ(follow(), afterBattles);
}

// Whatever he has put to work or to auction.
TEST_F(BoardLessons, NobodyIsStuckWithoutACard)
{
    // Cards at work cannot be chosen, so each lesson has to find its own way to go on.
    for (auto& [id, card] : mainPlayer.cards)
        card.cardUsedForBuilding = true;
    for (const auto& [lesson, next] :
         {std::pair(weakEnemy, strongEnemy), std::pair(strongEnemy, hero), std::pair(hero, afterBattles)}) {
        enter(lesson);
        EXPECT_EQ(follow(), next);
    }
}

TEST_F(BoardLessons, WaitForAPlayerWhoIsAway)
{
    enter(strongEnemy);
    // Time is skipped between suspend and resume, and back is pressed afterwards; neither may use
    // up a round or end the lesson. It is tried before the first card, while the second round
    // runs, and with a balloon open.
    const auto leave = [this] {
        game.send(SystemEvent{SystemEvent::Type::applicationSuspend});
        game.skip(200);
        game.send(SystemEvent{SystemEvent::Type::applicationResume});
        game.advance(1500);
        game.pressBack();
    };
    leave();
    EXPECT_EQ(game.text("ownSlot1.clock"), "28");
    ASSERT_TRUE(pressUntil([] { return !battle().cards().empty(); }));
    leave();
    EXPECT_TRUE(game.shows("ownSlot2.clock"));
    ASSERT_TRUE(pressUntil([this] { return game.shows("balloon"); }));
    leave();
    EXPECT_EQ(follow(), hero);
}

TEST_F(BoardLessons, BeginAgainAfterTheBoardWasLeft)
{
    enter(weakEnemy);
    ASSERT_TRUE(pressUntil([this] { return game.shows("balloon"); }));
    scenes.gotoScene(HelpParams{});
    // Long enough for whatever the lesson had still planned to come due; none of it may appear
    // over another scene.
    game.advance(20'000);
    EXPECT_FALSE(game.shows("balloon"));
    EXPECT_FALSE(spotlight.isShowing());
    EXPECT_EQ(scenes.currentPath(), HelpParams::scenePath);

    game.open(LiveBattleParams::scenePath);
    game.advance(500);
    EXPECT_TRUE(battle().cards().empty());
    EXPECT_EQ(follow(), strongEnemy);
}

TEST_F(BoardLessons, ARealBattleGoesFirst)
{
    // The real battle is begun before the lesson is entered. The board must then show battle 7,
    // without a spotlight and with its buttons free.
    LiveBattle& real = battleManager.battleWithId(7);
    real.ownerTeamId = mainPlayer.id;
    battleManager.begin(real, serverNow());
    enter(weakEnemy);
    EXPECT_EQ(battle().id, 7);
    EXPECT_FALSE(spotlight.isShowing());
    EXPECT_TRUE(game.get<ZNButtonView>("chooseButton").isEnabled());
}
