#include "base/Codecs.h"
#include "core/CommonScenes.h"
#include "core/Endpoints.h"
#include "data/GameData.h"
#include "features/navigation/AccountScenes.h"
#include "features/payments/Grants.h"
#include "features/rewards/RewardEndpoints.h"
#include "features/shop/ShopItem.h"
#include "model/AchievementManager.h"
#include "model/TasksManager.h"
#include "scene/Image.h"
#include "scene/TableView.h"
#include "tests/Fighting.h"
#include "tests/Launch.h"
#include "tests/Questing.h"
#include "tests/ScriptedPlayer.h"

#include <ranges>

namespace {

using Ids = std::vector<int>;

// A new player, who has earned nothing.
class Earning : public testing::Test {
protected:
    // The achievements that it registers, with their replies.
    Ids registeredBy(const Action& event)
    {
        // The request log covers the whole test, so the count from before the event marks where
        // its own requests begin.
        const std::size_t before = game.requests(API_RegisterAchievements).size();
        event();
        game.advance(100);
        Ids ids;
        for (const Json& body : game.requests(API_RegisterAchievements) | std::views::drop(before))
            ids.push_back(body["achievement_id"].integer());
        return ids;
    }

    static std::int64_t count(const char* statistic) { return AchievementManager.getAchievementsProgress(statistic); }

    TestGame game{{.player = TestGame::Who::Fresh}};
};

} // namespace

