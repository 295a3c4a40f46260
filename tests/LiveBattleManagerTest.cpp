/*
 * Checks how the battle manager turns server messages, server replies and the player's own actions
 * into tickets, board state and results. The tests push records straight into the message pipe and
 * queue answers for the requests that the client will send. Time is then advanced so that replies,
 * timeouts and scene changes can happen. News may arrive doubled, late, out of order or before the
 * battle is entered, and must still count once. Since the manager remembers battles by id, tests
 * that use the same id again reset it in between.
 */
#include "features/livebattle/LiveBattleManager.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/battle/Opponents.h"
#include "features/chat/MessagePipe.h"
#include "features/livebattle/LiveBattleEndpoints.h"
#include "features/livebattle/TicketBox.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/LiveBattleScenes.h"
#include "model/Settings.h"
#include "tests/Fighting.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/NotificationView.h"

namespace {

// Most records carry this battle id, so news from different helpers lands in the same battle
// unless a test sets another id.
constexpr int battleId = 7;
constexpr int rival = 4711;
constexpr int mate = 4712;
constexpr int rivalsMate = 4713;
constexpr std::int64_t helpCost = 500;

// The sample player at home. The server's part is played by the test.
class LiveBattles : public testing::Test {
protected:
    using Records = std::vector<Json>;

    LiveBattles()
    {
        settings.saveSetting(Setting::liveBattleIsOn, true);
        mainPlayer.gold = 10'000;
    }

    // Listeners get the record at once, without any network in between, so a test may check
    // tickets or gold right after a push. Requests sent in response still need time to advance.
    static void push(const Json& record) { MessagePipe.pushed.emit(record); }

    static Json request(int id = battleId, int attackerId = rival)
    {
        return {{"push_message_type", "battle_request"},
                {"battle_id", id},
                {"attacker_id", attackerId},
                {"attacker_name", "Plum"},
                {"tribe_name", "Peelers"}};
    }

    // The owner of the call may be either the attacker or the defender. Whether the player can
    // follow it depends on the owner and his tribe, which is why both are given apart from the two
    // fighters.
    static Json callForHelp(int ownerId, int tribeId, int attackerId, int defenderId)
    {
        return {{"push_message_type", "battle_help"}, {"id", battleId},
                {"help_owner_id", ownerId},           {"help_owner_tribe_id", tribeId},
                {"attacker_id", attackerId},          {"attacker_name", concat("Player", attackerId)},
                {"defender_id", defenderId},          {"defender_name", concat("Player", defenderId)}};
    }

    static Json cardRecord(int id, int ownerId, int power)
    {
        return {{"id", id}, {"player_id", ownerId}, {"base_card_id", owned("Apple").baseId}, {"power", power}};
    }

    static Json cardPlayed(int id, int ownerId, int teamId, int round, int power)
    {
        return {{"push_message_type", "battle_update"},
                {"id", battleId},
                {"card", cardRecord(id, ownerId, power)},
                {"card_owner_name", concat("Player", ownerId)},
                {"owner_team_id", teamId},
                {"round", round}};
    }

    // The total benefit and the list of cards carry the same power, because the ability raises a
    // single card.
    static Json powerAbility(int ownerId, int teamId, int cardId, int power)
    {
        return {{"push_message_type", "battle_hero_ability"},
                {"id", battleId},
                {"hero_owner_id", ownerId},
                {"owner_team_id", teamId},
                {"ability_type", 1},
                {"hero_benefits_info",
                 Json{{"power_benefit", power}, {"cards", Json::array({{{"id", cardId}, {"power", power}}})}}}};
    }

    // Announces that the chosen opponent is online, which makes the manager ask the server for a
    // battle. This way there is no ticket: the board opens as soon as the reply is in.
    static void challenge()
    {
        Opponent opponent;
        opponent.id = rival;
        opponent.name = "Plum";
        opponents.attackedOnline.emit(opponent);
    }

    void attack()
    {
        // The answer has to be queued before the challenge, as the request goes out because of it.
        // The reply also brings the price that a later call for help will cost.
        game.answer(API_Live_Battle, Json{{"battle_id", battleId}, {"help_cost", helpCost}});
        challenge();
        game.advance(100);
        ASSERT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
    }

