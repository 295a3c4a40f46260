/*
 * Plays battles and quests against prepared server replies, then checks the request sent, the
 * result returned and what the fight left in the player's state. A test queues a reply with
 * game.answer, and fight or fetch then sends the request and takes that reply. The results land
 * partly in the returned Operation or list and partly in shared globals such as mainPlayer,
 * settings, opponents and questManager. Steps within a test therefore build on each other, and
 * several need a reset or a cleared cache before the next round. The last test needs no replies
 * and checks the generated quest cards directly.
 */
#include "core/Endpoints.h"
#include "core/FileNames.h"
#include "core/ServerTime.h"
#include "features/battle/BattleEndpoints.h"
#include "features/battle/QuestCardGenerator.h"
#include "features/battle/QuestManager.h"
#include "model/Settings.h"
#include "platform/Digest.h"
#include "platform/Phone.h"
#include "tests/Fighting.h"

namespace {

using Status = Opponent::Status;

Json parsed(const char* text)
{
    return Json::parse(text).value();
}

// The least that a reply must hold, and what the test adds.
Json replyWith(const char* additions = "{}")
{
    Json reply = parsed(R"({"gold": 7, "outcome": true, "level": 12, "rank": 3, "xp": 999, "attack_cards": [],
                            "xp_added": 5, "gold_added": 6, "opponent_cards": [], "q": 44})");
    const Json more = parsed(additions);
    // An addition with a key that the basic reply already has replaces it, so {"level": 13} turns
    // the 12 into 13, and null can blank out "q".
    for (const auto& [key, value] : more.members())
        reply.set(key, value);
    return reply;
}

// Status is a Json rather than a number so that a test can also send it as text, such as "1".
Json entry(int id, int power, Json status = 0)
{
    return {{"id", id},   {"name", concat("Foe", id)}, {"power_ratio", 1}, {"rank", 1},
            {"level", 9}, {"def_power", power},        {"gold", 100},      {"status", status}};
}

std::optional<Opponents::List> fetch(TestGame& game)
{
    std::optional<Opponents::List> fetched;
    // The failure callback does nothing, so a failed fetch shows up as an empty optional, which
    // differs from a successful list without players.
    opponents.fetchBattleOpponent([&](const Opponents::List& list) { fetched = list; }, [](const Failure&) {});
    // The callback writes to a local variable by reference, so time has to move on here, before
    // the return, for the reply to arrive.
    game.advance(100);
    return fetched;
}

// Reads one field from each player in list order, so comparing the result checks the sorting as
// well as the values.
template <class Value>
std::vector<Value> column(const Opponents::List& list, Value Opponent::*field)
{
    std::vector<Value> values;
    for (const Opponent& opponent : list.players)
        values.push_back(opponent.*field);
    return values;
}

