/*
 * Checks how a battle's result becomes a script of timed beats, and how the battle screen plays
 * that script. The first tests need only the script: they rebuild the powers of both rows at a
 * given time by running through the beats, and compare them with the result. The later ones open
 * the screen, move its clock to a time taken from the script and look at cards, sounds and labels.
 * Times are milliseconds from the start of the replay, so script and screen can be held against
 * each other directly.
 */
#include "features/battle/FightScenes.h"
#include "features/battle/ReplayScript.h"
#include "features/cards/CardView.h"
#include "tests/Fighting.h"

#include <numeric>

namespace {

using Beat = ReplayScript::Beat;
using Kind = Beat::Kind;
using Side = ReplayScript::Side;
using Powers = std::vector<std::int64_t>;

// Each marks an outcome, so the tests look for them to learn whether and how often one was
// reached.
constexpr char winSound[] = "Audio/GV-win.wav";
constexpr char loseSound[] = "Audio/GV-lose.wav";

// The ids count from 1.
ReplayScript::Row rowWith(const Powers& powers)
{
    // Combos and heroes name the cards they raise by id, so a test that raises the first card
    // names id 1.
    ReplayScript::Row row;
    for (const std::int64_t power : powers) {
        row.push_back({int(row.size()) + 1});
        row.back().face.power = power;
    }
    return row;
}

// Both rows are taken from the result itself, so they include the tribe's bonus card wherever the
// result has a bonus power.
ReplayScript scriptOf(const Operation& result, bool singleAttacker = false)
{
    return ReplayScript::write(result, ReplayScript::rowOf(result, Side::attacker),
                               ReplayScript::rowOf(result, Side::defender), singleAttacker);
}

// What the cards of a side show just before that time.
Powers powersAt(const ReplayScript& script, Side side, int time)
{
    // Begins with the powers the cards are dealt with and lets every later change overwrite them.
    // A beat holds the new power, not the difference, so the last one before the time wins; this
    // needs the beats in order of time. A beat at exactly that time doesn't count yet.
    Powers powers;
    for (const auto& fighter : side == Side::attacker ? script.attackers : script.defenders)
        powers.push_back(*fighter.face.power);
    for (const Beat& beat : script.beats) {
        const bool counts = beat.kind == Kind::comboGain || beat.kind == Kind::heroGain || beat.kind == Kind::hit ||
                            beat.kind == Kind::recoil;
        if (counts && beat.side == side && beat.time < time)
            powers.at(beat.place) = beat.power;
    }
    return powers;
}

// The order is kept, so the first of them is also the earliest.
std::vector<Beat> beatsOf(const ReplayScript& script, Kind kind)
{
    std::vector<Beat> beats;
    std::ranges::copy_if(script.beats, std::back_inserter(beats), [=](const Beat& beat) { return beat.kind == kind; });
    return beats;
}

// The typed zero makes the addition run in 64 bits.
std::int64_t sum(const Powers& powers)
{
    return std::accumulate(powers.begin(), powers.end(), std::int64_t{});
}

// Up to five cards, some of them raised by a combo or a hero. Small powers make many ties.
void dealSide(Random& random, UserCards& cards, std::vector<Fights::PlayedCombo>& combos,
              std::optional<Fights::HeroBenefits>& hero, std::int64_t& bonus)
{
    // Half of the fights have powers from 1 to 6, the others up to 5000.
    const int highest = random.chance(0.5) ? 6 : 5000;
    if (random.chance(0.4))
        hero.emplace();
    for (int id = random.between(1, 5); id > 0; --id) {
        std::int64_t power = random.between(1, highest);
        cards[id] = {.id = id, .baseId = owned("Apple").baseId, .power = power};
        // The combo doubles the power at the moment it is noted down, so a hero that comes later
        // builds on the doubled value.
        if (random.chance(0.2))
            combos.push_back({.cards = {{id, power *= 2}}, .benefit = 100});
        // Heroes too give the new total. A card of 3 that a combo has made 6 and a hero helps by 4
        // is noted as 10. A hero may also turn out to help nobody.
        if (hero && random.chance(0.8))
            hero->affectedCardsInfo.push_back({id, power + random.between(1, highest)});
    }
    bonus = random.chance(0.3) ? random.between(1, highest) : 0;
}

// The sample has a combo, a hero and the tribe's card.
Operation sampleResult()
{
    // Handed out as a copy, which the tests may change as they like.
    return *scenes.row(BattleAnimationParams::scenePath)->sample().as<BattleAnimationParams>().operation;
}

void replay(TestGame& game, const Operation& result, bool isTutorial = false)
{
    game.open(BattleAnimationParams::scenePath, BattleAnimationParams{.operation = result, .isTutorial = isTutorial});
}

// The sounds pile up over the whole life of the game, so a test with several replays has to expect
// a growing number.
int timesPlayed(const TestGame& game, const char* sound)
{
    return int(std::ranges::count(game.sounds(), sound));
}

} // namespace