    static std::vector<int> ticketIds()
    {
        std::vector<int> ids;
        for (const BattleTicket& ticket : battleManager.tickets())
            ids.push_back(ticket.battleId);
        return ids;
    }

    // Between the player and the rival, each with a helper.
    Json result(int winnerId, const Json& ownChanges = Json::object()) const
    {
        // Whoever wins, the loser is one of the two main players. A winner other than the player
        // therefore makes him the loser.
        const int loserId = winnerId == own ? rival : own;
        Json players = Json::object();
        for (const auto& [id, teamId] : {std::pair{own, own}, {mate, own}, {rival, rival}, {rivalsMate, rival}})
            players.set(toText(id), {{"id", id},
                                     {"name", concat("Player", id)},
                                     {"owner_team_id", teamId},
                                     {"power", 100 + id},
                                     {"added_gold", 300},
                                     {"added_xp", 20}});
        Json mine = players[concat(own)];
        // The changes replace or extend only the player's own entry. Tests use them for new totals
        // such as gold and level, or to make him a helper by giving another owner_team_id.
        for (const auto& [key, value] : ownChanges.members())
            mine.set(key, value);
        players.set(concat(own), mine);
        return {{"push_message_type", "battle_finished"},
                {"id", battleId},
                {"players_info", players},
                {"result", Json{{"winner_id", winnerId},
                                {"loser_id", loserId},
                                {"winner_added_score", 12},
                                {"loser_added_score", -9},
                                {"winner_tribe_name", "Winners"},
                                {"loser_tribe_name", "Losers"}}}};
    }

    std::string banner() { return game.shows("banner") ? game.text("bannerText") : ""; }

    // The order of these members matters: the game has to exist before the player's id and tribe
    // are read from it.
    TestGame game{HomeParams::scenePath};
    const int own = mainPlayer.id;
    const int tribe = mainPlayer.tribe->id;
};

} // namespace

// ---- Tickets.