TEST(Operation, ABattleSendsItsDeckAndTakesTheWholeReply)
{
    TestGame game({.player = TestGame::Who::Rich});
    Operation battle = questWith({owned("Apple").id, owned("Xakhmi").id});
    battle.operationType = OperationType::battle;
    battle.defender = entry(77, 1).as<Opponent>();
    battle.defender.attacksInToday = 2;
    // The check must be taken before the fight, because the reply brings a new "q" and the check
    // changes with it.
    const std::string check = mainPlayer.check();

    // The odd entries are deliberate: card 10 has the unknown kind 99999 and is expected to drop
    // out of the defending cards, 12.9 is expected to be cut to 12, and the league fields hold 0
    // and false, which must not end up in the player's own league data.
    Json reply = replyWith(R"({
        "level": 13, "score_added": 0, "league_id": 0, "league_rank": false, "tribe_gold": 5, "won_battle_num": 43,
        "medals": {"10001": 4}, "attack_bonus_power": 12.9, "available_combo_id_set": [1, 2, 5, 6],
        "opponent_cards": [{"id": 9, "base_card_id": 100, "power": 31}, {"id": 10, "base_card_id": 99999}],
        "attacker_combo_info": [{"id": 2, "benefit": 100, "cards": []}, {"id": 5, "benefit": 50, "cards": []}],
        "defender_hero_benefits_info": {"cards": [{"id": 9, "power": 40}]},
        "gift_card": {"id": 501, "base_card_id": 128, "power": 17},
        "tutorial_required_cards": [{"id": 502, "base_card_id": 100}, {"id": 503, "base_card_id": 100}]})");
    const Seconds now = serverNow();
    // Apple's use time is the present moment, which is what makes it unavailable after the fight.
    // The entry for 4040 has no use time at all.
    reply.set("attack_cards", Json::array({{{"id", owned("Apple").id}, {"last_used_at", now}}, {{"id", 4040}}}));
    game.answer(API_Battle, reply);
    const Operation result = fight(game, battle).value();

    // The deck was given as Apple, Xakhmi, but the request must put the hero Xakhmi first. The ids
    // travel as a string of JSON text, hence the dump below.
    const Json heroFirst = Json::array({owned("Xakhmi").id, owned("Apple").id});
    EXPECT_EQ(game.requests(API_Battle).at(0), (Json{{"opponent_id", 77},
                                                     {"attacks_in_today", 2},
                                                     {"cards", heroFirst.dump()},
                                                     {"hero_id", owned("Xakhmi").id},
                                                     {"check", check}}));
    EXPECT_EQ(result.opponentName, "Foe77");
    EXPECT_EQ(result.levelChange, 1);
    EXPECT_EQ(result.scoreAdded, 0);
    EXPECT_FALSE(result.leagueBonus);
    EXPECT_EQ(result.attackBonusPower, 12);
    EXPECT_EQ(result.defendingCards.size(), 1U);
    EXPECT_FALSE(result.attackerHeroData);
    EXPECT_EQ(result.defenderHeroData->affectedCardsInfo.at(0).power, 40);
    EXPECT_EQ(result.newComboCount, 1);

    EXPECT_EQ(mainPlayer.availableIdsOfComboSet, (std::vector{1, 2, 5, 6}));
    EXPECT_EQ(mainPlayer.leagueId, 23);
    EXPECT_EQ(mainPlayer.leagueRank, 1);
    EXPECT_EQ(mainPlayer.lostBattleNum, 11);
    EXPECT_EQ(mainPlayer.tribe->gold, 5);
    EXPECT_EQ(mainPlayer.medals.back().count, 4);
    EXPECT_TRUE(owned("Apple").isUnavailable());
    EXPECT_TRUE(mainPlayer.card(result.giftCard->id) && mainPlayer.card(502));
    // Both tutorial cards arrive, but the setting keeps one id, that of the last card in the
    // reply.
    EXPECT_EQ(settings[Setting::tutorialRequiredCardID], 503);
    EXPECT_EQ(phone.gameAnalytics.designEvents, std::vector<std::string>{"lvl_13"});
    // The count is the client's own and starts from this win; the 2 that was set on the defender
    // is only sent along in the request.
    EXPECT_EQ(Opponents::getAttackInTodayToOpponentWithId(77), 1);

    // A lost one, whose reply has neither the counter nor tutorial cards.
    game.answer(API_Battle, replyWith(R"({"outcome": false, "level": 13, "q": null})"));
    EXPECT_FALSE(fight(game, battle).value().outcome);
    // A null "q" counts as 0 in the check.
    EXPECT_EQ(mainPlayer.check(), md5Hex("0"));
    EXPECT_FALSE(settings.has(Setting::tutorialRequiredCardID));
    // Only wins are counted, so the lost battle leaves the 1 from before.
    EXPECT_EQ(Opponents::getAttackInTodayToOpponentWithId(77), 1);
}

TEST(Operation, AnIncompleteReplyChangesNothing)
{
    TestGame game({.player = TestGame::Who::Fresh});
    const auto gold = mainPlayer.gold;
    // These are the required keys. "q" is in the basic reply but not in this list, as a reply may
    // come without a usable one.
    for (const char* key :
         {"gold", "outcome", "level", "rank", "xp", "attack_cards", "xp_added", "gold_added", "opponent_cards"}) {
        // The reply is built anew in each round so that exactly one key is missing. All rounds but
        // the first still carry gold, which would show if fields were applied before the whole
        // reply had been checked.
        Json reply = replyWith();
        reply.erase(key);
        game.answer(API_Battle, reply);
        Failure failure;
        EXPECT_FALSE(fight(game, {.operationType = OperationType::battle}, &failure)) << key;
        EXPECT_EQ(failure.text, "Response did not contain required fields");
        EXPECT_EQ(mainPlayer.gold, gold);
    }
}

