/*
 * Checks the world that the server builds around a player: computer players, their tribes, habits
 * that run by the clock, and how several people share one server. Most tests work on a server
 * directly, through populate, perform and scripted players, and then read its accounts or
 * database. The last two run the game client as well, to see that it agrees with the server. Where
 * time matters, the test sets the clock itself, and may also turn it back.
 */
#include "core/Endpoints.h"
#include "core/Leagues.h"
#include "core/Profanity.h"
#include "core/Tuning.h"
#include "features/home/HomeCalls.h"
#include "rules/Buildings.h"
#include "rules/Levels.h"
#include "server/ComputerPlayers.h"
#include "server/Names.h"
#include "tests/Fighting.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"
#include "tests/ScriptedPlayer.h"

#include <gtest/gtest.h>
#include <numeric>
#include <ranges>

// The computer players, their tribes and their habits, and other people in tests.

using namespace standin;
using enum TribePosition;

namespace {

std::int64_t deckPower(const Account& account)
{
    // Sorted with the strongest first, and a multiset so that cards of equal power all count.
    std::multiset<std::int64_t, std::greater<>> powers;
    for (const auto& [id, card] : account.cards)
        if (card.isFree() && !card.base().isHero)
            powers.insert(card.power);
    // The account must have at least Account::deckSize free cards besides heroes, or std::next
    // would run past the end.
    return std::reduce(powers.begin(), std::next(powers.begin(), Account::deckSize));
}

// How many members hold each position.
std::map<TribePosition, int> positionsIn(Database& database, int tribeId)
{
    // A position that nobody holds gets no entry, so comparing whole maps also shows that there is
    // no other position in the tribe.
    std::map<TribePosition, int> counts;
    for (const Account& member : database.where<Account>("tribe_id", tribeId))
        ++counts[member.position];
    return counts;
}

// One line for each account, in the order of the database, so two equal rolls mean the same
// players with the same strength in the same order.
std::vector<std::string> roll(Database& database)
{
    std::vector<std::string> lines;
    for (const Account& player : database.all<Account>())
        lines.push_back(concat(player.name, player.level, player.tribeId, deckPower(player)));
    return lines;
}

} // namespace

TEST(World, HasPlayersOfEveryStrengthWhoCouldBePeople)
{
    TestWorld world;
    ASSERT_TRUE(world.server.populate(Others::Still));
    world.server.perform([](Call& call) {
        const std::vector<Account> players = computerPlayers(call);
        ASSERT_EQ(players.size(), 300U);
        std::set<int> leagues;
        std::vector<std::int64_t> powers;
        for (const Account& player : players) {
            EXPECT_TRUE(isFitName(call.tuning, player.name) && !isNameTaken(call, player.name, player.id))
                << player.name;
            EXPECT_EQ(cleanOfProfanity(player.name), player.name);
            EXPECT_TRUE(player.heroes.contains(player.activeHeroId)) << player.name;
            EXPECT_TRUE(player.tribeId == 0 || player.level >= call.tuning.UnlockLevel_Tribe) << player.name;
            // Holds in both directions: nobody below the level has a league, and nobody from that
            // level on lacks one.
            EXPECT_EQ(leagueInfoWithId(player.leagueId).has_value(), player.level >= call.tuning.UnlockLevel_League);
            leagues.insert(player.leagueId);
            powers.push_back(deckPower(player));
        }
        // The 1 is for the id that players without a league share, beside 26 real leagues.
        EXPECT_EQ(leagues.size(), 1 + 26U);
        // In UTF-8 a first byte with its high bit set begins a letter outside ASCII. Between 100
        // and 200 of the 300 names must do so.
        EXPECT_NEAR(std::ranges::count_if(players, [](const Account& player) { return player.name[0] & 0x80; }), 150,
                    50);
        // Walks through the strengths in steps of a fifth. A deck of 100 needs 8 players between
        // 50 and 130, the next one, of 120, needs 8 between 60 and 156, and so on without a gap.
        for (double own = 100; own < 6e9; own *= 1.2)
            EXPECT_GE(
                std::ranges::count_if(powers, [own](double power) { return power >= own / 2 && power <= own * 1.3; }),
                8)
                << own;
    });
}