TEST_F(Earning, EachCounterEarnsAtItsLimitAndOnlyOnce)
{
    // Above level ten the tasks with ids in the 2000s stay silent, so the lists below hold just
    // the lasting achievements. The tribe is needed for the gold to count.
    mainPlayer.level = 11;
    mainPlayer.tribe = Tribe{.id = 4};
    Achievements& manager = AchievementManager;
    const struct {
        const char* statistic;
        std::int64_t before;
        Action event;
        Ids earned;
    } cases[] = {{"numberOfsquashedRizazo", 9, [&] { manager.rizazoSquash(); }, {1}},
                 {"numberOfWonBattle", 19, [&] { manager.wonBattle(); }, {5, 6}},
                 {"numberOfWonQuest", 8, [&] { manager.wonQuest(); }, {}},
                 {"numberOfEvolvedCards", 0, [&] { manager.cardEvolved(); }, {13}},
                 {"numberOfEnhancedCards", 0, [&] { manager.cardEnhanced(25); }, {18, 19}},
                 {"numberOfCollectedGold", 0, [&] { manager.goldCollectedForTribe(5'000'000'000); }, {22, 23, 24, 25}}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.statistic);
        // Puts the counter just short of its limit: 9 squashes and one more earn achievement 1,
        // and the same event again, now the eleventh, earns nothing.
        manager.setAchievementForKey(each.statistic, each.before);
        EXPECT_EQ(registeredBy(each.event), each.earned);
        // The quest is the one case with an empty list: its first win goes from 8 to 9, and the
        // second reaches 10 and earns 9.
        EXPECT_EQ(registeredBy(each.event), each.earned.empty() ? Ids{9} : Ids{});
    }
    // Two collections of five billion, a sum that no 32-bit counter could hold.
    EXPECT_EQ(count("numberOfCollectedGold"), 10'000'000'000);
    // The counters must already be in the file, without a separate call to save them.
    EXPECT_EQ(readJsonFile(platform.folders.documents + Path_AchievementsFile), manager.statistics());
}

TEST_F(Earning, TasksCountUpToLevelTenAndOnlyARealTribeIsOne)
{
    const auto doEverything = [] {
        AchievementManager.buyCardPacks(1);
        AchievementManager.buyCardPacks(5);
        AchievementManager.cardEnhanced(2);
        AchievementManager.cardEvolved();
        AchievementManager.checkJoinedTribe();
        AchievementManager.goldCollectedForTribe(500);
        AchievementManager.checkLevelAchievement();
    };
    // A fresh player does sit in a tribe, but one that doesn't count. Joining and collecting gold
    // earn nothing below until its id becomes 4.
    ASSERT_TRUE(mainPlayer.tribe) << "the newcomers' room";
    game.setLevel(11);
    EXPECT_EQ(registeredBy(doEverything), (Ids{18, 13, 34}));
    // At level 11 a task isn't even counted, so the key must be missing and not merely zero.
    EXPECT_FALSE(AchievementManager.statistics().has("TaskBuyCardsPack1"));

    game.setLevel(7);
    const std::int64_t gold = mainPlayer.gold;
    EXPECT_EQ(registeredBy(doEverything), (Ids{2007, 2009, 2011, 2001, 2002, 2003, 2004}));
    EXPECT_EQ(count("TaskBuyCardsPack5"), 1);
    mainPlayer.tribe->id = 4;
    // The same round again repeats none of the seven ids before it. The new id adds joining a
    // tribe, 2010, and the tribe's gold, 22.
    EXPECT_EQ(registeredBy(doEverything), (Ids{2010, 22}));
    // Gold was noted before both rounds at level 7, so the 4700 covers their payments together.
    EXPECT_EQ(mainPlayer.gold, gold + 700 + 900 + 1100 + 1000 + 1000);
}

TEST_F(Earning, WhatIsNotConfirmedIsRegisteredAgainAndPaidOnce)
{
    game.open(HomeParams::scenePath);
    const std::int64_t gold = mainPlayer.gold;
    const auto buy = [] { AchievementManager.buyCardPacks(2); };
    // An unreadable reply confirms nothing: no gold is added, no alert disturbs the player, and
    // the achievement stays open for the next event.
    game.answer(API_RegisterAchievements, standin::Fault::Garbage);
    EXPECT_EQ(registeredBy(buy), Ids{2008});
    EXPECT_EQ(mainPlayer.gold, gold);
    EXPECT_EQ(scenes.overlay(), nullptr);

    EXPECT_EQ(registeredBy(buy), Ids{2008});
    // Client and server both stand 800 higher after two registrations of 2008, so the repeated one
    // has not paid twice.
    EXPECT_EQ(std::tuple(mainPlayer.gold, game.account().gold), std::tuple(gold + 800, gold + 800));
    EXPECT_TRUE(game.advanceUntil([&] { return game.text("goldLabel") == Language.shortAmount(gold + 800); }, 4000));

    // This reply carries medals but doesn't confirm the achievement. The medals are taken over,
    // and the achievement stays unearned.
    game.answer(API_RegisterAchievements, Json{{"medals", {{"10002", 3}}}});
    registeredBy([] { AchievementManager.earn(AchievementId::QuestMapFinished); });
    EXPECT_FALSE(mainPlayer.achievements.contains(AchievementId::QuestMapFinished));
    EXPECT_EQ(mainPlayer.medals.at(0).count, 3);
}

TEST_F(Earning, TheCollectionEarnsOneAtATimeAndTheSecretTakesAllFourKinds)
{
    const auto checkCollection = [] { AchievementManager.checkColletionAchievements(); };
    mainPlayer.collection.resize(100);
    // A hundred cards are enough for both 26 and 27, yet one check earns one of them, so it takes
    // two checks to get both and a third finds nothing.
    for (const Ids& expected : {Ids{26}, Ids{27}, Ids{}})
        EXPECT_EQ(registeredBy(checkCollection), expected);

    const auto checkSecret = [] { AchievementManager.checkSecretAchievements(); };
    auto card = mainPlayer.cards.begin();
    for (const int baseId : {147, 148, 239, 119, 126}) {
        // Moves on to another card each time, so the earlier ids stay in the deck and add up.
        // Achievement 17 comes when 126 joins the other four, and not a second time.
        card++->second.baseId = baseId;
        EXPECT_EQ(registeredBy(checkSecret), baseId == 126 ? Ids{17} : Ids{});
    }
    EXPECT_EQ(registeredBy(checkSecret), Ids{});
}

TEST_F(Earning, APackDoesItsTaskAndCardsFromAnyPurchaseGrowTheCollection)
{
    // The gold is set on both sides, since the server takes the price from its own account and the
    // balances are compared after the purchase.
    game.changeAccount([](standin::Call&, standin::Account& account) { account.gold = 100'000; });
    mainPlayer.gold = 100'000;
    mainPlayer.collection.assign(21, 1);
    EXPECT_EQ(registeredBy([] { ShopItem{.id = 1}.action(); }), (Ids{26, 2007}));
    EXPECT_EQ(mainPlayer.gold, game.account().gold);

    mainPlayer.collection.assign(83, 1);
    const Json bundle{{"cards", Json::Array{Json{{"id", 9001}, {"base_card_id", 128}}}}};
    EXPECT_EQ(registeredBy([&] { takeGrants(bundle); }), Ids{27});
    // 26 and 2007 from the pack, 27 from the bundle.
    EXPECT_EQ(AchievementManager.numberOfCollectedAchievements(), 3);
}

TEST_F(Earning, AFightCountsWithoutAnyScreen)
{
    mainPlayer.tribe = Tribe{.id = 4};
    mainPlayer.collection.assign(20, 1);
    Json reply = Json::parse(R"({"outcome": true, "level": 5, "rank": 9, "xp": 1, "xp_added": 1, "gold": 9000, "q": 1,
                                 "gold_added": 2504, "attack_cards": [], "opponent_cards": []})")
                     .value();
    Operation battle = questWith({freeCardsByPower()[0]});
    battle.operationType = OperationType::battle;
    const auto fightBattle = [&] {
        // Takes the reply as it stands at the time of the fight, so the changes made further down
        // reach the second battle.
        game.answer(API_Battle, reply);
        fight(game, battle);
    };
    EXPECT_EQ(registeredBy(fightBattle), Ids{22});

    // A lost battle still brings its level and its gift card: level 6 earns the four level tasks,
    // and the card earns 26.
    reply.set("outcome", false).set("level", 6).set("gift_card", {{"id", 501}, {"base_card_id", 128}});
    EXPECT_EQ(registeredBy(fightBattle), (Ids{26, 2001, 2002, 2003, 2004}));
    EXPECT_TRUE(mainPlayer.isSeenCardWithId(128));
    // The defeat adds neither a win nor gold, and a battle that was won doesn't count as a quest.
    EXPECT_EQ(std::tuple(count("numberOfWonBattle"), count("numberOfWonQuest"), count("numberOfCollectedGold")),
              std::tuple(1, 0, 500));
}

TEST_F(Earning, SquashesBeyondTheLastAchievementAskForTheMedal)
{
    AchievementManager.setAchievementForKey("numberOfsquashedRizazo", 549);
    registeredBy([] { AchievementManager.rizazoSquash(); });
    // Compares the whole list, so exactly one request may go out, with the new count of 550.
    EXPECT_EQ(game.requests(API_PROFILE_SET_PLAYER_INFO), std::vector{(Json{{"rizazo", 550}})});
}

TEST_F(Earning, PlayTimeHasOneClockThatRestsDuringALoadAndUploadsDaily)
{
    const auto playOn = [this] { game.advance(20'000); };
    AchievementManager.startGame();
    // A second start must not add a second clock, or 20 seconds of play would count as 40.
    AchievementManager.startGame();
    EXPECT_EQ(registeredBy(playOn), Ids{});
    EXPECT_EQ(count("timeOfPlaying"), 20'000);

    game.skip(86'400);
    // An id of 0 is an upload of the statistics without an achievement, due once a day has passed.
    EXPECT_EQ(registeredBy(playOn), Ids{0});
    // 20 seconds short of half an hour, so the next stretch of play reaches 1,800,000 ms and earns
    // 30.
    AchievementManager.setAchievementForKey("timeOfPlaying", 1'780'000);
    EXPECT_EQ(registeredBy(playOn), Ids{30});

    game.hold();
    playerLoader.loadPlayer({.delegate = LoadDelegate{}});
    playOn();
    // The load is still held back here, and the 20 seconds played meanwhile are not counted.
    EXPECT_EQ(count("timeOfPlaying"), 1'800'000);
}

TEST_F(Earning, AnotherWindowOfTheSamePlayerCountsOnAndOneOfAnotherPlayerLeavesTheFileAlone)
{
    AchievementManager.rizazoSquash();
    // Stands for a second window: its own counters in memory, but the same file and the same
    // mainPlayer. Three squashes spread over both must add up to 3, so neither may write back an
    // outdated count.
    Achievements other;
    other.rizazoSquash();
    AchievementManager.registerAchievementsWithId();
    AchievementManager.rizazoSquash();
    EXPECT_EQ(count("numberOfsquashedRizazo"), 3);

    // Both managers read this id, so from here on they act for another player. His squash must not
    // reach the file of the first.
    ++mainPlayer.id;
    other.rizazoSquash();
    AchievementManager.loadAchievements();
    EXPECT_EQ(count("numberOfsquashedRizazo"), 3);
}

TEST_F(Earning, ANewLevelCountsThoughAnotherWindowHasCountedOn)
{
    Achievements other;
    other.loadAchievements();
    // The first manager hasn't seen these five. Its level check must take them over before it
    // saves, or its own zero would replace them.
    for (int squashed = 0; squashed < 5; ++squashed)
        other.rizazoSquash();
    ++mainPlayer.level;
    AchievementManager.checkLevelAchievement();
    EXPECT_EQ(count("playerLevel"), mainPlayer.level);
    EXPECT_EQ(count("numberOfsquashedRizazo"), 5);
}

TEST_F(Earning, WhoeverSwitchesAccountsFindsHisCountersWhenHeComesBack)
{
    AchievementManager.wonQuest();
    game.answer(API_RegisterAchievements, standin::Fault::Lost);
    // The list copies both keys before the first switch, which replaces mainPlayer.restoreKey. The
    // first round leaves the account and the second returns to it, with the counter intact though
    // one registration lost its reply.
    for (const std::string& key : {platform.settings.key("samplePlayer"), mainPlayer.restoreKey}) {
        gameLoad.restorePlayer(key, {});
        ASSERT_TRUE(comesHome(game));
        EXPECT_EQ(mainPlayer.restoreKey, key);
    }
    EXPECT_EQ(count("numberOfWonQuest"), 1);
}

TEST_F(Earning, AReplyForTheLastAccountIsDroppedAndUndatedStatisticsAreDue)
{
    // Keeps the load of the other account open, so that both registrations fall into it. They
    // belong to the player who is leaving: the callback must not run, and neither the gold of 1
    // nor achievement 33 may end up with the new one.
    game.hold();
    playerLoader.loadPlayer({.restoreKey = platform.settings.key("samplePlayer"), .delegate = LoadDelegate{}});
    game.answer(API_RegisterAchievements, Json{{"gold", 1}});
    AchievementManager.registerAchievementsWithId(33, [](const Json&) { ADD_FAILURE(); });
    AchievementManager.earn(33);
    game.release();
    game.advanceUntil([] { return !playerLoader.isLoading(); });
    game.advance(1000);
    EXPECT_EQ(mainPlayer.gold, game.account().gold);
    EXPECT_FALSE(mainPlayer.achievements.contains(33));

    // These statistics carry no date of a last upload, so they count as due and go out with the
    // next stretch of play.
    AchievementManager.adoptServerCopy(base64::encode(R"({"numberOfWonQuest": 3})"), true);
    AchievementManager.startGame();
    EXPECT_EQ(registeredBy([this] { game.advance(20'000); }), Ids{0});
}

TEST_F(Earning, ATaskThatIsDoneDuringALoadIsPaidAfterIt)
{
    const std::int64_t gold = mainPlayer.gold;
    game.hold();
    playerLoader.loadPlayer({.delegate = LoadDelegate{}});
    // Nothing goes out while the load runs, but the task is kept and paid afterwards, because the
    // same player comes back.
    EXPECT_EQ(registeredBy([] { AchievementManager.earn(AchievementId::FirstTask); }), Ids{});
    game.release();
    game.advanceUntil([] { return !playerLoader.isLoading(); });
    game.advance(1000);
    EXPECT_GT(mainPlayer.gold, gold);
    EXPECT_EQ(mainPlayer.gold, game.account().gold);
}

TEST_F(Earning, DoneTasksOpenTheNextOnes)
{
    const std::pair<std::set<int>, Ids> cases[] = {
        {{2002, 2010}, {2001}}, {{2001}, {2002, 2007}}, {{2001, 2002, 2007, 2010}, {2003, 2008, 2011}}};
    for (const auto& [done, active] : cases) {
        // Replaces the done tasks completely, so no case builds on the one before. With 2001 open
        // it is the sole task offered, although 2002 and 2010 are done; once 2001 is done, 2002
        // and 2007 follow.
        mainPlayer.achievements = done;
        Ids ids;
        for (const Achievement* task : TasksManager::getTasks())
            ids.push_back(task->id);
        EXPECT_EQ(ids, active);
    }
}

TEST_F(Earning, TheServerGivesNothingThatItKnowsToBeUnearned)
{
    standin::ScriptedPlayer cheat(game.server());
    const Json before = cheat.load();
    // Posted straight to the server, past the client's own checks, so the refusal has to come from
    // the server.
    for (const int id : {1001, 1002, 3001, 34, 2004, 77})
        EXPECT_FALSE(cheat.post(API_RegisterAchievements, {{"achievement_id", id}})["status"].boolean()) << id;
    EXPECT_EQ(cheat.account().gold, before["gold"].int64());

    cheat.post(API_ClaimInstagramReward);
    cheat.post(API_LoadPath, {{"restore_key", before["restore_key"]}, {"invitation_ticket", mainPlayer.inviteKey}});
    // The ids 1002 and 1001, refused above when simply asked for, come from the calls that really
    // earn them.
    EXPECT_EQ(cheat.account().achievements, (Ids{1002, 1001}));
}

TEST(AchievementsPage, ShowsTheWayToTheNextOneAndKeepsUnearnedPicturesHidden)
{
    TestGame game({.player = TestGame::Who::Rich});
    // Goes by way of the home scene, so that the page is entered anew and shows what has changed
    // since the last visit.
    const auto visit = [&] {
        game.open(HomeParams::scenePath);
        game.open(SocialParams::scenePath, SocialParams{SocialParams::achievementsTab});
    };
    visit();
    const auto picture = [&](const std::string& id) { return game.get<Image>(id).pictureName(); };
    const auto imageOf = [](int id) { return gameData.baseAchievements().at(id).image; };
    mainPlayer.achievements.insert({14, 15, 16});
    // The page has already been open once, so these changes also show that a later visit doesn't
    // keep old numbers.
    AchievementManager.setAchievementForKey("numberOfWonQuest", 70);
    mainPlayer.numberOfviewCards = 30;
    mainPlayer.collection.resize(42);
    visit();

    EXPECT_EQ(game.text("sets.row0.note"), "46 %");
    EXPECT_EQ(game.text("sets.row2.note"), "100 %") << "beyond the limit";
    EXPECT_EQ(game.text("sets.row3.note"), "100 %") << "complete";
    // A set shows the picture of the achievement being worked towards, and a complete one that of
    // its last, 16.
    EXPECT_EQ(std::pair(picture("sets.row0.icon"), picture("sets.row3.icon")), std::pair(imageOf(2), imageOf(16)));
    EXPECT_EQ(picture("achievement1.picture"), imageOf(1));
    // An unearned achievement in the strip shows the emblem in place of its own picture.
    EXPECT_EQ(picture("achievement2.picture"), "General/GV-emblem.png");

    game.get<TableView>("sets").scrollToRow(6);
    EXPECT_EQ(game.text("sets.row6.note"), "50 %") << "cards seen since the load count";
    EXPECT_FALSE(game.shows("sets.row9.note"));
    for (const auto& [set, cards] : {std::pair{"sets.row9", 1}, {"sets.row8", 9}}) {
        game.tap(set);
        const auto& strip = game.get<TableView>("achievementCards");
        // One card fits the strip and leaves nothing to scroll, while nine run past its end.
        EXPECT_EQ(std::pair(strip.rowCount(), strip.maxOffset() > 0), std::pair(cards, cards > 1));
    }
    EXPECT_FALSE(game.shows("achievement17"));

    visit();
    EXPECT_TRUE(game.shows("sets.row0") && game.shows("achievement1"));

    auto& sets = game.get<TableView>("sets");
    sets.scrollTo(sets.maxOffset());
    // Scrolled to the end, the last row must clear the chat button, or the button would cover it.
    EXPECT_LE(game.get("sets.row11.icon").contentBounds().bottom(), game.get("chatButton").contentBounds().top());
}
