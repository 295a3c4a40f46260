/*
 * Checks the battle model and the power bar by themselves, without a game, server or scenes. Time
 * is handed in with each question, so a battle can be asked about any second after its start. The
 * tests cover how cards and calls for help move the rounds, and that totals do not depend on the
 * order of the news. The bar, in contrast, remembers earlier totals, so there the order of steps
 * matters.
 */
#include "core/Tuning.h"
#include "features/livebattle/LiveBattle.h"
#include "features/livebattle/PowerBalance.h"

#include <gtest/gtest.h>

namespace {

constexpr int me = 1;
constexpr int enemy = 2;
constexpr int mate = 3;
constexpr int helper = 4;
// An arbitrary start; the tests give their times as seconds after it.
constexpr Seconds begin = 1000;

// Player and team are separate because a helper's card counts for the team he helps: the mate
// plays with his own id and the team of me.
LiveBattle::PlayedCard card(int id, int playerId, int teamId, int round, std::int64_t power = 100)
{
    return {{.id = id, .power = power}, playerId, teamId, round};
}

// The battle is seen from the player's side, so powerOfSide(true) is the team of me. It has to be
// started before rounds can be asked for.
LiveBattle battleOfMine()
{
    LiveBattle battle(7, me);
    battle.ownerTeamId = me;
    battle.mainEnemyId = enemy;
    battle.start(Tuning(), begin);
    return battle;
}

} // namespace

TEST(LiveBattleModel, KnowsTheRoundAtAnyMoment)
{
    struct Moment {
        Seconds elapsed;
        std::optional<int> round;
        Seconds left;
    };
    const LiveBattle battle = battleOfMine();
    // The first round lasts 28 seconds and the three others 10 each, which makes 58. A round ends
    // exactly on its limit: at 27 there is one second left, at 28 the second round has all its 10.
    for (const auto& [elapsed, round, left] :
         {Moment{0, 1, 28}, {27, 1, 1}, {28, 2, 10}, {37, 2, 1}, {38, 3, 10}, {57, 4, 1}, {58, {}, 0}}) {
        EXPECT_EQ(battle.round(begin + elapsed), round) << elapsed;
        EXPECT_EQ(battle.secondsLeft(begin + elapsed), left) << elapsed;
    }
}

TEST(LiveBattleModel, ACardGivesTheRestOfItsRoundToTheNextOne)
{
    LiveBattle battle = battleOfMine();
    battle.play(card(10, me, me, *battle.nextRound(begin + 8)));
    EXPECT_EQ(battle.round(begin + 8), 2);
    // Round 1 had 20 seconds left, and they are added to the 10 of round 2. The later rounds keep
    // their times, so round 2 still ends at 38.
    EXPECT_EQ(battle.secondsLeft(begin + 8), 30);

    // Round 2 passes by.
    EXPECT_EQ(battle.nextRound(begin + 40), 3);
    EXPECT_TRUE(battle.isMissed(2, begin + 40));
    EXPECT_FALSE(battle.isMissed(1, begin + 40));

    battle.play(card(11, me, me, 3));
    battle.play(card(12, me, me, *battle.nextRound(begin + 40)));
    EXPECT_EQ(battle.nextRound(begin + 40), std::nullopt);
    EXPECT_EQ(battle.round(begin + 57), 4);
    battle.takeBack(12);
    // A card taken back does not give its round free again, so nothing is left to play even though
    // the fourth round is still to come.
    EXPECT_EQ(battle.nextRound(begin + 41), std::nullopt);
}

TEST(LiveBattleModel, ACallForHelpGivesTimeToTheRoundThatRuns)
{
    LiveBattle battle = battleOfMine();
    EXPECT_TRUE(battle.callForHelp(Tuning(), me, begin + 30));
    // Each side's call counts once; a repeat by the same player changes nothing.
    EXPECT_FALSE(battle.callForHelp(Tuning(), me, begin + 33));
    EXPECT_EQ(battle.round(begin + 30), 2);
    // Round 2 had 8 seconds left and gains 31. With the two rounds of 10 after it, the battle ends
    // 59 seconds after the call.
    EXPECT_EQ(battle.secondsLeft(begin + 30), 39);
    EXPECT_EQ(battle.end(), begin + 30 + 59);
    battle.callForHelp(Tuning(), enemy, begin + 35);
    // The enemy's call moves the end from 89 to 96 seconds after the start, and round 1 stays
    // missed.
    EXPECT_EQ(battle.end(), begin + 35 + 61);
    EXPECT_TRUE(battle.isMissed(1, begin + 35));
}

