/*
 * Asks the server for lists of opponents and for battles, mostly without a game, and checks the
 * rules that its replies follow. Two scripted players share one TestWorld: changeAccount rewrites
 * their accounts, and skip moves the clock. A victim whom no list has named is refused, so listOf
 * comes before attack where a fight is expected. The last case starts a whole game, fights two
 * hundred rounds and checks that the replay written from each result agrees with the powers behind
 * it.
 */
#include "core/Endpoints.h"
#include "core/Tuning.h"
#include "features/battle/BattleEndpoints.h"
#include "features/battle/ReplayScript.h"
#include "server/Attack.h"
#include "server/Battles.h"
#include "server/Catalogue.h"
#include "server/GoldenHour.h"
#include "tests/Fighting.h"
#include "tests/ScriptedBattles.h"

#include <numeric>

// Whom the stand-in server lists, and what it makes of a battle.

using namespace standin;

namespace {

void enhanceAll(Account& account, int factor)
{
    for (auto& [id, card] : account.cards)
        card.power *= factor;
}

// Two new players who are online. The robber is much the stronger.
struct BattleServer : testing::Test {
    // The world comes before the players, who are bound to its server, and they come before the
    // ids that their first load returns. Members are built in the order of declaration, so this
    // order must stay.
    TestWorld world;
    ScriptedPlayer robber{world.server};
    ScriptedPlayer victim{world.server};
    const int robberId = robber.load()["id"].integer();
    const Json victimLoad = victim.load();
    const int victimId = victimLoad["id"].integer();

    BattleServer()
    {
        robber.changeAccount([](Call&, Account& account) { enhanceAll(account, 10); });
        victim.changeAccount([](Call&, Account& account) {
            account.gold = 10'000;
            account.bank.balance = 700;
        });
    }