TEST(Operation, AQuestsCardsAreAsStrongAsBeforeTheFightAndAgreeWithItsOutcome)
{
    TestGame game({.player = TestGame::Who::Fresh});
    // The fight itself changes the player's quest count and "q", so both are put back before each
    // replay.
    const auto replayed = [&](const char* fruit, const char* reply) {
        mainPlayer.totalQuests = 9;
        mainPlayer.q = 1;
        game.answer(API_Quest, replyWith(reply));
        return fight(game, questWith({owned(fruit).id})).value();
    };
    // The reply already holds the values from after the fight, 10 and 900. The expected 35 belongs
    // to quest 9, which is also why this isn't a boss although the new count is 10.
    const Operation beforeBoss = replayed("Apple", R"({"total_quests": 10, "q": 900})");
    EXPECT_EQ(beforeBoss.questPower, 35);
    EXPECT_FALSE(beforeBoss.isBoss);
    // The shown power has to fit the outcome: a win by chance is shown as a draw in strength,
    // while a loss puts the quest one point above the player's card.
    EXPECT_EQ(replayed("Banana", R"({"won_by_chance": true})").questPower, owned("Banana").power);
    EXPECT_EQ(replayed("Apple", R"({"outcome": false})").questPower, owned("Apple").power + 1);
}

TEST(Operation, WhatFollowsAQuest)
{
    TestGame game({.player = TestGame::Who::Fresh});
    using Sequel = QuestManager::Sequel;
    // Each row gives the quest count before and after, the outcome, the expected sequel and the
    // map state left behind. Winning 10 to 11 opens the next sub-world, and losing 10 to 1 leads
    // back. Winning 130 to 131 or 390 to 391 also sets the map state to 0, and beyond 390 neither
    // a win nor a loss moves the map.
    const struct {
        int before, after;
        bool isWon;
        Sequel sequel;
        int mapState = 1;
    } cases[] = {
        {1, 1, false, {}},
        {9, 10, true, {}},
        {10, 11, true, {.map{{.isNextSubWorld = true}}}},
        {10, 1, false, {.map{{.isBackSubWorld = true}}}},
        {11, 11, false, {}},
        {28, 29, true, {}},
        {29, 30, true, {.hasReplay = false}},
        {30, 31, true, {.map{{.isNextSubWorld = true}}}},
        {31, 31, false, {.hasReplay = false}},
        {130, 131, true, {.map = WorldMapParams{}}, 0},
        {131, 131, false, {.hasReplay = false}},
        {140, 131, false, {.map{{.isBackSubWorld = true}}}},
        {390, 381, false, {.map{{.isBackSubWorld = true}}}},
        {390, 391, true, {.endsQuestMap = true}, 0},
        {400, 391, false, {}},
        {400, 401, true, {}},
    };
    for (const auto& each : cases) {
        mainPlayer.totalQuests = each.before;
        // Back to 1 in every round, since some rows leave it at 0.
        questManager.mapState = 1;
        game.answer(API_Quest, replyWith().set("total_quests", each.after).set("outcome", each.isWon));
        EXPECT_EQ(questManager.sequelOf(fight(game, {}).value()), each.sequel) << each.before << " " << each.after;
        EXPECT_EQ(questManager.mapState, each.mapState) << each.before << " " << each.after;
    }

    // A won battle has no sequel, even with a quest count and map state that a quest has just left
    // behind.
    mainPlayer.totalQuests = 391;
    questManager.mapState = 0;
    EXPECT_EQ(questManager.sequelOf({.operationType = OperationType::battle, .outcome = true}), Sequel{});
}