TEST(World, HasTribesOfEveryStatusWithTheirLeadersAndOneThatIsFull)
{
    TestWorld world;
    world.server.populate(Others::Still);
    Database& database = world.server.database();
    std::map<TribeStatus, int> statuses;
    int fullTribes = 0;
    for (const TribeRecord& tribe : database.all<TribeRecord>()) {
        // A copy that is not const, because asking it for a position that nobody holds adds a
        // zero.
        auto positions = positionsIn(database, tribe.id);
        EXPECT_TRUE(positions[Chief] == 1 && positions[Elder] > 0 && positions[Member] > 0 && positions[None] == 0)
            << tribe.name;
        // Zero means a full tribe, and less than zero would mean more members than its main hall
        // can hold.
        const auto room = Buildings::capacity(world.server.tuning(), BuildingType::mainhall, tribe.mainhallLevel) -
                          tribe.describe(database)["member_count"].integer();
        EXPECT_GE(room, 0) << tribe.name;
        fullTribes += room == 0;
        ++statuses[tribe.status];
    }
    EXPECT_EQ(std::tuple(database.count<TribeRecord>(), statuses.size(), fullTribes), std::tuple(24, 3U, 1));
    // Some who could join a tribe have none.
    EXPECT_GE(database.count<Account>("WHERE tribe_id = 0 AND xp > 1000"), 10);
}

TEST(World, IsTheSameEverywhereAndIsMadeOnce)
{
    TestWorld world;
    // Its clock and its seed differ from those of the first world, so equal rolls show that
    // neither has a part in making the players.
    Server other({.clock = [] { return 5; }, .random = Random(99)});
    // The other server is filled twice, and the second time must add nobody.
    for (Server* server : {&world.server, &other, &other})
        server->populate(Others::Still);
    EXPECT_EQ(roll(world.server.database()), roll(other.database()));
}

TEST(World, GivesEachSamplePlayerMatesWhetherHeComesBeforeItOrAfter)
{
    TestWorld world;
    ScriptedPlayer early(world.server), late(world.server), namesake(world.server);
    early.load(world.settings.key("samplePlayer"));
    namesake.load();
    // Takes the name before the world is made, so that populate meets an account that already
    // bears it in small letters.
    namesake.post(API_PROFILE_SET_PLAYER_INFO, {{"name", "his ripeness"}});
    ASSERT_TRUE(world.server.populate(Others::Still));
    late.load(world.settings.key("secondSamplePlayer"));

    Database& database = world.server.database();
    EXPECT_NE(early.account().tribeId, late.account().tribeId);
    for (const Account& sample : {early.account(), late.account()}) {
        EXPECT_EQ(sample.position, Chief);
        // Nine in all, the sample player being the chief.
        EXPECT_EQ(positionsIn(database, sample.tribeId),
                  (std::map<TribePosition, int>{{Member, 6}, {Elder, 2}, {Chief, 1}}));
    }
    // As many as in a world that no sample player entered early, so his coming first does not add
    // a tribe.
    EXPECT_EQ(database.count<TribeRecord>(), 24);
    EXPECT_EQ(database.where<Account>("name", "His Ripeness").size(), 1U);
}

TEST(World, HabitsRestUntilAskedAndThenCatchUpInOneGoAlsoAfterARestart)
{
    const TemporaryFolder folder;
    Seconds now = 0;
    std::vector<std::pair<Seconds, Seconds>> runs;
    std::optional<Server> server;
    const auto start = [&](Others others) {
        // The database lies in a folder so that the next server finds when the habit last ran. The
        // old server is destroyed before the new one opens the file.
        server.emplace(Server::Options{BuildSettings::load(), [&] { return now; }, Random(1), folder.path() + "db"});
        // Every new server needs the habit registered again. Each run notes since when it had to
        // catch up and the time of the call.
        server->routes().habit("stroll", hour, [&](Call& call, Seconds since) { runs.emplace_back(since, call.now); });
        server->populate(others);
    };
    start(Others::Still);
    server->tick();
    server->populate(Others::Active);
    // The middle time is one second short of an hour after the first run, so it must not cause
    // another.
    for (const Seconds time : {10L, 10 + hour - 1, 10 + hour}) {
        now = time;
        server->tick();
    }

    now = 2000 * hour;
    start(Others::Active);
    // Before the first request is answered.
    ScriptedPlayer(*server).load();
    // The long pause gives a single run that reaches from the last one to now, not one for each
    // hour missed. The tick at time 0 left no entry, for the players were still at rest.
    EXPECT_EQ(runs, (decltype(runs){{10, 10}, {10, 10 + hour}, {10 + hour, now}}));

    // The clock was ahead, and is put right.
    now = 1990 * hour;
    server->tick();
    // The last run lies ten hours in the future, so it is taken as having happened now, and the
    // span is empty, not negative.
    EXPECT_EQ(runs.back(), std::pair(now, now));
}

TEST(World, WhatWasDoneWhileTheClockWasAheadHasOnlyJustHappenedOnceItIsRight)
{
    TestWorld world;
    const std::string key = world.settings.key("samplePlayer");
    ScriptedPlayer player(world.server);
    // Far ahead, so that both the collecting and the use of the card are stamped with a time that
    // is yet to come.
    world.milliseconds = 20'000.0 * hour;
    player.load(key);
    player.post(API_CollectGold);
    player.changeAccount([](Call& call, Account& account) { account.cards.begin()->second.lastUsedAt = call.now; });

    world.milliseconds = 0;
    const std::int64_t gold = player.account().gold;
    player.post(API_CollectGold);
    // No time has passed since the collecting, as far as the corrected clock can tell, so there is
    // nothing to collect.
    EXPECT_EQ(player.account().gold, gold);
    player.load(key);
    // Loading pulls the stamp back to the present; left alone, it would lie 20,000 hours ahead.
    EXPECT_EQ(player.account().cards.begin()->second.lastUsedAt, world.now());
}

