/*
 * Tests what surrounds the cards in a live battle: the call for help, the strips of the helpers
 * and the abilities of the heroes. The fixture keeps a reference to the manager's battle and
 * changes it directly with join(), play() and use(), in place of news from a server. The board
 * learns of a change through battleManager.changed, or else, as the waits of 1100 milliseconds
 * rely on, by itself within about a second. What the player does goes through taps, and the
 * requests they cause are counted.
 */
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/livebattle/LiveBattleEndpoints.h"
#include "features/livebattle/LiveBattleManager.h"
#include "model/Player.h"
#include "tests/TestGame.h"
#include "ui/ZNButtonView.h"

#include <gtest/gtest.h>

using enum LiveBattle::AbilityType;

namespace {

constexpr int battleId = 7;
constexpr int enemyId = 900'001;
// Helpers have an id of their own but fight under the team of the one they help: the mate under
// mainPlayer.id, the foe under enemyId.
constexpr int mateId = 900'002;
constexpr int foeId = 900'003;
const std::string calling = API_Live_Battle_help_;
const std::string triggering = API_LiveBattleTriggerAbility;

class LiveBattleHelpers : public testing::Test {
protected:
    LiveBattleHelpers()
    {
        battle.ownerTeamId = mainPlayer.id;
        battle.mainEnemyId = enemyId;
        battle.helpCost = 1200;
    }

    // The battle may be filled before this is called; what is in it by then counts as past.
    void enter(Seconds elapsed = 0)
    {
        battleManager.begin(battle, serverNow() - elapsed);
        game.open(LiveBattleParams::scenePath);
        game.advance(100);
    }

    // Sends the hero past the hand and the button, with an answer that accepts him, and waits
    // until he has landed. If there are several heroes, the last one found is taken.
    void playHero()
    {
        for (auto& [id, card] : mainPlayer.cards)
            if (card.isPlayersHero())
                heroId = id;
        game.answer(API_Live_Battle_SetCard, Json{{"last_used_at", 0}});
        battleManager.sendSelectedCardToBattle(heroId);
        game.advance(2500);
    }

    void play(int playerId, int teamId, int round, std::int64_t power)
    {
        // The id grows with the number of cards, 5000 and then 5001, so that no card is taken for
        // one already played.
        battle.play({.card = {.id = 5000 + int(battle.cards().size()), .power = power},
                     .playerId = playerId,
                     .teamId = teamId,
                     .round = round});
        battleManager.changed.emit(battleId);
    }

    // Fails if no alert has come up, so it is a check as well as a way to go on.
    void closeAlert()
    {
        game.advance(500);
        EXPECT_EQ(scenes.overlayPath(), AlertParams::scenePath);
        game.tap("OK");
        game.advance(500);
    }

    bool mayCall() const { return game.get<ZNButtonView>("requestHelpButton").isEnabled(); }

    TestGame game{{.player = TestGame::Who::Rich}};
    // Must stay below game: members are built in this order, and the manager is asked once the
    // game is there.
    LiveBattle& battle = battleManager.battleWithId(battleId);
    int heroId = 0;
};

} // namespace

TEST_F(LiveBattleHelpers, ThePlayerCallsOnceAndAgainAfterARefusal)
{
    enter();
    const std::int64_t gold = mainPlayer.gold;
    game.answer(calling, standin::Refusal{.text = "no"});
    game.tap("requestHelpButton");
    // The first call is still under way, so this tap must not send another.
    game.tap("requestHelpButton");
    closeAlert();
    game.advance(3000);
    EXPECT_EQ(game.requests(calling).size(), 1);
    EXPECT_TRUE(game.shows("friends.league"));
    // The league stands there until a call has been accepted, and then the title takes its place.
    EXPECT_FALSE(game.shows("friends.title"));

    game.answer(calling, Json::object());
    // The price is part of the button, so a tap on it calls too.
    game.tap("helpCostLabel");
    game.advance(3500);
    EXPECT_EQ(game.requests(calling).size(), 2);
    // Paid once, for the accepted call; the refused one has cost nothing.
    EXPECT_EQ(mainPlayer.gold, gold - battle.helpCost);
    EXPECT_TRUE(game.shows("friends.title"));
    EXPECT_FALSE(game.shows("enemies.title"));
    EXPECT_FALSE(mayCall());
}

TEST_F(LiveBattleHelpers, WithoutGoldThePlayerIsToldSoAndStays)
{
    enter();
    // 1199 against a price of 1200: the client sees this for itself and sends nothing, and the
    // button stays usable.
    mainPlayer.gold = battle.helpCost - 1;
    game.tap("requestHelpButton");
    closeAlert();
    EXPECT_TRUE(game.requests(calling).empty());
    EXPECT_TRUE(mayCall());
    EXPECT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
}

TEST_F(LiveBattleHelpers, HelpIsForThoseWhoHaveATribeAndOnlyForAWhile)
{
    const int time = Constants.LIVE_BATTLE_HELP_TIMEOUT;
    // Two seconds are left to call in, and the next advance runs past them.
    enter(time - 2);
    EXPECT_TRUE(mayCall());
    game.advance(2200);
    EXPECT_FALSE(mayCall());
    EXPECT_EQ(game.get("helpTimeRect").height(), 0);

    // A later end opens the call again, even after it had closed.
    battle.helpEnd = serverNow() + time;
    game.advance(1100);
    EXPECT_TRUE(mayCall());
    // One who is here as a helper can't call for help himself, and in place of a price he sees the
    // plain label.
    battle.cameForHelp = true;
    game.advance(1100);
    EXPECT_FALSE(mayCall());
    EXPECT_EQ(game.text("helpCostLabel"), Language["Help Cost"]);
    battle.cameForHelp = false;
    mainPlayer.tribe.reset();
    game.advance(1100);
    EXPECT_FALSE(mayCall());
}