// Who hears of everything twice and in another order must come to the same totals.
TEST(LiveBattleModel, CountsEverythingOnceInAnyOrder)
{
    const std::vector<std::function<void(LiveBattle&)>> news = {
        [](LiveBattle& battle) { battle.play(card(10, me, me, 1, 100)); },
        [](LiveBattle& battle) { battle.play(card(20, enemy, enemy, 4, 70)); },
        [](LiveBattle& battle) { battle.play(card(21, enemy, enemy, 2, 60)); },
        [](LiveBattle& battle) { battle.play(card(22, enemy, enemy, 5, 9)); },
        [](LiveBattle& battle) { battle.play(card(30, mate, me, 1, 40)); },
        [](LiveBattle& battle) { battle.play(card(40, helper, enemy, 3, 5)); },
        [](LiveBattle& battle) {
            battle.use({mate, me, LiveBattle::AbilityType::Power, 8, {{30, 8}}});
        },
        [](LiveBattle& battle) {
            battle.use({enemy, enemy, LiveBattle::AbilityType::Power, 13, {{20, 7}, {21, 6}}});
        },
        [](LiveBattle& battle) {
            battle.use({enemy, enemy, LiveBattle::AbilityType::Wisdom, 50});
        },
        [](LiveBattle& battle) {
            battle.join({helper, "Helper", enemy});
        },
    };
    for (int order = 0; order < 10; ++order) {
        LiveBattle battle = battleOfMine();
        // Seven and ten share no factor, so ten steps touch each message once and twenty touch it
        // twice. Order 0 brings the enemy's power ability at step 1, before cards 20 and 21 at
        // steps 3 and 6, so the raise must wait for its cards.
        for (std::size_t step = 0; step < 2 * news.size(); ++step)
            news[(step * 7 + order) % news.size()](battle);
        // His side has 100 + 40 + 8 = 148, the enemy's 70 + 60 + 9 + 5 + 7 + 6 = 157. The wisdom
        // ability adds no power.
        EXPECT_EQ(battle.powerOfSide(true), 148);
        EXPECT_EQ(battle.powerOfSide(false), 157);
        EXPECT_EQ(battle.powerOfParticipant(mate), 48);
        EXPECT_EQ(battle.powerOf(battle.cardsOf(mate).front()), 48);
        EXPECT_EQ(battle.helpers(false).size(), 1);
        EXPECT_TRUE(battle.hasHero(enemy));
    }
}

TEST(LiveBattleModel, TheBarFollowsTheLead)
{
    struct Step {
        PowerBalance::Totals totals;
        double value;
    };
    const auto follow = [](std::initializer_list<Step> steps) {
        // One balance lives through a whole sequence, since each value depends on the leads before
        // it.
        PowerBalance balance;
        for (const Step& step : steps)
            EXPECT_DOUBLE_EQ(balance.update(step.totals), step.value) << step.totals.own << ':' << step.totals.enemy;
    };
    // A card is considered, put back, considered again and placed; then the enemy makes up for it, and leads.
    follow({{{100, 0, 0, 10}, 0.5},
            {{0, 0, 0, 0}, 0},
            {{100, 0, 0, 10}, 0.5},
            {{100, 0, 1, 0}, 0.5},
            {{100, 100, 1, 0}, 0},
            {{100, 160, 1, 0}, -0.5},
            {{100, 190, 1, 0}, -0.75},
            {{100, 145, 1, 0}, -0.375}});
    // The scale survives a change of sides: with 50 as half the bar, a lead of 70 gives 0.5 * 70 /
    // 50 = 0.7.
    follow({{{0, 50, 0, 0}, -0.5}, {{120, 50, 1, 0}, 0.7}});
    // Three cards looked at one after the other are no three steps.
    follow({{{100, 0, 1, 0}, 0.5}, {{100, 0, 1, 0}, 0.5}, {{300, 0, 1, 10}, 0.75}, {{900, 0, 1, 11}, 0.75}});
    // Who comes late sees who leads.
    follow({{{900, 100, 0, 0}, 0.5}, {{1300, 100, 0, 10}, 0.75}, {{900, 100, 0, 0}, 0.5}});
    // Mates have played meanwhile.
    follow({{{100, 0, 0, 0}, 0.5}, {{150, 0, 0, 0, true}, 0.5}, {{150, 0, 0, 0}, 0.5}});
}