TEST(World, ARefusalTakesBackOnlyWhatThatPlayerDid)
{
    TestWorld world;
    ScriptedPlayer payer(world.server), pauper(world.server);
    payer.load();
    pauper.load();
    pauper.changeAccount([](Call&, Account& account) { account.gold = 0; });
    // Gives the nectar and publishes the news before it asks for the money, so a refusal has both
    // to take back.
    const auto buyHat = withAccount([](Call& call, Account& account) -> Answer {
        ++account.nectar;
        call.publish("tribe0", {{"buyer", account.id}});
        return account.payGold(call.body["price"].int64()) ? Answer() : Refusal{ErrorCode::NotEnoughGold};
    });

    // Both purchases share one call to perform, so undoing the second must leave the first as it
    // is.
    EXPECT_TRUE(world.server.perform([&](Call& call) {
        EXPECT_FALSE(actAs(call, payer.account().id, buyHat, {{"price", 5}}).refusal);
        EXPECT_TRUE(actAs(call, pauper.account().id, buyHat, {{"price", 5}}).refusal);
    }));
    EXPECT_EQ(payer.account().nectar, pauper.account().nectar + 1);
    EXPECT_EQ(pauper.takeRecords(), (std::vector<Json>{{{"buyer", payer.account().id}}}));
}

TEST(World, TheNewcomersRoomTakesWorkersOnlyWhileItLendsItsFort)
{
    TestGame game({.player = TestGame::Who::Fresh});
    const auto assign = [&game](int cardId) {
        bool isAccepted = false;
        mainPlayer.building(BuildingType::offensive)->assignCards({cardId}, [&] { isAccepted = true; }, {});
        // Gives the answer time to arrive while isAccepted still exists, for the callback writes
        // to it.
        game.advance(100);
        return isAccepted;
    };
    // The strongest free card, so that its absence or return shows in the power of the best deck.
    const int worker = freeCardsByPower().front();
    EXPECT_FALSE(assign(worker));
    game.setLevel(6);
    EXPECT_TRUE(assign(worker));
    game.load();
    EXPECT_EQ(mainPlayer.tribe->buildings.offense.assignedCards, std::vector{worker});
    game.open("Scenes.Military");
    EXPECT_EQ(game.text("level"), "Level: 1");

    // A fight takes him to the next level.
    game.changeAccount(
        [](Call& call, Account& account) { account.xp = Levels::xpForNextLevel(call.tuning, account.level) - 1; });
    ASSERT_TRUE(fight(game, questWith({freeCardsByPower().front()})));
    ASSERT_EQ(mainPlayer.level, 7);
    // At level 7 the fort is no longer lent, and the worker must be free again without a load.
    EXPECT_FALSE(mainPlayer.card(worker)->cardUsedForBuilding);
    std::int64_t deck = 0;
    for (const int id : freeCardsByPower() | std::views::take(Account::deckSize))
        deck += mainPlayer.card(id)->power;
    // The worker counts in the deck again, and nothing is added for the fort.
    EXPECT_EQ(Card.maxAttackPowerOfPlayer(mainPlayer), deck);
    const auto next = fight(game, questWith({worker}));
    EXPECT_TRUE(next && next->attackBonusPower == 0);
}

TEST(World, APlayerWithoutATribeSharesTheNewcomersRoomWithOtherPeople)
{
    TestGame game;
    game.start();
    ASSERT_TRUE(comesHome(game));
    // The room fills the place of a tribe in the client, though he is a member of none.
    EXPECT_TRUE(mainPlayer.tribe && !mainPlayer.isInTribe());
    const std::string room = concat("tribe", mainPlayer.firstChatId.value());
    EXPECT_TRUE(game.server().hub().hasSubscribers(room));

    ScriptedPlayer newcomer(game.server()), chief(game.server());
    newcomer.load();
    chief.load(platform.settings.key("secondSamplePlayer"));
    newcomer.say(room, "Hello");
    // The newcomer hears his own words, as he is in the room; the chief has a tribe of his own and
    // hears nothing.
    EXPECT_EQ(std::pair(newcomer.takeRecords().size(), chief.takeRecords().size()), std::pair(1UL, 0UL));
    // Their cookies are their own.
    collectGold();
    game.advance(100);
    // Collecting in the game must fill only the account of its own player, not that of the other
    // in the room.
    EXPECT_GT(game.account().gold, newcomer.account().gold);
}