    // Moves the clock and nothing more. What the server does with the time that has passed shows
    // at its next tick or request.
    void skip(Seconds time) { world.milliseconds += time * 1000.0; }
};

TEST_F(BattleServer, AListHasEightRivalsOfAllStrengthsAndWhoeverIsOnline)
{
    ASSERT_TRUE(world.server.populate(Others::Still));
    ScriptedPlayer sample(world.server);
    const Json load = sample.load(world.settings.key("samplePlayer"));
    victim.hangUp();

    // Once with all his cards, and once while the best of them rest.
    for (const std::int64_t strongestReady : {std::numeric_limits<std::int64_t>::max(), std::int64_t(1000)}) {
        Lineup ready;
        Lineup next;
        sample.changeAccount([&](Call& call, Account& account) {
            // With the greatest number as the limit no card rests; with 1000 those above that
            // power count as just used.
            for (auto& [id, card] : account.cards)
                card.lastUsedAt = card.power > strongestReady ? call.now : 0;
            // next is the best team once the fruits of ready are gone, thus the one for a second
            // fight.
            Account withoutTired = rested(call, account);
            ready = bestAttack(call, withoutTired);
            for (const int id : ready.cardIds)
                withoutTired.cards.erase(id);
            next = bestAttack(call, withoutTired);
        });
        std::set<int> tooStrong;
        for (int look = 0; look < 12; ++look) {
            auto list = listOf(sample);
            EXPECT_EQ(list.size(), 8U);
            // Checks that he is listed and takes him out in one step, so that his power does not
            // enter the comparisons below.
            EXPECT_EQ(list.erase(robberId), 1U) << "he is far weaker, but online";
            EXPECT_FALSE(list.contains(victimId) || list.contains(load["id"].integer()));
            std::set<std::int64_t> powers;
            for (const auto& [id, entry] : list) {
                EXPECT_NE(entry["tribe_name"], load["tribe"]["name"]);
                powers.insert(entry["def_power"].int64());
            }
            EXPECT_LT(*powers.begin(), next.power()) << "the list is for several fights";
            // Counts the different powers above that of the best ready team. Over twelve lists
            // this number has to vary, or a player could tell without a scout how many are too
            // strong.
            tooStrong.insert(int(std::distance(powers.upper_bound(ready.power()), powers.end())));
        }
        EXPECT_GE(tooStrong.size(), 2U) << "only a scout can tell";
        EXPECT_LE(*tooStrong.rbegin(), 7);
    }
}

TEST_F(BattleServer, SmallVillagesAreSeldomTooStrongAndNoneIsBeforeTheFirstWin)
{
    victim.hangUp();
    constexpr int looks = 40;
    // How often who is too strong, the weakest of a list first.
    const auto losses = [this](int wonBattles) {
        std::vector<int> counts(8);
        for (int look = 0; look < looks; ++look) {
            robber.changeAccount([wonBattles](Call&, Account& account) {
                account.wonBattles = wonBattles;
                account.tutorialId = 1;
            });
            std::vector<double> ratios;
            for (const auto& [id, entry] : listOf(robber))
                ratios.push_back(entry["power_ratio"].number());
            std::ranges::sort(ratios);
            // After sorting, place 0 is the weakest of this list. A ratio above 1 counts as too
            // strong, and at() throws if the list has fewer than eight.
            for (std::size_t place = 0; place < counts.size(); ++place)
                counts[place] += ratios.at(place) > 1;
        }
        return counts;
    };
    EXPECT_EQ(losses(0), std::vector<int>(8));
    // With a thousand wins the weakest is beatable in all forty lists, the fourth is too strong in
    // some but in fewer than twenty, and the eighth in more than twenty.
    const std::vector<int> counts = losses(1000);
    EXPECT_EQ(counts[0], 0);
    EXPECT_GT(counts[3], 0);
    EXPECT_LT(counts[3], looks / 2);
    EXPECT_GT(counts[7], looks / 2);
}

TEST_F(BattleServer, OnAnEmptyServerAListIsFullAtAnyStrength)
{
    robber.hangUp();
    // The weakest rival may have at most the power of a full deck of these equal fruits. Two
    // fruits of 1,500,000,000 already exceed a signed 32-bit number, so the powers are kept in 64
    // bits.
    for (const std::int64_t fruitPower : {20, 25, 45, 100, 3'000, 1'000'000, 1'500'000'000}) {
        victim.changeAccount([fruitPower](Call&, Account& account) {
            for (auto& [id, card] : account.cards)
                card.power = fruitPower;
        });
        const auto list = listOf(victim);
        ASSERT_EQ(list.size(), 8U) << fruitPower;
        EXPECT_LE(list.at(weakestOf(list))["def_power"].int64(), Account::deckSize * fruitPower) << fruitPower;
    }
}

TEST_F(BattleServer, ABeginnerWhoseBestFruitsRestFindsOnlyRivalsThatTheOthersBeat)
{
    robber.hangUp();
    for (const std::int64_t fruitPower : {15, 19, 25})
        for (int awake = 1; awake <= 4; ++awake) {
            victim.changeAccount([=](Call& call, Account& account) {
                account.tutorialId = 1;
                // The fruits have equal power, so it does not matter which of them stay awake.
                // With two awake at 19 no rival may have more than 38.
                for (int place = 0; auto& [id, card] : account.cards) {
                    card.power = fruitPower;
                    card.lastUsedAt = place++ < awake ? 0 : call.now;
                }
            });
            const auto list = listOf(victim);
            EXPECT_EQ(list.size(), 8U) << awake << " of " << fruitPower;
            for (const auto& [id, entry] : list)
                EXPECT_LE(entry["def_power"].int64(), awake * fruitPower);
        }
}

TEST_F(BattleServer, AScoutCostsWhatTheListHasNamed)
{
    robber.changeAccount([](Call&, Account& account) { account.q = 1000; });
    EXPECT_EQ(robber.post(API_FetchBattleOpponenet)["data"]["scout_cost"].integer(), 130);
    // One short of two scouts at 130: the first leaves 129, and the second is refused without
    // taking anything.
    robber.changeAccount([](Call&, Account& account) { account.gold = 259; });
    EXPECT_TRUE(robber.post(API_Scout)["status"].boolean());
    EXPECT_EQ(robber.post(API_Scout)["data"]["code"].integer(), ErrorCode::NotEnoughGold);
    EXPECT_EQ(robber.account().gold, 129);
}

TEST_F(BattleServer, ABeginnersFirstWinBringsMoreThanItsScoutCosts)
{
    for (ScriptedPlayer* player : {&robber, &victim})
        player->hangUp();
    victim.changeAccount([](Call& call, Account& account) { account.level = call.tuning.UnlockLevel_Battle; });
    const int scoutCost = victim.post(API_FetchBattleOpponenet)["data"]["scout_cost"].integer();
    const Json win = attack(victim, weakestOf(listOf(victim)));
    ASSERT_TRUE(win["outcome"].boolean());
    EXPECT_GE(win["gold_added"].integer(), 2 * scoutCost);
}

TEST_F(BattleServer, EachWinOfADayTakesLessOfThePurseUntilAShieldComes)
{
    listOf(robber);
    const Account before = victim.account();
    // A tenth of 10,000 is 1000, a twentieth of the 9000 left is 450, and a thirtieth of the 8550
    // left is 285; together they make 1735.
    for (const int loot : {1000, 450, 285})
        EXPECT_EQ(attack(robber, victimId)["gold_added"].integer(), loot);

    Account robbed = victim.account();
    // Reads the new gold and puts the old amount back in one step, so that the comparison below is
    // about the rest of the account.
    EXPECT_EQ(std::exchange(robbed.gold, before.gold), 10'000 - 1735);
    EXPECT_EQ(Json::from(robbed), Json::from(before)) << "bank, rests and counter are his own";

    const Json pushed{{"push_message_type", "player_status"}, {"player_id", victimId}, {"status", 4}};
    EXPECT_EQ(robber.takeRecords(), std::vector{pushed});
    EXPECT_EQ(attack(robber, victimId)["code"].integer(), ErrorCode::OpponentShielded);
    EXPECT_FALSE(listOf(robber).contains(victimId));

    skip(24 * hour);
    EXPECT_TRUE(listOf(robber).contains(victimId));
    // A day later the share is a tenth again: 8265 gives 826, rounded down. The shield has run out
    // as well.
    EXPECT_EQ(attack(robber, victimId)["gold_added"].integer(), 826);
}

TEST_F(BattleServer, AFortuneLosesNoMoreThanTheLevelAllows)
{
    listOf(robber);
    victim.changeAccount([](Call&, Account& account) { account.gold = 10'000'000; });
    // A tenth of this purse would be 1,000,000, so the 1000 shows the cap at work and not the
    // share.
    EXPECT_EQ(attack(robber, victimId)["gold_added"].integer(), 1000);
    EXPECT_EQ(victim.account().gold, 9'999'000);
}

TEST_F(BattleServer, RefusesWhoMayNotBeAttacked)
{
    // No list has named the victim yet, which is enough for a refusal. The other reasons can show
    // themselves only after listOf.
    EXPECT_EQ(attack(robber, victimId)["code"].integer(), ErrorCode::OpponentOutOfRange);
    listOf(robber);
    EXPECT_EQ(attack(robber, {})["code"].integer(), ErrorCode::NoOpponentChosen);
    EXPECT_EQ(attack(robber, 9999)["code"].integer(), ErrorCode::OpponentNotFound);
    EXPECT_EQ(attack(robber, robberId)["code"].integer(), ErrorCode::AttackOnOneself);

    victim.changeAccount([](Call&, Account& account) { account.cards.clear(); });
    EXPECT_EQ(attack(robber, victimId)["code"].integer(), ErrorCode::OpponentHasNoDefence);
    for (ScriptedPlayer* mate : {&robber, &victim})
        mate->changeAccount([](Call&, Account& account) { account.tribeId = 5; });
    // The victim still has no cards, so this also shows that the common tribe is looked at before
    // the defence.
    EXPECT_EQ(attack(robber, victimId)["code"].integer(), ErrorCode::BattleNotPossible);
    EXPECT_EQ(robber.account().q, 1);
}

TEST_F(BattleServer, FromTheLeaguesLevelAWinBringsSeedsAndALossCostsOnlySeeds)
{
    listOf(robber);
    listOf(victim);
    EXPECT_FALSE(attack(robber, victimId).has("score_added"));

    for (ScriptedPlayer* player : {&robber, &victim})
        player->changeAccount([](Call& call, Account& account) { account.level = call.tuning.UnlockLevel_League; });
    const std::int64_t gold = robber.account().gold;
    const Json win = attack(robber, victimId);
    EXPECT_EQ(win["league_id"].integer(), 26);
    EXPECT_GE(win["league_rank"].integer(), 1);
    EXPECT_GT(win["score_added"].integer(), 0);
    EXPECT_EQ(win["gold"].int64(), gold + win["gold_added"].int64() + win["league_bonus"].int64());
    EXPECT_EQ(win["gold"].int64(), robber.account().gold);
    EXPECT_EQ(win["league_bonus"].integer(), 25) << "it is his second win over him";

    victim.changeAccount([](Call&, Account& account) { account.weeklyScore = 2; });
    const Account before = victim.account();
    const Json loss = attack(victim, robberId);
    EXPECT_FALSE(loss["outcome"].boolean());
    EXPECT_EQ(loss["score_added"].integer(), -2);
    EXPECT_EQ(std::pair(victim.account().gold, victim.account().xp), std::pair(before.gold, before.xp));
}

TEST_F(BattleServer, TheGoldenHourDoublesTheWinButNotTheLoss)
{
    robber.changeAccount([](Call&, Account& account) { account.level = 30; });
    listOf(robber);
    const Json plain = attack(robber, victimId);

    // A full purse and a new day put the second fight on the terms of the first. Otherwise the
    // smaller share of a second win would spoil the comparison.
    victim.changeAccount([](Call&, Account& account) { account.gold = 10'000; });
    skip(24 * hour);
    for (bool isGolden = false; !isGolden;) {
        skip(hour / 4);
        world.server.perform([&](Call& call) { isGolden = goldenHourLeft(call) > 0; });
    }
    const Json golden = attack(robber, victimId);
    for (const char* gain : {"gold_added", "xp_added", "score_added"})
        EXPECT_EQ(golden[gain].integer(), 2 * plain[gain].integer()) << gain;
    // He loses a tenth as usual; the doubled part of the robber's gain is not taken from him.
    EXPECT_EQ(victim.account().gold, 9000);
}

TEST_F(BattleServer, MedalsComeOnceWithTheFightThatEarnsThem)
{
    listOf(robber);
    robber.changeAccount([](Call&, Account& account) {
        // 34 and 14 make 48 fights. The next attack is the 49th and brings nothing; the one after
        // it is the 50th and brings the medal.
        account.wonBattles = 34;
        account.lostBattles = 14;
    });
    EXPECT_FALSE(attack(robber, victimId).has("medals"));
    EXPECT_EQ(attack(robber, victimId)["medals"], (Json{{"10004", 1}}));

    robber.changeAccount([](Call&, Account& account) {
        account.liveBattles = 6000;
        account.wonLeagues = 5;
        account.collection.clear();
        for (const auto& [id, kind] : catalogue().baseCards)
            account.collection.push_back(id);
    });
    EXPECT_EQ(attack(robber, victimId)["medals"], (Json{{"10001", 2}, {"10005", 1}, {"10006", 1}}));
}

TEST_F(BattleServer, AComputerPlayersGoldGrowsBack)
{
    ASSERT_TRUE(world.server.populate(Others::Active));
    skip(1);
    world.server.tick();
    victim.hangUp();
    const auto list = listOf(robber);
    const int prey = weakestOf(list);
    const auto goldOfPrey = [&] { return world.server.database().find<Account>(prey)->gold; };
    ASSERT_TRUE(attack(robber, prey)["outcome"].boolean());
    EXPECT_LT(goldOfPrey(), list.at(prey)["gold"].int64());

    skip(90 * 24 * hour);
    world.server.tick();
    // Compared for equality: the gold comes back to the amount that was listed and has not grown
    // beyond it, even after ninety days.
    EXPECT_EQ(goldOfPrey(), list.at(prey)["gold"].int64());
}

TEST_F(BattleServer, RaidsComeOnlyWhileAPlayerIsAwayAndThreeAtMost)
{
    ASSERT_TRUE(world.server.populate(Others::Still));
    const auto goldAfter = [this](Seconds absence, bool isAway) {
        victim.changeAccount([](Call&, Account& account) { account.gold = 10'000; });
        if (isAway)
            victim.hangUp();
        skip(absence);
        const Json load = victim.load(victimLoad["restore_key"].text());
        // As the game does. Until then the server tells of the day's gold again.
        victim.post(API_Constants);
        EXPECT_EQ(load["bank_account_balance"].integer(), 700);
        // After such a break a day's gold is that of the first.
        const Json& daily = load["daily_reward"];
        // The day's gold is taken off again, so that the result differs from 10,000 by what raids
        // have taken. Without a day_index there is nothing to subtract.
        return load["gold"].integer() - (daily.has("day_index") ? daily["base_gold"].integer() : 0);
    };
    EXPECT_EQ(goldAfter(100 * hour, false), 10'000);
    EXPECT_EQ(goldAfter(hour, true), 10'000);

    std::set<int> purses;
    for (int holiday = 0; holiday < 10; ++holiday)
        purses.insert(goldAfter(1000 * hour, true));
    EXPECT_LT(*purses.begin(), 10'000);
    // Three raids of a tenth each give the lowest purse allowed: 10,000, 9000, 8100, 7290. A set
    // is sorted, so its first member is the least of the ten absences.
    EXPECT_GE(*purses.begin(), 7290);
}

// What is left of a row when the replay is over.
std::int64_t survivingPower(const ReplayScript& script, ReplayScript::Side side)
{
    using enum ReplayScript::Beat::Kind;
    const ReplayScript::Row& row = side == ReplayScript::Side::attacker ? script.attackers : script.defenders;
    // Starts with the powers that the fighters enter with and lets the beats overwrite them. A
    // beat holds the power after it, not the change, so the last one for a place stands.
    std::vector<std::int64_t> powers;
    for (const ReplayScript::Fighter& fighter : row)
        powers.push_back(*fighter.face.power);
    for (const ReplayScript::Beat& beat : script.beats)
        if (beat.side == side &&
            (beat.kind == comboGain || beat.kind == heroGain || beat.kind == hit || beat.kind == recoil))
            powers[beat.place] = beat.power;
    return std::reduce(powers.begin(), powers.end());
}

// Computer players have neither by themselves.
void giveBoostAndCombo(Call& call, int playerId)
{
    // This is a copy from the database, so the changes count only once it has been saved at the
    // end.
    Account player = call.database.find<Account>(playerId).value();
    player.powerBoost = Boost{.id = 24, .creationTime = call.now};
    player.potion = 30;
    const OwnedCard first = *player.bestFruits()[0];
    // The second best fruit takes the kind and the power of the best, so that the two make a pair.
    OwnedCard& twin = player.cards.at(player.bestFruits()[1]->id);
    twin.baseId = first.baseId;
    twin.power = first.power;
    call.database.save(player);
}

TEST(BattleReplay, NeverHasToBendToTheServersVerdict)
{
    TestGame game({.player = TestGame::Who::Rich, .others = Others::Still});
    game.setLevel(20);
    Random random(7);
    std::map<std::string, int> seen;
    for (int round = 0; round < 200; ++round) {
        std::vector<int> deck;
        game.changeAccount([&](Call& call, Account& account) {
            account.potion = random.between(0, 30);
            std::vector<int> fruits;
            // The assignment stands before the condition, so each card is woken, even those then
            // passed over because they are not free or are heroes.
            for (auto& [id, card] : account.cards)
                if (card.lastUsedAt = 0; card.isFree() && !card.base().isHero)
                    fruits.push_back(id);
            random.shuffle(fruits);
            deck = random.chance(0.6) ? bestAttack(call, account).cardIds
                                      : std::vector(fruits.begin(), fruits.begin() + 4);
            if (round % 10 == 0)
                for (const int id : BattleRecord::of(call, account.id).listed)
                    giveBoostAndCombo(call, id);
        });
        game.skip(10);
        if (round % 5 == 0)
            opponents.clearCachedBattleOpponents();
        std::vector<Opponent> list;
        opponents.fetchBattleOpponent([&list](const Opponents::List& fetched) { list = fetched.players; }, {});
        game.advance(100);
        // The cache is dropped every fifth round, and the rounds until then go through the first
        // five places of the list in turn.
        const Opponent& opponent = list.at(round % 5);

        Failure failure;
        const auto result = fight(game, battleWith(deck, opponent), &failure);
        ASSERT_TRUE(result) << failure.text;
        using Side = ReplayScript::Side;
        // An attack of 500 on a defence of 420 has to leave the attackers 80 ahead when the beats
        // are over, since blows that cost both sides alike do not change the difference.
        const auto script = ReplayScript::write(*result, ReplayScript::rowOf(*result, Side::attacker),
                                                ReplayScript::rowOf(*result, Side::defender));
        // Every blow takes as much from the one side as from the other, unless the replay has had to help.
        EXPECT_EQ(survivingPower(script, Side::attacker) - survivingPower(script, Side::defender),
                  result->attackPower() - opponent.power)
            << round;
        ++seen[result->outcome ? "win" : "loss"];
        // Adding true or false creates the key even when it adds nothing. The count of five below
        // therefore depends on both a win and a loss having occurred.
        seen["combo"] += !result->defenderComboCardData.empty();
        seen["tribe"] += result->defenceBonusPower > 0;
        seen["hero"] += result->defenderHeroData.has_value();
    }
    EXPECT_EQ(seen.size(), 5U);
    for (const auto& [what, count] : seen)
        EXPECT_GT(count, 10) << what;
}

} // namespace
