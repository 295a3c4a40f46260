/*
 * Plays live battles through the server's requests and the records it pushes, on a clock that the
 * tests move by hand. A Fighter is a player made ready to fight; the first fixture holds two of
 * them, brings them into a battle with begin() and lets time pass with skip(). The tests post
 * moves, read what a side has heard and compare the final record with the accounts. Reading takes
 * the records away, so the order of reads matters. The second fixture lets computer players act
 * and watches what reaches a sample player.
 */
#include "core/Tuning.h"
#include "features/battle/BattleEndpoints.h"
#include "features/livebattle/LiveBattleEndpoints.h"
#include "rules/LiveBattles.h"
#include "server/Admissions.h"
#include "server/Battles.h"
#include "server/Catalogue.h"
#include "server/ComputerPlayers.h"
#include "server/LiveBattles.h"
#include "server/Presence.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// Live battles as the stand-in server runs them, between people and with computer players.

using namespace standin;
using LiveBattles::heroRound;

namespace {

// Somebody who may fight, with rested cards, a hero and a league.
struct Fighter : ScriptedPlayer {
    explicit Fighter(Server& server) : ScriptedPlayer(server)
    {
        // The id comes from the reply to load(), so this has to run before the account is changed.
        id = load()["id"].integer();
        changeAccount([this](Call& call, Account& account) {
            account.level = call.tuning.UnlockLevel_LiveBattle;
            account.gold = 10'000;
            account.leagueId = 26;
            account.weeklyScore = 100;
            // The check for an empty hero list ends the giving after the first hero of rarity 1.
            // Without it the fighter would get one card for every such kind in the catalogue.
            for (const auto& [baseId, kind] : catalogue().baseCards)
                if (kind.isHero && kind.rarity == 1 && account.heroes.empty())
                    account.giveCard(call, kind);
            // Relies on there being a hero by now, since begin() of an empty map can't be
            // dereferenced.
            hero = account.heroes.begin()->second.cardId;
            for (const OwnedCard* fruit : account.bestFruits())
                fruits.push_back(fruit->id);
            // A last use at 0 lies longer ago than the cooldowns, so the cards can be played at
            // once.
            for (auto& [cardId, card] : account.cards)
                card.lastUsedAt = 0;
        });
    }

    // Asks for the list of opponents first and ignores it. Tests that want the attack alone post
    // API_Live_Battle themselves.
    Json attack(const Fighter& opponent)
    {
        post(API_FetchBattleOpponenet);
        return post(API_Live_Battle, {{"opponent_id", opponent.id}});
    }
    Json choose(int battle) { return post(API_LiveBattleChoose, {{"battle_id", battle}, {"choice", 1}}); }
    Json play(int battle, int card, int round)
    {
        return post(API_Live_Battle_SetCard, {{"battle_id", battle}, {"card", card}, {"round", round}});
    }
    // The hero is named by the id of the owned card, not by that of its kind in the catalogue.
    Json use(int battle, int ability)
    {
        return post(API_LiveBattleTriggerAbility,
                    {{"battle_id", battle}, {"hero_id", hero}, {"ability_type", ability}});
    }
    Json callForHelp(int battle) { return post(API_Live_Battle_help_, {{"battle_id", battle}}); }
    Json join(int battle) { return post(API_LiveBattleHelpJoin, {{"battle_id", battle}}); }

    // What he has heard about live battles since he was last asked, without who is online.
    std::vector<Json> news()
    {
        // This empties the queue, so a second call gives only what has come since. Records of
        // other kinds, such as "player_status", are lost too, so a test that needs them calls
        // takeRecords() itself.
        std::vector<Json> records = takeRecords();
        std::erase_if(records,
                      [](const Json& record) { return !record["push_message_type"].text().starts_with("battle_"); });
        return records;
    }