TEST(ReplayScript, RoundByRound)
{
    // In the first case 20 meets 5 and keeps 15, while 3 and 4 both strike the 10 and leave it 3;
    // in the second round 15 beats that 3 and keeps 12. Attackers without an opponent of their own
    // join in against one that is left, unless singleAttacker is set: then they come one at a
    // time. Where the outcome contradicts the powers, the winner's last card is left with 1.
    const struct {
        Powers attackers, defenders;
        bool isWon;
        // Both rows after each round.
        std::vector<std::pair<Powers, Powers>> rounds;
        bool singleAttacker = false;
    } cases[] = {
        {{20, 3, 4}, {5, 10}, true, {{{15, 0, 0}, {0, 3}}, {{12, 0, 0}, {0, 0}}}},
        {{5}, {5}, true, {{{0}, {0}}}},
        {{2, 2}, {10}, false, {{{0, 0}, {6}}}},
        {{10}, {4, 3}, true, {{{6}, {0, 3}}, {{3}, {0, 0}}}},
        {{9, 9, 9}, {4}, true, {{{5, 9, 9}, {0}}}},
        {{3, 50}, {40}, true, {{{0, 50}, {37}}, {{0, 13}, {0}}}, true},
        {{7}, {}, true, {}},
        // The server's luck.
        {{5}, {8, 9}, true, {{{1}, {0, 9}}, {{1}, {0, 0}}}},
        {{8, 9}, {5}, false, {{{0, 0}, {1}}}},
        {{5}, {5}, false, {{{0}, {1}}}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(testing::PrintToString(each.attackers) + testing::PrintToString(each.defenders));
        const auto script = ReplayScript::write({.outcome = each.isWon}, rowWith(each.attackers),
                                                rowWith(each.defenders), each.singleAttacker);
        // The first round starts at 2800 and each takes 2500. The powers are read at the moment a
        // round ends. Without defenders there is no round, and the script ends at 2800.
        int time = 2800;
        for (const auto& [attackers, defenders] : each.rounds) {
            time += 2500;
            EXPECT_EQ(powersAt(script, Side::attacker, time), attackers);
            EXPECT_EQ(powersAt(script, Side::defender, time), defenders);
        }
        EXPECT_EQ(script.beats.back().time, time);
    }
}

TEST(ReplayScript, TheFirstRoundWaitsForCombosAndHeroes)
{
    const std::vector<Fights::PlayedCombo> combo{{.cards = {{1, 20}}}};
    const Fights::HeroBenefits help{.affectedCardsInfo = {{1, 30}}};
    // A hero delays the first round by 2100, a combo by 4000, and both by 6100, which makes 8900.
    // A hero that helps no card costs no time. With both, the combo comes first, so the hero's 30
    // stands at the end and not the combo's 20.
    const struct {
        Operation result;
        int start;
        std::int64_t attack, defence;
    } cases[] = {
        {{}, 2800, 10, 10},
        {{.attackerHeroData = Fights::HeroBenefits{}}, 2800, 10, 10},
        {{.defenderHeroData = help}, 4900, 10, 30},
        {{.defenderComboCardData = combo}, 6800, 10, 20},
        {{.attackerComboCardData = combo, .attackerHeroData = help}, 8900, 30, 10},
    };
    for (const auto& each : cases) {
        const auto script = ReplayScript::write(each.result, rowWith({10}), rowWith({10}));
        // The first lunge begins 60 after the round does, and by then all gains have been shown.
        EXPECT_EQ(beatsOf(script, Kind::lunge).at(0).time, each.start + 60);
        EXPECT_EQ(powersAt(script, Side::attacker, each.start), Powers{each.attack});
        EXPECT_EQ(powersAt(script, Side::defender, each.start), Powers{each.defence});
    }
}

TEST(ReplayScript, OnlyThePlayersFruitsGetAClock)
{
    TestGame game({.player = TestGame::Who::Rich});
    Operation result = sampleResult();
    result.defenceBonusPower = 70;
    const ReplayScript script = scriptOf(result);

    // The tribe's card stands last in its row and has the bonus as its power.
    EXPECT_EQ(script.attackers.back().face.power, result.attackBonusPower);
    EXPECT_EQ(script.defenders.back().face.power, 70);
    const auto clocks = beatsOf(script, Kind::clock);
    // Looking up the card's id throws if it isn't among the attacking cards, so a clock on a card
    // from elsewhere fails the test as well.
    EXPECT_EQ(clocks.size(), 4);
    for (const Beat& clock : clocks)
        EXPECT_FALSE(result.attackingCards.at(script.attackers.at(clock.place).id).base().isHero);
}

TEST(ReplayScript, AlwaysEndsAsTheServerSaid)
{
    TestGame game({.player = TestGame::Who::Fresh});
    // The seed is fixed, so the number of a failing fight leads to the same fight on the next run.
    Random random(7);
    for (int fight = 0; fight < 2000; ++fight) {
        SCOPED_TRACE(fight);
        // The outcome is drawn without regard to the powers, so many of these fights end against
        // the odds.
        Operation result{.operationType = OperationType::battle, .outcome = random.chance(0.5)};
        dealSide(random, result.attackingCards, result.attackerComboCardData, result.attackerHeroData,
                 result.attackBonusPower);
        dealSide(random, result.defendingCards, result.defenderComboCardData, result.defenderHeroData,
                 result.defenceBonusPower);
        const ReplayScript script = scriptOf(result, random.chance(0.2));
        // The checks below rebuild powers from the beats and rely on this order.
        ASSERT_TRUE(std::ranges::is_sorted(script.beats, {}, &Beat::time));

        // Both sides have at least one card, so there is a first lunge. Just before it all gains
        // are in and no blow has fallen, so the sums must be the full powers.
        const int start = beatsOf(script, Kind::lunge).at(0).time;
        ASSERT_EQ(sum(powersAt(script, Side::attacker, start)), result.attackPower());
        const std::int64_t lead = result.attackPower() - sum(powersAt(script, Side::defender, start));
        const Powers attackers = powersAt(script, Side::attacker, script.beats.back().time);
        const Powers defenders = powersAt(script, Side::defender, script.beats.back().time);
        // The losing side is left with nothing, whatever its powers were.
        ASSERT_EQ(sum(result.outcome ? defenders : attackers), 0);
        // Where the powers explain the result, nothing has been bent.
        const std::int64_t left = sum(result.outcome ? attackers : defenders);
        // A tie counts as explained if the attacker wins. When 12 beats 7, exactly 5 must be left;
        // when 7 is said to beat 12, at most 1 may be.
        ASSERT_TRUE((lead >= 0) == result.outcome ? left == std::abs(lead) : left <= 1) << left;

        // Whoever is out falls once, and does nothing after that.
        std::set<std::pair<Side, int>> fallen;
        for (const Beat& beat : script.beats) {
            // Checked before the fall is noted, so the fall itself passes and a second one
            // doesn't. The end is exempt, whatever side and place it names.
            ASSERT_TRUE(beat.kind == Kind::end || !fallen.contains({beat.side, beat.place}));
            if (beat.kind == Kind::fall)
                fallen.insert({beat.side, beat.place});
        }
        ASSERT_EQ(std::ssize(fallen), std::ranges::count(attackers, 0) + std::ranges::count(defenders, 0));
    }
}

TEST(Replay, TheCardsShowWhatTheScriptSays)
{
    TestGame game({.player = TestGame::Who::Rich});
    for (const bool isWon : {true, false}) {
        // One strong defender takes several blows in quick succession.
        Operation result = sampleResult();
        result.operationType = OperationType::battle;
        result.defender.name = "Lord Lemon";
        result.outcome = isWon;
        // The defender has 9 less or 9 more than all attackers together, so he must end with 0 or
        // with 9.
        result.defendingCards[1] = {.baseId = owned("Apple").baseId, .power = result.attackPower() + (isWon ? -9 : 9)};
        const ReplayScript script = scriptOf(result);
        const int end = script.beats.back().time;

        replay(game, result);
        // Stops 100 short of the end: the last blow has to be visible, but neither the label nor
        // the final sound may be there.
        game.advance(end - 100);
        EXPECT_EQ(game.text("rightText"), "Lord Lemon");
        EXPECT_FALSE(game.shows("continueLabel"));
        Powers shown;
        for (int place = 0; place < std::ssize(script.attackers); ++place)
            shown.push_back(game.get<CardView>(concat("attacker", place, ".card")).power->value());
        EXPECT_EQ(shown, powersAt(script, Side::attacker, end));
        EXPECT_EQ(game.get<CardView>("defender0.card").power->value(), isWon ? 0 : 9);

        // Now 100 past the end.
        game.advance(200);
        EXPECT_EQ(game.sounds().back(), isWon ? winSound : loseSound);
        EXPECT_TRUE(game.shows("continueLabel"));
    }
}

TEST(Replay, CanBeSkippedAtAnyMoment)
{
    TestGame game({.player = TestGame::Who::Rich});
    Operation result = sampleResult();
    result.questPower = 1000;
    result.goldGain = 0;
    // The loop runs beyond the end as well, where the tap is no longer a skip but the usual way on
    // to the outcome.
    const int end = scriptOf(result).beats.back().time;
    int replays = 0;
    for (int moment = 0; moment < end + 300; moment += 100) {
        SCOPED_TRACE(moment);
        replay(game, result);
        game.advance(moment);
        game.tapAt(stage.centre());
        ASSERT_TRUE(game.shows("outcome"));
        // One more for each replay: skipping must not drop the final sound, nor play it twice.
        ASSERT_EQ(timesPlayed(game, winSound), ++replays);

        // No beat is heard after it. The longest wait between two is that of the combo.
        const size_t heard = game.sounds().size();
        game.tapAt({5, 5});
        // Every tenth moment waits 3000 for late beats, the others only 300, which keeps the test
        // short.
        game.advance(moment % 1000 == 0 ? 3000 : 300);
        ASSERT_EQ(game.sounds().size(), heard);
    }
}

TEST(Replay, LeavesNothingRunningWhenItsScreenIsLeft)
{
    TestGame game("Scenes.Sample");
    game.advance(1000);
    // Counted after the sample screen has come to rest, so that its own timers and transitions
    // belong to the measure.
    const int timers = stage.timerCount();
    const int transitions = stage.transitionCount();
    for (const int moment : {200, 3500, 7400, 9400}) {
        replay(game, sampleResult());
        game.advance(moment);
        // Leaves in the middle of the replay. The second that follows lets the change of screens
        // finish, so that anything still counted comes from the replay.
        game.open("Scenes.Sample");
        game.advance(1000);
        EXPECT_EQ(stage.timerCount(), timers) << moment;
        EXPECT_EQ(stage.transitionCount(), transitions) << moment;
    }
}

TEST(Replay, TheTutorialsMustBeWatchedToItsEnd)
{
    TestGame game({.player = TestGame::Who::Fresh});
    // A real fight, fought with two of the player's own cards, rather than the sample.
    const Operation result = fight(game, questWith({owned("Apple").id, owned("Kiwi").id})).value();
    replay(game, result, true);
    game.advance(4000);
    EXPECT_TRUE(game.shows("ring"));
    // Both ways of cutting a replay short are tried, and neither may lead to the outcome.
    game.tapAt(stage.centre());
    game.pressBack();
    EXPECT_FALSE(game.shows("outcome"));

    // Once the label is there the same tap works, so the replay holds him only until its end.
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("continueLabel"); }));
    game.tapAt(stage.centre());
    EXPECT_TRUE(game.shows("outcome"));
}