TEST_F(LiveBattleHelpers, AStripTellsWhatItsHelperHasDone)
{
    const std::string mate = concat("helper", mateId);
    const std::string foe = concat("helper", foeId);
    battle.join({mateId, "Sara", mainPlayer.id});
    play(mateId, mainPlayer.id, 2, 1200);
    // Used before the player enters, so it must not flash as if it were happening now.
    battle.use({mateId, mainPlayer.id, Wisdom, 60});
    enter();
    EXPECT_EQ(game.text(mate + ".name"), "Sara");
    EXPECT_EQ(game.text(mate + ".power"), "1,200");
    EXPECT_FALSE(game.shows(mate + ".flash")) << "it was before the player's time";
    EXPECT_TRUE(game.shows("enemies.league"));

    // A card may come before its player's name.
    play(foeId, enemyId, 1, 35'000);
    EXPECT_FALSE(game.shows(foe));
    battle.join({foeId, "Plumbum", enemyId});
    // Together with the first card this makes 35,500, shown as 35K: thousands are cut off, not
    // rounded.
    play(foeId, enemyId, 3, 500);
    play(mateId, mainPlayer.id, 5, 35'000);
    battle.use({mateId, mainPlayer.id, Power, 300});
    battleManager.changed.emit(battleId);
    game.advance(300);
    EXPECT_TRUE(game.shows(mate + ".flash"));
    game.advance(4500);
    EXPECT_FALSE(game.shows(mate + ".flash"));
    EXPECT_EQ(game.text(mate + ".power"), "36K");
    EXPECT_EQ(game.text(foe + ".power"), "35K");
    EXPECT_TRUE(game.shows("enemies.title"));
}

TEST_F(LiveBattleHelpers, EachAbilityIsUsedOnce)
{
    enter();
    playHero();
    // With the reply held back the first ability is still pending, so neither the second tap on it
    // nor the other ability may send anything.
    game.hold();
    game.tap("Power Attribute");
    game.tap("Power Attribute");
    game.tap("Wisdom Attribute");
    ASSERT_EQ(game.requests(triggering).size(), 1);
    EXPECT_EQ(game.requests(triggering)[0]["hero_id"].integer(), heroId);
    EXPECT_EQ(game.requests(triggering)[0]["ability_type"].integer(), 1);
    // No such battle there.
    game.release();
    closeAlert();

    game.answer(triggering, Json::object());
    // The refusal has freed the abilities again, so this one goes out as the second request.
    game.tap("Wisdom Attribute");
    game.advance(500);
    game.tap("Power Attribute");
    EXPECT_EQ(game.requests(triggering).size(), 2) << "the others fill up first";
    // Long enough for the others to fill up, so the next tap fails because the ability is spent
    // and not because it has to wait.
    game.advance(2000);
    game.tap("Wisdom Attribute");
    EXPECT_EQ(game.requests(triggering).size(), 2) << "it is used up";

    // The news of it outruns the reply.
    game.hold();
    game.answer(triggering, Json::object());
    game.tap("Blessing Attribute");
    // The use is known while its own reply is still held. The filling up starts now and is over
    // after the 2 seconds below.
    battle.use({mainPlayer.id, mainPlayer.id, Blessing, 2});
    battleManager.changed.emit(battleId);
    game.advance(2000);
    game.release();
    game.advance(200);
    // Follows the late reply by 200 milliseconds and must go through, so that reply hasn't started
    // the filling up anew. It is the fourth request, after the refused Power, Wisdom and Blessing.
    game.tap("Power Attribute");
    EXPECT_EQ(game.requests(triggering).size(), 4);
}

TEST_F(LiveBattleHelpers, ARefusedHeroLeavesWithHisAbilities)
{
    enter();
    playHero();
    EXPECT_TRUE(game.shows("heroAbilities"));
    // Changes just the battle; the board hides the abilities when it is told in the next line.
    battle.takeBack(heroId);
    battleManager.changed.emit(battleId);
    EXPECT_FALSE(game.shows("heroAbilities"));
    // In mid-flight.
    battleManager.sendSelectedCardToBattle(heroId);
    game.advance(2500);
    EXPECT_FALSE(game.shows("heroAbilities"));
}

TEST_F(LiveBattleHelpers, TheEnemysAbilitiesRiseFromHisHero)
{
    enter();
    // His hero isn't on the board yet, so there is nothing for the benefit to rise from.
    battle.use({enemyId, enemyId, Blessing, 40});
    game.advance(1100);
    EXPECT_FALSE(game.shows("enemyHero.benefit"));
    // The fifth round is the hero's. The wait lets him land before the next ability is used.
    play(enemyId, enemyId, 5, 100);
    game.advance(3000);
    battle.use({enemyId, enemyId, Power, 1500});
    game.advance(1100);
    EXPECT_EQ(game.text("enemyHero.benefit"), "+1,500");
    game.advance(3000);
    EXPECT_FALSE(game.shows("enemyHero.benefit"));
}