    int id = 0;
    // Ids of owned cards in the order of bestFruits(). Tests mostly play fruits[round - 1] in a
    // round.
    std::vector<int> fruits;
    int hero = 0;
};

std::vector<std::string> kindsOf(const std::vector<Json>& records)
{
    std::vector<std::string> kinds;
    for (const Json& record : records)
        kinds.push_back(record["push_message_type"].text());
    return kinds;
}

// The refusal's words or its code. Empty for a success.
std::string refusalOf(const Json& reply)
{
    // If there is a code, its digits are returned and not the words, so tests compare with
    // toText(ErrorCode::...). Words come back only where the reply has no code.
    return reply["status"].boolean()   ? ""
           : reply["data"].has("code") ? reply["data"]["code"].text()
                                       : reply["error"].text();
}

// What a client's plate shows when it has heard all that.
std::int64_t powerOfTeam(const std::vector<Json>& records, int teamId)
{
    // Adds up the card's power and the hero's benefit over the team's records. Neither is checked
    // for, so a field that a record lacks has to read as 0. Three cards of power 1 without a
    // benefit give 3.
    std::int64_t power = 0;
    for (const Json& record : records)
        if (record["owner_team_id"] == teamId)
            power += record["card"]["power"].int64() + record["hero_benefits_info"]["power_benefit"].int64();
    return power;
}

// The world stands before the fighters because they are built on its server. Members are destroyed
// in reverse order, so it also outlives them.
struct LiveBattleServer : testing::Test {
    TestWorld world;
    Fighter attacker{world.server}, defender{world.server};

    void skip(Seconds time)
    {
        // Ticks once per second and doesn't jump, so the server meets each deadline at its own
        // second. That lets a test look right before an end and right after it.
        for (Seconds second = 0; second < time; ++second) {
            world.milliseconds += 1000;
            world.server.tick();
        }
    }

    // Attacks and accepts within the same second, so the time of the battle counts from the moment
    // this returns.
    int begin()
    {
        const int battle = attacker.attack(defender)["data"]["battle_id"].integer();
        EXPECT_EQ(refusalOf(defender.choose(battle)), "");
        return battle;
    }

    // The tribe must have been saved already, as value() throws if it isn't found. Subscribing to
    // the tribe's channel lets the fighter hear calls for help.
    static void enter(Fighter& fighter, int tribeId)
    {
        fighter.changeAccount([tribeId](Call& call, Account& account) {
            enterTribe(call, account, call.database.find<TribeRecord>(tribeId).value(), TribePosition::Member);
        });
        fighter.subscribe(channelOfTribe(tribeId));
    }