TEST(Opponents, AreRatedByQuarterAndListedOnlineFirst)
{
    TestGame game({.player = TestGame::Who::Rich});
    // The entries come strongest first. Each rating is 1 plus four times the number of weaker
    // entries divided by the list's length, rounded down: of three, the middle one gets 1 + 4 * 1
    // / 3 = 2 and the strongest 1 + 8 / 3 = 3.
    const std::vector<int> ratings[] = {{1}, {3, 1}, {3, 2, 1}, {4, 3, 2, 1}, {4, 4, 3, 3, 2, 2, 1, 1}};
    for (const auto& expected : ratings) {
        Json entries = Json::array();
        for (int id = 1; id <= std::ssize(expected); ++id)
            entries.push(entry(id, 1000 - id));
        // Without this, the next fetch would be served the list from the round before.
        opponents.clearCachedBattleOpponents();
        game.answer(API_FetchBattleOpponenet, entries);
        const auto list = fetch(game).value();
        EXPECT_EQ(column(list, &Opponent::powerRating), expected);
        EXPECT_EQ(list.scoutCost, 200);
    }

    const Json mate = entry(6, 1).set("tribe_name", mainPlayer.tribe->name);
    const Json bad{{"id", 7}};
    opponents.clearCachedBattleOpponents();
    // The tribe mate and the incomplete entry are left out without failing the list. Status "1" as
    // text counts like the number 1, and the 4 gives an opponent without a status, who comes last.
    game.answer(API_FetchBattleOpponenet,
                Json{{"players", Json::array({entry(1, 1, 4), entry(2, 1, "1"), mate, bad, entry(3, 1, 1)})}});
    EXPECT_EQ(column(fetch(game).value(), &Opponent::status),
              (std::vector<std::optional<Status>>{Status::online, Status::online, {}}));
    EXPECT_EQ(fetch(game)->players[0].id, 3);

    opponents.clearCachedBattleOpponents();
    // With an unreadable entry and nobody left to show, the fetch fails. A list that is empty only
    // because of a tribe mate succeeds. The failure isn't cached, so the second answer is reached
    // without clearing.
    game.answer(API_FetchBattleOpponenet, Json::array({mate, bad}));
    EXPECT_FALSE(fetch(game));
    game.answer(API_FetchBattleOpponenet, Json::array({mate}));
    EXPECT_TRUE(fetch(game).value().players.empty());
}

TEST(Opponents, AListIsServedFiveMoreTimesWithWhatWasLearnt)
{
    TestGame game({.player = TestGame::Who::Fresh});
    std::vector<Status> heard;
    opponents.statusChanged.connect(stage.life, [&](int, Status status) { heard.push_back(status); });
    // No list has been fetched yet, so this change concerns nobody known and must not be heard.
    opponents.changeStatus(1, 1);

    // Two answers cover seven fetches: the first one, five from the cache, and a last one that
    // asks the server again.
    for (int i = 0; i < 2; ++i)
        game.answer(API_FetchBattleOpponenet, Json{{"players", Json::array({entry(1, 5, 1)})}, {"scout_cost", 333}});
    EXPECT_EQ(fetch(game)->scoutCost, 333);
    game.answer(API_Scout, Json::object());
    EXPECT_TRUE(succeeds(game, std::bind_front(&Opponents::scout, &opponents, 1, 333)));
    opponents.changeStatus(1, 3);
    opponents.changeStatus(1, 4);
    EXPECT_EQ(heard, (std::vector{Status::offline, Status::shield}));

    for (int i = 0; i < 5; ++i) {
        const auto list = fetch(game).value();
        EXPECT_TRUE(!list.isNew && list.players[0].isPowerVisit && list.players[0].status == Status::shield);
        // The cost of 333 held for the fresh list only; repeated lists don't keep it.
        EXPECT_EQ(list.scoutCost, 80);
    }
    EXPECT_TRUE(fetch(game)->isNew);
}