TEST_F(LiveBattles, ACallLastsItsOwnTimeAndCountsOnce)
{
    // Call 1 is ten seconds old when it is repeated. The repeat must neither add a ticket nor
    // renew the first, so it has ten seconds less to live, and it is gone at 28 seconds while the
    // others remain.
    push(request(1));
    game.advance(10'000);
    push(request(2));
    push(request(1));
    push(callForHelp(mate, tribe, mate, rival));
    push(callForHelp(mate, tribe, mate, rival));
    EXPECT_EQ(ticketIds(), (std::vector{1, 2, battleId}));
    EXPECT_EQ(battleManager.lifeOf(battleManager.tickets().front()), Constants.LIVE_BATTLE_CHOOSE_TIMEOUT - 10);
    game.advance(18'000);
    EXPECT_EQ(ticketIds(), (std::vector{2, battleId}));
    game.advance(10'000);
    EXPECT_EQ(ticketIds(), std::vector<int>{});

    // The server tells of them again when the line comes back.
    push(request(2));
    push(callForHelp(mate, tribe, mate, rival));
    EXPECT_EQ(ticketIds(), std::vector<int>{});
    // Only the two attacks have been acknowledged, once each; neither the calls for help nor the
    // repeats add to the count.
    EXPECT_EQ(game.requests(API_LiveBattleAck).size(), 2U);
}

// The server keeps the door open for as long.
TEST_F(LiveBattles, TheAttackersCallForHelpGivesTimeToWhoeverIsAwaited)
{
    const Seconds begun = serverNow();
    // The call is dated 20 seconds after the start. That date decides how long the renewed ticket
    // lives, not the moment at which the call arrives.
    const Json call = callForHelp(rival, tribe + 1, rival, own).set("created_at", begun + 20);
    push(request(8));
    // Battle 8 is put aside by the player, whereas the ticket for battle 7 just runs out. The
    // attacker's call may bring back only the second.
    battleManager.removeTickets();
    push(request());
    game.advance(20'000);
    push(Json(call).set("id", 8));
    game.advance(10'000);
    EXPECT_EQ(ticketIds(), std::vector<int>{});
    // His line was down.
    push(call);
    ASSERT_EQ(ticketIds(), std::vector{battleId});
    // The call arrives at 30 seconds but was made at 20, so ten seconds of the new time are
    // already gone.
    EXPECT_EQ(battleManager.lifeOf(battleManager.tickets().front()), Constants.LIVE_BATTLE_CHOOSE_TIMEOUT - 10);
}

TEST_F(LiveBattles, OnlyAMatesCallIsATicket)
{
    // The first call is the player's own and the second comes from another tribe. Neither is one
    // that he could answer.
    push(callForHelp(own, tribe, own, rival));
    push(callForHelp(rival, tribe + 1, own, rival));
    EXPECT_EQ(ticketIds(), std::vector<int>{});

    // As long as live battles are off, the server only hears that the player is there.
    settings.saveSetting(Setting::liveBattleIsOn, false);
    push(request());
    push(callForHelp(mate, tribe, mate, rival));
    EXPECT_EQ(ticketIds(), std::vector<int>{});
    game.advance(100);
    EXPECT_EQ(game.requests(API_LiveBattleAck).size(), 1U);
}

TEST_F(LiveBattles, ALostOrSpoiledReplyShutsNobodyOut)
{
    const Seconds begun = serverNow();
    // The one reply serves all three endpoints, so it carries the id under both names. Its
    // creation time stays fixed throughout the loops.
    const Json reply{{"battle_id", battleId}, {"id", battleId}, {"help_cost", helpCost}, {"created_at", begun}};
    const std::pair<const char*, Action> ways[] = {
        {API_Live_Battle, [] { challenge(); }},
        {API_LiveBattleChoose, [] { push(request()); }},
        {API_LiveBattleHelpJoin, [this] { push(callForHelp(mate, tribe, mate, rival)); }},
    };
    for (const auto& [path, call] : ways)
        for (const auto fault : {standin::Fault::Lost, standin::Fault::CutInHalf, standin::Fault::Garbage}) {
            scenes.gotoScene(HomeParams{});
            battleManager.reset();
            // The first answer fails and the second is good, so the board can open only if the
            // client asks again.
            game.answer(path, fault);
            game.answer(path, reply);
            call();
            // A challenge leaves no ticket and goes on by itself; the other two ways need one to
            // be accepted.
            if (const auto tickets = battleManager.tickets(); !tickets.empty())
                battleManager.accept(tickets.front());
            game.advance(1500);
            ASSERT_EQ(scenes.currentPath(), LiveBattleParams::scenePath) << path;
            // The time for calling help counts from the creation in the reply, so the failed
            // attempt must not lengthen it.
            EXPECT_EQ(battleManager.current()->helpEnd, begun + Constants.LIVE_BATTLE_HELP_TIMEOUT) << path;
        }
}

TEST_F(LiveBattles, NobodyEntersABattleWhoseResultHasCome)
{
    // The reply is held back for 60 seconds, so the result overtakes it. When it comes at last it
    // must not open the board, and the activity indicator has to be gone.
    game.transport().delay(API_Live_Battle, 60'000);
    game.answer(API_Live_Battle, Json{{"battle_id", battleId}, {"help_cost", helpCost}});
    challenge();
    push(result(own));
    game.advance(62'000);
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    EXPECT_FALSE(activityIndicator.isShowing());
}

TEST_F(LiveBattles, AnAttackWaitsWhileThePlayerFights)
{
    attack();
    push(request(8));
    push(callForHelp(mate, tribe, mate, rivalsMate).set("id", 9));
    game.advance(10'000);
    // No word goes to the server as long as he is on the board, even though the attack has been
    // noted.
    EXPECT_EQ(game.requests(API_LiveBattleAck).size(), 0U);
    scenes.gotoScene(HomeParams{});
    game.advance(100);
    // On leaving, the attack turns up with the ten seconds already taken off and is acknowledged
    // only now. The call for help in battle 9 has not been kept.
    EXPECT_EQ(ticketIds(), std::vector{8});
    EXPECT_EQ(battleManager.lifeOf(battleManager.tickets().front()), Constants.LIVE_BATTLE_CHOOSE_TIMEOUT - 10);
    EXPECT_EQ(game.requests(API_LiveBattleAck).size(), 1U);
    push(request());
    EXPECT_EQ(ticketIds(), std::vector{8}) << "he has been in that battle";
}

TEST_F(LiveBattles, ALessonsTicketsWaitForItAndLeadNowhere)
{
    TicketBox::addLiveBattleTutorialTickets(BattleTicket::Type::attack);
    game.advance(2000);
    // Two seconds pass before the pause and sixty during it. Only the two may be missing from the
    // ticket's life.
    battleManager.pauseTickets();
    game.advance(60'000);
    ASSERT_EQ(battleManager.tickets().size(), 1U);
    battleManager.accept(battleManager.tickets().front());
    EXPECT_EQ(battleManager.lifeOf(battleManager.tickets().front()), Constants.LIVE_BATTLE_CHOOSE_TIMEOUT - 2);
    // A lesson may put up its ticket again after a removal, unlike a real battle that was put
    // aside.
    battleManager.removeTickets();
    TicketBox::addLiveBattleTutorialTickets(BattleTicket::Type::attack);
    EXPECT_EQ(battleManager.tickets().size(), 1U);
    game.advance(100);
    EXPECT_EQ(game.requests(API_LiveBattleAck).size() + game.requests(API_LiveBattleChoose).size(), 0U);
}

// ---- On the board.

// Whoever hears of everything twice, in another order and partly before he has entered comes to the same totals.
TEST_F(LiveBattles, DoubledAndShuffledNewsComeToTheSameTotals)
{
    // The totals to reach are 40 + 8 = 48 for his side and 70 + 60 + 5 + 7 = 142 for the other.
    // The rival's mate never joins by message, so his card alone must make him a helper.
    const Records news = {
        cardPlayed(9001, rival, rival, 4, 70),
        cardPlayed(9002, rival, rival, 2, 60),
        cardPlayed(9003, rivalsMate, rival, 1, 5),
        cardPlayed(9004, mate, own, 3, 40),
        powerAbility(rival, rival, 9001, 7),
        powerAbility(mate, own, 9004, 8),
        callForHelp(rival, tribe + 1, own, rival),
        {{"push_message_type", "battle_join"},
         {"id", battleId},
         {"player_id", mate},
         {"player_name", "Mate"},
         {"owner_team_id", own}},
    };
    for (std::size_t order = 0; order < news.size(); ++order) {
        scenes.gotoScene(HomeParams{});
        battleManager.reset();
        // Steps of three through eight records visit each one once before any repeats, as 3 and 8
        // share no factor; sixteen steps deliver all of them twice. Order 1, for example, brings
        // the ability for card 9001 at step 1 and the card itself only at step 5.
        for (std::size_t step = 0; step < 2 * news.size(); ++step) {
            // The board is entered after as many messages as the order says, from none up to
            // seven. Those that came before must not be lost.
            if (step == order)
                attack();
            push(news[(step * 3 + order) % news.size()]);
        }
        const LiveBattle& battle = *battleManager.current();
        EXPECT_EQ(battle.powerOfSide(true), 48) << order;
        EXPECT_EQ(battle.powerOfSide(false), 142) << order;
        EXPECT_EQ(battle.helpers(true).size(), 1U) << order;
        EXPECT_EQ(battle.helpers(false).size(), 1U) << order;
    }
}

TEST_F(LiveBattles, AHelperFindsAllThatHasHappened)
{
    push(callForHelp(mate, tribe, mate, rival));
    // This card is also in the reply to the join, so the enemy's 70 must not become 140.
    push(cardPlayed(9001, rival, rival, 1, 70));
    Json early = cardRecord(9001, rival, 70);
    Json late = cardRecord(9002, mate, 40);
    game.answer(API_LiveBattleHelpJoin, Json{{"id", battleId},
                                             {"attacker_id", mate},
                                             {"defender_id", rival},
                                             {"attacker_names_set", Json{{concat(mate), "Mate"}}},
                                             {"defender_names_set", Json{{concat(rival), "Plum"}}},
                                             {"attacker_cards_set", Json::array({late.set("player_name", "Mate")})},
                                             {"defender_cards_set", Json::array({early.set("player_name", "Plum")})},
                                             {"created_at", serverNow() - 12}});
    battleManager.accept(battleManager.tickets().front());
    game.advance(100);
    ASSERT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
    const LiveBattle& battle = *battleManager.current();
    EXPECT_EQ(battle.powerOfSide(true), 40);
    EXPECT_EQ(battle.powerOfSide(false), 70);
    ASSERT_EQ(battle.helpers(true).size(), 1U);
    // The name from the call for help was there first and stays, although the reply says "Mate".
    EXPECT_EQ(battle.helpers(true).front().name, concat("Player", mate));
    EXPECT_EQ(battle.mainEnemyId, rival);
}

TEST_F(LiveBattles, ARefusedCardComesBackWithTheRestThatTheServerNames)
{
    const UserCard& card = owned("Apple");
    // Only a refusal that names this very card and has the expected wording gives a rest. Spaces
    // at its end do no harm; another card's id or other words leave the card free at once.
    const struct {
        std::string words;
        Seconds rest;
    } refusals[] = {{concat("card ", card.id, " can't be used, 40 seconds is passed  "), 40},
                    {concat("card ", card.id + 1, " can't be used, 40 seconds is passed"), 0},
                    {concat("card ", card.id, " can't be used, 40 seconds to go"), 0},
                    {"no", 0}};
    attack();
    for (const auto& [words, rest] : refusals) {
        // Wipes out the rest that the previous refusal may have left, so that the card can be sent
        // again.
        mainPlayer.card(card.id)->setLastUsageDate(0);
        battleManager.reset();
        scenes.gotoScene(HomeParams{});
        attack();
        game.answer(API_Live_Battle_SetCard, standin::Refusal{.text = words});
        battleManager.sendSelectedCardToBattle(card.id);
        // The card lies on the board before any reply has come, and is taken back when the refusal
        // arrives.
        EXPECT_EQ(battleManager.current()->cardsOf(own).size(), 1U);
        game.advance(100);
        EXPECT_EQ(battleManager.current()->cardsOf(own).size(), 0U) << words;
        EXPECT_EQ(mainPlayer.card(card.id)->cooldownRemaining(), rest) << words;
        // Taking the card back does not reopen its round, so the next one is still round 2.
        EXPECT_EQ(battleManager.current()->nextRound(serverNow()), 2) << words;
    }
}

// The server's reply and its news of the same call come in either order.
TEST_F(LiveBattles, ACallForHelpIsPaidOnceAndOnlyIfGranted)
{
    for (const bool isNewsFirst : {true, false}) {
        scenes.gotoScene(HomeParams{});
        battleManager.reset();
        mainPlayer.gold = 10'000;
        attack();
        std::string complaint;
        // A refusal must reach the callback with its text, cost nothing, and leave him free to ask
        // again.
        game.answer(API_Live_Battle_help_, standin::Refusal{.text = "too late"});
        battleManager.requestHelp([&complaint](const Failure& failure) { complaint = failure.text; });
        game.advance(100);
        EXPECT_EQ(complaint, "too late");
        EXPECT_EQ(mainPlayer.gold, 10'000);

        game.answer(API_Live_Battle_help_, Json::object());
        battleManager.requestHelp({});
        if (isNewsFirst)
            push(callForHelp(own, tribe, own, rival));
        game.advance(100);
        push(callForHelp(own, tribe, own, rival));
        push(callForHelp(rival, tribe + 1, own, rival));
        // The reply and two copies of the news together take 500 once, which leaves 9,500. The
        // enemy's own call costs the player nothing.
        EXPECT_EQ(mainPlayer.gold, 10'000 - helpCost);
    }
}

// ---- The result.

TEST_F(LiveBattles, TheResultCountsOnceAndAtOnceAndIsShownTwoSecondsLater)
{
    attack();
    battleManager.sendSelectedCardToBattle(owned("Apple").id);
    push(cardPlayed(9001, rival, rival, 1, 70));
    const Json end = result(own, {{"gold", 10'300}, {"xp", mainPlayer.xp + 20}, {"rank", mainPlayer.rank - 1}});
    push(end);
    EXPECT_EQ(mainPlayer.gold, 10'300);
    // The result sets gold to a total and does not add to it, so a second booking would go
    // unnoticed at 10,300. Spending 300 first makes it visible: the repeat would lift the 10,000
    // again.
    mainPlayer.gold -= 300;
    push(end);
    game.advance(1900);
    EXPECT_EQ(scenes.currentPath(), LiveBattleParams::scenePath);
    game.advance(200);
    ASSERT_EQ(scenes.currentPath(), LiveBattleOutcomeParams::scenePath);
    EXPECT_EQ(mainPlayer.gold, 10'000);
    // He was on the board and sees the outcome there, so no banner tells him as well.
    EXPECT_EQ(banner(), "");
}

TEST_F(LiveBattles, ABannerTellsWhoeverIsElsewhere)
{
    // With is_ignored set, a victory goes unmentioned and a defeat tells only of the seeds, not of
    // gold.
    const Json stayedAway{{"is_ignored", true}};
    const Json asHelper{{"owner_team_id", mate}, {"added_gold", 25'400}};
    const struct {
        const char* what;
        Json result;
        std::string words;
    } cases[] = {
        {"won", result(own), "You won the live battle against Player4711 and got 300 gold and 12 seeds"},
        {"lost", result(rival), "You lost the live battle and 300 gold and 9 seeds against Player4711 "},
        {"won unseen", result(own, stayedAway), ""},
        {"lost unseen", result(rival, stayedAway), "You lost the live battle and 9 seeds against Player4711 "},
    };
    for (const auto& [what, record, words] : cases) {
        // All cases use the same battle id, so without the reset the later results would be taken
        // for repeats.
        battleManager.reset();
        push(record);
        game.advance(2500);
        EXPECT_EQ(banner(), words) << what;
        notifications.removeCurrentNotification(Pace::AtOnce);
        game.advance(100);
    }

    Json helped = result(own, asHelper);
    // As a helper he belongs to the mate's team, so the mate has to be the winner for this to be
    // his victory. His banner speaks of gold alone, with 25,400 shortened to 25K.
    helped.set("result", Json(helped["result"]).set("winner_id", mate));
    battleManager.reset();
    push(helped);
    game.advance(2500);
    EXPECT_EQ(banner(), "You won the live battle against Player4711 and got 25K gold");
}

TEST_F(LiveBattles, ANewLevelIsAnnouncedWithItsCard)
{
    // The record is made while the player still has his cards, because cardRecord asks owned for a
    // base card.
    const Json end = result(own, {{"level", mainPlayer.level + 1}, {"gift_card", cardRecord(9100, own, 55)}});
    mainPlayer.cards.clear();
    game.open(CardsParams::scenePath);
    push(end);
    // The gift is in the open card scene at once, while the banner is looked for only after the
    // delay.
    EXPECT_TRUE(game.shows("card9100"));
    game.advance(2500);
    EXPECT_EQ(banner(), Language["You've leveled up and have received a bonus card"]);
    EXPECT_TRUE(game.shows("bannerButton"));
}

TEST_F(LiveBattles, HomeFollowsAResultThatComesWhileItShows)
{
    push(result(own, {{"level", mainPlayer.level + 1}, {"league_rank", mainPlayer.leagueRank - 1}}));
    game.advance(2500);
    EXPECT_EQ(game.text("level"), toText(mainPlayer.level));
    EXPECT_EQ(game.text("league"), toText(mainPlayer.leagueRank));
    // Another id is needed, or this would pass for a repeat of the first result. An empty league
    // rank is read as 1.
    push(result(own, {{"league_rank", ""}}).set("id", battleId + 1));
    EXPECT_EQ(mainPlayer.leagueRank, 1);
}