    int makeTribe(const std::string& name)
    {
        TribeRecord tribe{.name = name};
        // The lambda holds the tribe by reference, so the id that saving gives it is there for the
        // return.
        world.server.perform([&tribe](Call& call) { call.database.save(tribe); });
        return tribe.id;
    }
};

TEST_F(LiveBattleServer, BothSidesHearWhatTheResultIsMadeOf)
{
    const int battle = begin();
    // Ahead of their time, in any order, and some twice.
    for (const int round : {3, 1, 4, 1, 2, 3})
        EXPECT_EQ(attacker.play(battle, attacker.fruits[round - 1], round)["data"]["last_used_at"].int64(),
                  world.now());
    attacker.play(battle, attacker.hero, heroRound);
    defender.play(battle, defender.fruits[0], 2);
    // The second pass repeats the three abilities. A repeat is answered as a success but must not
    // push another record, which the count below shows.
    for (int time = 0; time < 2; ++time)
        for (const int ability : {1, 2, 3})
            EXPECT_EQ(refusalOf(attacker.use(battle, ability)), "");
    // After 59 seconds no gold has moved yet. The 60th second ends the battle.
    skip(59);
    EXPECT_EQ(attacker.account().gold, 10'000);
    skip(1);

    std::vector<Json> heard = attacker.news();
    std::vector<Json> heardByDefender = defender.news();
    // Only the defender is told of the request. Without it both must have heard the same records
    // in the same order.
    EXPECT_EQ(heardByDefender.front()["push_message_type"], "battle_request");
    heardByDefender.erase(heardByDefender.begin());
    EXPECT_EQ(heard, heardByDefender);
    // Four fruits of the attacker, his hero, one fruit of the defender, three abilities and the
    // result make 10. The repeated rounds 1 and 3 add nothing.
    EXPECT_EQ(heard.size(), 4 + 1 + 1 + 3 + 1);

    const Json& players = heard.back()["players_info"];
    const Json& winner = players[toText(attacker.id)];
    // The power in the result has to be the sum of what was announced on the way, or a client
    // would show another number than the one that decided.
    EXPECT_EQ(winner["power"].int64(), powerOfTeam(heard, attacker.id));
    EXPECT_GT(winner["hero_benefits_info"]["power_benefit"].integer(), 0);
    EXPECT_GT(winner["hero_benefits_info"]["cooldown_benefit"].integer(), 0);
    EXPECT_EQ(players[toText(defender.id)]["power"].int64(), powerOfTeam(heard, defender.id));
    EXPECT_EQ(heard.back()["result"]["winner_id"].integer(), attacker.id);
}

TEST_F(LiveBattleServer, TheWinnerTakesGoldAndSeedsOnce)
{
    const Account before = attacker.account();
    const int battle = begin();
    attacker.play(battle, attacker.fruits[0], 1);
    // Far beyond the end after 60 seconds, so a result that was settled again on a later tick
    // would show in the accounts.
    skip(200);

    // A copy, because news() returns a temporary vector and the two references below must stay
    // valid.
    const Json finished = attacker.news().back();
    const Json& winner = finished["players_info"][toText(attacker.id)];
    const Json& loser = finished["players_info"][toText(defender.id)];
    EXPECT_EQ(loser["added_gold"].integer(), -1000);
    // The winner gets the 1000 that the loser pays and 50 more, so the accounts end at 11,050 and
    // 9,000.
    EXPECT_EQ(winner["added_gold"].integer(), 1000 + 50);
    EXPECT_EQ(defender.account().gold, 9000);
    EXPECT_EQ(attacker.account().gold, 10'000 + winner["added_gold"].integer());
    EXPECT_EQ(attacker.account().xp, before.xp + winner["added_xp"].integer());
    EXPECT_GT(attacker.account().xp, before.xp);
    EXPECT_EQ(attacker.account().weeklyScore, 100 + finished["result"]["winner_added_score"].integer());
    EXPECT_EQ(defender.account().weeklyScore, 100 + finished["result"]["loser_added_score"].integer());
    EXPECT_LT(defender.account().weeklyScore, 100);
    EXPECT_EQ(attacker.account().q, before.q) << "a result that is missed must not spoil the next quest";
    EXPECT_EQ(refusalOf(attacker.play(battle, attacker.fruits[1], 2)), toText(ErrorCode::BattleOver));
}

TEST_F(LiveBattleServer, RefusesWhatIsNotAllowedAndKeepsTheRest)
{
    Fighter stranger(world.server);
    const int battle = attacker.attack(defender)["data"]["battle_id"].integer();
    const auto code = [](int number) { return toText(number); };
    const auto& fruits = attacker.fruits;
    // The defender hasn't accepted yet, so even his own card is refused, with the same code as a
    // stranger's.
    EXPECT_EQ(refusalOf(defender.play(battle, defender.fruits[0], 1)), code(ErrorCode::BattleNotPossible));
    EXPECT_EQ(refusalOf(stranger.play(battle, stranger.fruits[0], 1)), code(ErrorCode::BattleNotPossible));
    EXPECT_EQ(refusalOf(stranger.join(battle)), code(ErrorCode::NotTribeMate));
    EXPECT_EQ(refusalOf(attacker.play(battle, defender.fruits[0], 1)), code(ErrorCode::CardNotFound));
    // An ability needs the hero to be in the battle, and no hero has been played so far.
    EXPECT_EQ(refusalOf(attacker.use(battle, 1)), code(ErrorCode::HeroNotFound));
    EXPECT_EQ(refusalOf(attacker.callForHelp(battle)), code(ErrorCode::NotInTribe));
    // A fruit fits neither the hero's round nor the numbers 0 and 6.
    for (const int round : {0, heroRound, 6})
        EXPECT_EQ(refusalOf(attacker.play(battle, fruits[0], round)), code(ErrorCode::Inconsistency));

    attacker.changeAccount([&](Call& call, Account& account) { account.card(fruits[0])->lastUsedAt = call.now; });
    // No time passes between the use and the play, so the refusal names the whole cooldown of the
    // card's kind.
    const auto rest = catalogue().baseCards.at(attacker.account().cards.at(fruits[0]).baseId).cooldown;
    EXPECT_EQ(refusalOf(attacker.play(battle, fruits[0], 1)),
              concat("card ", fruits[0], " is not ready until ", rest, " seconds is passed"));
    EXPECT_EQ(refusalOf(attacker.play(battle, fruits[1], 1)), "");
    // A round takes one card of a player and a card goes into one round. The first line offers
    // another card for the taken round, the second the same card for a free one.
    EXPECT_EQ(refusalOf(attacker.play(battle, fruits[2], 1)), code(ErrorCode::OncePerBattle));
    EXPECT_EQ(refusalOf(attacker.play(battle, fruits[1], 2)), code(ErrorCode::OncePerBattle));
    // Of all these attempts one was accepted, and the refused ones must not be announced.
    EXPECT_EQ(kindsOf(attacker.news()), std::vector<std::string>{"battle_update"});
}

TEST_F(LiveBattleServer, OnlyWhoeverIsThereAndFreeCanBeAttacked)
{
    Fighter third(world.server);
    third.post(API_FetchBattleOpponenet);
    const int battle = attacker.attack(defender)["data"]["battle_id"].integer();
    const Seconds begun = world.now();
    skip(20);
    // Attacking the same opponent again leads back to the waiting battle, with its first time of
    // creation, and starts no new one.
    const Json again = attacker.attack(defender)["data"];
    EXPECT_EQ(again["battle_id"].integer(), battle) << "he hasn't heard of it yet";
    EXPECT_EQ(again["created_at"].int64(), begun);
    EXPECT_EQ(refusalOf(third.attack(defender)), "Opponent is BUSY");
    EXPECT_EQ(refusalOf(third.attack(attacker)), "Opponent is BUSY");
    const Json list = third.post(API_FetchBattleOpponenet)["data"]["players"];
    // Either of the two may be missing from the list, but if he is there he has to be marked as
    // busy.
    for (const Json& entry : list.items())
        if (entry["id"] == defender.id || entry["id"] == attacker.id) {
            EXPECT_EQ(entry["status"].integer(), Player_Status_Busy);
        }

    // Clears the earlier changes of status, so that the count below covers just the end of the
    // battle. By then 20 + 61 = 81 seconds have passed since the attack.
    third.takeRecords();
    skip(61);
    const Json free{{"push_message_type", "player_status"}, {"player_id", attacker.id}, {"status", 1}};
    EXPECT_EQ(std::ranges::count(third.takeRecords(), free), 1);

    defender.hangUp();
    EXPECT_EQ(refusalOf(third.post(API_Live_Battle, {{"opponent_id", defender.id}})), "opponent is no longer online!");
    // The constructor has set exactly the level that unlocks live battles, so one less is too low.
    // He then counts as not online for others and can't attack either.
    attacker.changeAccount([](Call&, Account& account) { --account.level; });
    EXPECT_EQ(refusalOf(third.attack(attacker)), "opponent is no longer online!");
    EXPECT_EQ(refusalOf(attacker.attack(third)), toText(ErrorCode::LevelTooLow));
}

TEST_F(LiveBattleServer, TwoWhoAttackEachOtherFightOneBattle)
{
    Fighter third(world.server);
    const int battle = attacker.attack(defender)["data"]["battle_id"].integer();
    // He may even have attacked somebody else meanwhile.
    EXPECT_NE(defender.attack(third)["data"]["battle_id"].integer(), battle);
    // Attacking back counts as accepting. That is why he may play a card below without choose(),
    // and why he isn't marked as ignored in the end.
    EXPECT_EQ(defender.attack(attacker)["data"]["battle_id"].integer(), battle);
    EXPECT_EQ(refusalOf(defender.play(battle, defender.fruits[0], 1)), "");
    skip(31);
    EXPECT_EQ(refusalOf(third.attack(defender)), "Opponent is BUSY") << "he is no longer awaited";
    skip(30);
    const Json entries = attacker.news().back()["players_info"];
    EXPECT_FALSE(entries[toText(defender.id)]["is_ignored"].boolean());
    // The attacker has played nothing against the defender's one fruit, so he loses 1000 of his
    // 10,000.
    EXPECT_EQ(attacker.account().gold, 9000);
}

TEST_F(LiveBattleServer, AnAbsentDefendersRestedCardsFightAndHeCanOnlyLoseSeeds)
{
    // With a power of 1 for each card, the team's power tells how many cards fought. Those not
    // rested were last used a minute in the future, so they can't become ready while the server
    // waits for him.
    defender.changeAccount([this](Call& call, Account& account) {
        for (auto& [id, card] : account.cards) {
            card.power = 1;
            const bool isRested = id == defender.hero || id == defender.fruits[0] || id == defender.fruits[1];
            card.lastUsedAt = isRested ? 0 : call.now + 60;
        }
    });
    const Account before = defender.account();
    const int battle = attacker.attack(defender)["data"]["battle_id"].integer();
    for (const int round : {1, 2, 3, 4})
        attacker.play(battle, attacker.fruits[round - 1], round);
    // After 31 seconds his own answer comes too late, and the server has played for him.
    skip(31);
    EXPECT_EQ(refusalOf(defender.choose(battle)), toText(ErrorCode::TooLateInBattle));
    skip(30);

    const auto heard = attacker.news();
    const Json& result = heard.back();
    EXPECT_EQ(result["players_info"][toText(defender.id)]["power"].int64(), powerOfTeam(heard, defender.id));
    EXPECT_EQ(powerOfTeam(heard, defender.id), 3) << "two fruits and the hero";
    EXPECT_TRUE(result["players_info"][toText(defender.id)]["is_ignored"].boolean());
    Account after = defender.account();
    EXPECT_EQ(after.weeklyScore, 100 + result["result"]["loser_added_score"].integer());
    // Reads the new score and puts the old one in its place. The comparison of the whole accounts
    // below then fails if gold, xp, a card or anything else has changed.
    EXPECT_LT(std::exchange(after.weeklyScore, before.weeklyScore), before.weeklyScore);
    EXPECT_EQ(Json::from(after), Json::from(before));
}

TEST_F(LiveBattleServer, HelpIsPaidOnceBringsMatesAndGivesTime)
{
    const int tribe = makeTribe("Pip Squad");
    std::vector<std::unique_ptr<Fighter>> mates;
    // Three mates fit beside the attacker, and the fourth is there to be refused. They are held by
    // pointer, so a fighter stays where he is when the vector grows.
    while (mates.size() < 4)
        enter(*mates.emplace_back(std::make_unique<Fighter>(world.server)), tribe);
    enter(attacker, tribe);
    const int battle = begin();
    EXPECT_EQ(refusalOf(mates[0]->join(battle)), toText(ErrorCode::NotTribeMate)) << "nobody has called yet";

    // Time passes before the call, so that a battle starting afresh can be told from one that just
    // goes on.
    skip(20);
    attacker.play(battle, attacker.fruits[0], 1);
    attacker.play(battle, attacker.hero, heroRound);
    attacker.use(battle, 1);
    for (Fighter* fighter : {&attacker, &defender, mates[0].get()})
        fighter->news();
    const std::int64_t gold = attacker.account().gold;
    for (int time = 0; time < 2; ++time)
        EXPECT_EQ(refusalOf(attacker.callForHelp(battle)), "");
    // Two calls succeed but cost 210 once, so 10,000 becomes 9,790. The single "battle_help" below
    // shows that the second isn't announced either.
    EXPECT_EQ(attacker.account().gold, gold - 210);
    for (Fighter* fighter : {&attacker, &defender, mates[0].get()})
        EXPECT_EQ(kindsOf(fighter->news()), std::vector<std::string>{"battle_help"});

    skip(5);
    const Json reply = mates[0]->join(battle)["data"];
    // The battle's time now counts from the call, 5 seconds ago, and not from the attack 25
    // seconds ago.
    EXPECT_EQ(reply["created_at"].int64(), world.now() - 5);
    // The two cards are the fruit and the hero, the two names the attacker and the mate himself.
    // The cards come in the reply, while the ability used earlier reaches him as a record.
    EXPECT_EQ(reply["attacker_cards_set"].size(), 2);
    EXPECT_EQ(reply["defender_cards_set"], Json::array());
    EXPECT_EQ(reply["attacker_names_set"].size(), 2);
    EXPECT_EQ(kindsOf(mates[0]->news()), (std::vector<std::string>{"battle_join", "battle_hero_ability"}));
    mates[0]->play(battle, mates[0]->fruits[0], 1);
    EXPECT_EQ(refusalOf(mates[1]->join(battle)), "");
    EXPECT_EQ(refusalOf(mates[2]->join(battle)), "");
    EXPECT_EQ(refusalOf(mates[2]->join(battle)), "") << "the same request once more";
    EXPECT_EQ(refusalOf(mates[3]->join(battle)), toText(ErrorCode::BattleFull));

    // 5 + 56 = 61 seconds after the call the battle still runs, and the next second ends it.
    // Without help it would have been over 60 seconds after its beginning.
    skip(56);
    EXPECT_EQ(std::ranges::count(kindsOf(defender.news()), "battle_finished"), 0);
    skip(1);
    const Json result = defender.news().back();
    const Json& helper = result["players_info"][toText(mates[0]->id)];
    EXPECT_EQ(helper["owner_team_id"].integer(), attacker.id);
    EXPECT_GT(helper["added_xp"].integer(), 0);
    EXPECT_EQ(mates[0]->account().gold, 10'000 + helper["added_gold"].integer());
    EXPECT_GT(mates[0]->account().gold, 10'000);
}

TEST_F(LiveBattleServer, WhoeverComesBackHearsItAllAgain)
{
    const int battle = attacker.attack(defender)["data"]["battle_id"].integer();
    attacker.play(battle, attacker.fruits[0], 1);
    // Leaves and subscribes again to his own channel, and gives what the server tells him on his
    // return.
    const auto comeBack = [](Fighter& fighter) {
        fighter.hangUp();
        fighter.subscribe(channelOf(fighter.id));
        return fighter.news();
    };
    EXPECT_EQ(kindsOf(comeBack(defender)), (std::vector<std::string>{"battle_request", "battle_update"}));
    defender.choose(battle);
    // Everything since the attack, as the attacker hasn't read anything before. His return has to
    // bring the very same records.
    const auto heard = attacker.news();
    EXPECT_EQ(comeBack(attacker), heard);

    attacker.hangUp();
    skip(70);
    // Changed after the battle has ended but before he hears of it. The result must carry the gold
    // he has now, or his client would go back to an old amount.
    attacker.changeAccount([](Call&, Account& account) { account.gold = 77; });
    const auto result = comeBack(attacker);
    ASSERT_EQ(kindsOf(result), std::vector<std::string>{"battle_finished"});
    EXPECT_EQ(result[0]["players_info"][toText(attacker.id)]["gold"].integer(), 77) << "he has spent some since";
    // The result has reached him once, so it isn't told again.
    skip(700);
    EXPECT_EQ(comeBack(attacker).size(), 0U);
}

TEST_F(LiveBattleServer, WhoeverLeavesInTheMiddleMayReturnAndHearsHowItHasEnded)
{
    const int battle = begin();
    attacker.hangUp();
    defender.hangUp();
    // Neither is connected, yet attacking the other leads back into the battle and isn't refused
    // for his absence.
    EXPECT_EQ(attacker.attack(defender)["data"]["battle_id"].integer(), battle);
    EXPECT_EQ(defender.attack(attacker)["data"]["battle_id"].integer(), battle) << "he may come back that way too";

    skip(70);
    // Jumps a whole day with a single tick, where skip() would take 86,400 of them.
    world.milliseconds += 86'400'000;
    world.server.tick();
    for (Fighter* fighter : {&attacker, &defender}) {
        fighter->changeAccount([](Call& call, Account& account) { account.lastLoadAt = call.now; });
        // The first subscription brings the result that nobody was there to hear, the second
        // nothing.
        for (const std::size_t count : {1, 0}) {
            fighter->subscribe(channelOf(fighter->id));
            EXPECT_EQ(fighter->news().size(), count);
            fighter->hangUp();
        }
    }
}

TEST_F(LiveBattleServer, EachOpponentLeadsBackToHisOwnBattleEvenIfHeHasLeftIt)
{
    Fighter third(world.server);
    // A braced list is evaluated from left to right, so the battle with the defender begins before
    // the attack on the third. The attacker is then in two battles at once.
    const std::map<int, int> battles{{defender.id, begin()},
                                     {third.id, attacker.attack(third)["data"]["battle_id"].integer()}};
    defender.hangUp();
    const Json list = attacker.post(API_FetchBattleOpponenet)["data"]["players"];
    std::map<int, int> found;
    // Clients show the last who is online first.
    for (const Json& entry : list.items() | std::views::reverse | std::views::take(2)) {
        // To the attacker both are shown as online and not busy, even the one who has hung up,
        // because he can go back to their battles.
        EXPECT_EQ(entry["status"].integer(), Player_Status_Online);
        found[entry["id"].integer()] =
            attacker.post(API_Live_Battle, {{"opponent_id", entry["id"]}})["data"]["battle_id"].integer();
    }
    EXPECT_EQ(found, battles);
}

TEST_F(LiveBattleServer, ARestartInTheMiddleChangesNothing)
{
    const TemporaryFolder folder;
    // Every server made here opens the same database file and reads the fixture's clock, so a new
    // one goes on where the last one stopped.
    const auto start = [&] {
        return std::make_unique<Server>(Server::Options{.settings = world.settings,
                                                        .clock = [this] { return world.now(); },
                                                        .databasePath = folder.path() + "/world.db"});
    };
    auto server = start();
    // Held by pointer, so that the fighters can be ended before the server they use. What is
    // needed later is copied out of them first.
    auto one = std::make_unique<Fighter>(*server);
    auto other = std::make_unique<Fighter>(*server);
    const int oneId = one->id;
    const int otherId = other->id;
    const int battle = one->attack(*other)["data"]["battle_id"].integer();
    other->choose(battle);
    one->play(battle, one->fruits[0], 1);
    const std::string cookie = one->cookie;
    const int second = one->fruits[1];
    one.reset();
    other.reset();
    server.reset();

    // 40 of the battle's 60 seconds pass while no server runs, so a card can still be played
    // afterwards.
    world.milliseconds += 40'000;
    server = start();
    // Not a Fighter, whose constructor would change the account again. The cookie makes him the
    // same player as before.
    ScriptedPlayer returned(*server);
    returned.cookie = cookie;
    returned.subscribe(channelOf(oneId));
    EXPECT_TRUE(
        returned.post(API_Live_Battle_SetCard, {{"battle_id", battle}, {"card", second}, {"round", 2}})["status"]
            .boolean());
    // The first card, told again on subscribing, and the second one, just played.
    EXPECT_EQ(returned.takeRecords().size(), 2U);
    server.reset();

    // The first start settles the overdue battle and takes 1000 from the loser. The second must
    // not do so again, which would leave 8,000.
    for (int day = 0; day < 2; ++day) {
        world.milliseconds += 86'400'000;
        server = start();
        server->tick();
        EXPECT_EQ(server->database().find<Account>(otherId)->gold, 9000);
    }
}

// ---- Computer players.

struct LiveBattleRivals : LiveBattleServer {
    // At home with his tribe.
    ScriptedPlayer sample{world.server};
    int sampleId = 0;

    LiveBattleRivals()
    {
        // Leaves the sample player as the one person whom the computer players can turn to.
        attacker.hangUp();
        defender.hangUp();
        world.server.populate(Others::Active);
        sampleId = sample.load(world.settings.key("samplePlayer"))["id"].integer();
    }

    // Looks every few seconds. Gives the time that it took, or the limit.
    Seconds waitFor(const std::function<bool(const Json&)>& isWanted, Seconds limit)
    {
        constexpr Seconds step = 5;
        for (Seconds waited = 0; waited < limit; waited += step) {
            // Looks before the clock moves, so a record that is already there gives 0. The search
            // stops at the first match, and the rest of that batch is gone. A function that
            // collects must therefore return false to see everything.
            const auto records = sample.takeRecords();
            if (std::ranges::any_of(records, isWanted))
                return waited;
            world.milliseconds += step * 1000;
            world.server.tick();
        }
        return limit;
    }
};

TEST_F(LiveBattleRivals, SoonAttackAPersonAndThenAskHimForHelp)
{
    const auto isAttack = [](const Json& record) { return record["push_message_type"] == "battle_request"; };
    const auto isCallOfMate = [tribe = sample.account().tribeId](const Json& record) {
        return record["push_message_type"] == "battle_help" && record["help_owner_tribe_id"].integer() == tribe;
    };
    // The limit is longer than the time allowed, so a failure shows how long it really took. The
    // next wait starts where this one ended.
    EXPECT_LT(waitFor(isAttack, 600), 180);
    EXPECT_LT(waitFor(isCallOfMate, 600), 240);
    const auto isEither = [&](const Json& record) { return isAttack(record) || isCallOfMate(record); };
    // Getting the limit back means that neither came in 300 seconds.
    EXPECT_EQ(waitFor(isEither, 300), 300) << "later both are rare";
}

TEST_F(LiveBattleRivals, DefendThemselvesAndTalkAboutIt)
{
    int rival = 0;
    std::set<int> rounds;
    std::vector<std::string> speakers;
    // Collects on the way: the rounds in which the rival has played and whoever speaks. It gives
    // true for a chat line, so a wait ends with the first words.
    const auto listen = [&](const Json& record) {
        if (record["owner_team_id"].integer() == rival && record.has("round"))
            rounds.insert(record["round"].integer());
        if (record["isLiveBattle"].boolean())
            speakers.push_back(record["sender"].text());
        return record["isLiveBattle"].boolean();
    };
    // Now and then one stays away.
    const Json list = sample.post(API_FetchBattleOpponenet)["data"]["players"];
    // Tries one opponent after another until somebody speaks. A refusal, or a rival who stays
    // silent for 150 seconds, leads to the next, and the rounds are cleared so that they belong to
    // the last rival alone.
    for (const Json& entry : list.items()) {
        if (!speakers.empty())
            break;
        const Json reply = sample.post(API_Live_Battle, {{"opponent_id", entry["id"]}});
        if (!reply["status"].boolean())
            continue;
        rival = entry["id"].integer();
        rounds.clear();
        // The talk of a battle goes over its own channel, which he wouldn't hear otherwise.
        sample.subscribe(channelOfBattle(reply["data"]["battle_id"].integer()));
        waitFor(listen, 150);
    }
    EXPECT_EQ(rounds, (std::set{1, 2, 3, 4, heroRound}));

    const std::string name = sample.account().name;
    // Without the mark, listen() would pass over his line, and it couldn't be found among the
    // speakers below.
    sample.publish(chatLine("Good fight!", name, world.now()).set("isLiveBattle", true));
    // Never satisfied, so it goes on collecting for the whole 90 seconds.
    waitFor([&](const Json& record) { return listen(record) && false; }, 90);
    // Mates who came to help may have their say too.
    const auto question = std::ranges::find(speakers, name);
    // Has to end the test, as the count below starts one place after the question.
    ASSERT_NE(question, speakers.end());
    EXPECT_GT(std::ranges::count_if(question + 1, speakers.end(),
                                    [](const std::string& speaker) { return speaker != "#System Message"; }),
              0)
        << "somebody answers";
    EXPECT_EQ(speakers.back(), "#System Message") << "and leaves in the end";
}

} // namespace