TEST(Opponents, AScoutThatMayHaveBeenPaidIsntSoldAgain)
{
    TestGame game({.player = TestGame::Who::Fresh});
    game.answer(API_FetchBattleOpponenet, Json{{"players", Json::array({entry(1, 5, 1)})}});
    fetch(game);
    // A refusal or a missing connection means that the scout wasn't paid for. A lost reply leaves
    // that open, so the opponent is shown as scouted. That case comes last because the mark stays
    // in the cached list.
    const std::pair<standin::Substitute, bool> failures[] = {
        {standin::Refusal{ErrorCode::Unexpected}, false},
        {standin::Fault::NoConnection, false},
        {standin::Fault::Lost, true},
    };
    for (const auto& [answer, isShown] : failures) {
        game.answer(API_Scout, answer);
        EXPECT_FALSE(succeeds(game, std::bind_front(&Opponents::scout, &opponents, 1, 333)));
        EXPECT_EQ(fetch(game)->players[0].isPowerVisit, isShown);
    }
}

TEST(Opponents, TheDaysWinsAreThePlayersOwnAndEndWithTheDay)
{
    TestGame game;
    const std::string path = platform.folders.documents + Path_AttacksInTodayFile;
    // An unreadable file must not stop the counting, which then starts from nothing.
    writeFile(path, "{broken");
    for (const int id : {7, 7, 8})
        Opponents::setAttacksInTodayForOpponent(id);
    auto list = Json::array({entry(7, 1), entry(9, 1)}).as<std::vector<Opponent>>();
    Opponents::opponentArrayAttackInToday(list);
    EXPECT_EQ(list[0].attacksInToday, 2);
    EXPECT_EQ(list[1].attacksInToday, 0);

    const int otherId = mainPlayer.id + 1;
    // The wins are kept per player id: the other player starts at 0, the first still has 2, and
    // the other then finds the 1 just added. The ids in this list are copied before the loop
    // changes mainPlayer.id.
    for (const auto& [winner, before] : {std::pair{otherId, 0}, {mainPlayer.id, 2}, {otherId, 1}}) {
        mainPlayer.id = winner;
        EXPECT_EQ(Opponents::getAttackInTodayToOpponentWithId(7), before);
        Opponents::setAttacksInTodayForOpponent(7);
    }

    game.skip(24 * 3600);
    EXPECT_EQ(Opponents::getAttackInTodayToOpponentWithId(7), 0);
    Opponents::setAttacksInTodayForOpponent(8);
    // The first write of a new day drops the old counts of both players, leaving just this one
    // win.
    EXPECT_EQ(readJsonFile(path)["data"], (Json{{toText(mainPlayer.id), {{"8", 1}}}}));
}

TEST(QuestCards, SplitThePowerAmongKindsThatCouldHaveIt)
{
    TestGame game;
    // The four powers add up to the total, as in 17 + 8 + 6 + 4 = 35, and none is greater than the
    // one before it.
    const std::pair<std::int64_t, std::vector<std::int64_t>> cases[] = {
        {0, {0, 0, 0, 0}}, {7, {3, 3, 1, 0}}, {35, {17, 8, 6, 4}}, {1000, {500, 250, 125, 125}}};
    for (const auto& [total, expected] : cases) {
        std::vector<std::int64_t> powers;
        for (const UserCard& card : QuestCardGenerator::generateCardSet(total)) {
            powers.push_back(card.power);
            // The power has already been added, so the ids are expected to run from 1 to 4.
            EXPECT_EQ(card.id, std::ssize(powers));
            // Powers below 15 all use kind 100. From 15 on, the kind's own range from base power
            // to limit must include the card's power.
            EXPECT_TRUE(card.power < 15 ? card.baseId == 100
                                        : card.base().power <= card.power && card.power <= card.base().powerLimit);
        }
        EXPECT_EQ(powers, expected);
    }
    EXPECT_EQ(QuestCardGenerator::generateCard(17, 9999).base().power, 17);
    // This power doesn't fit into 32 bits, and a kind must still be found.
    EXPECT_EQ(QuestCardGenerator::generateCard(9'000'000'000, 0).baseId, 386);

    // Set after the loop, because with new cards on, a power of 3 no longer gives kind 100. Two
    // kinds are allowed for each power, so the test accepts either.
    mainPlayer.newCards = mainPlayer.showNewCards = true;
    EXPECT_TRUE((std::set{191, 128}).contains(QuestCardGenerator::generateCard(500, 0).baseId));
    EXPECT_TRUE((std::set{247, 296}).contains(QuestCardGenerator::generateCard(3, 0).baseId));
}

} // namespace
