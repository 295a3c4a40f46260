/*
 * Plays the screen that follows a battle in a simulated game, and checks what it shows and where
 * its buttons lead. A case either fights its way there through the deck screen or the replay, or
 * builds an Operation by hand and gives it to BattleOutComeView2. The globals mainPlayer, settings
 * and questManager carry state into these screens, so a case sets them before it opens one. The
 * last case turns to the level-up view alone and the events it reports.
 */
#include "app/Launcher.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "features/battle/BattleOutComeView2.h"
#include "features/battle/OutcomeSheet.h"
#include "features/battle/QuestManager.h"
#include "features/rewards/LevelUpView.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "rules/Levels.h"
#include "scene/Pictures.h"
#include "server/Account.h"
#include "tests/Fighting.h"
#include "tests/Lessons.h"
#include "ui/NotificationView.h"
#include "ui/ZNNumberLabelView.h"

namespace {

const std::string home = HomeParams::scenePath;
const std::string deck = ChooseDeckParams::scenePath;
const std::string questMap = WorldMapParams::scenePath;
const std::string replay = BattleAnimationParams::scenePath;
// A screen that does nothing by itself.
const std::string anywhere = "Scenes.Sample";

// How long the celebration of a new level may last. ANewLevelIsCelebratedAndItsGiftAnnounced
// checks that it is gone by then, and showAtOnce counts on that.
constexpr int levelUpTime = 3000;

// A plain win with gold. Rewards that are not set here must not appear on the screen, so a case
// that wants seeds or a gift adds them to its own copy.
Operation wonBattle()
{
    return {.operationType = OperationType::battle, .outcome = true, .goldGain = 300, .opponentName = "Lord Lemon"};
}

// Opens it, and taps its entrance away.
void showAtOnce(TestGame& game, const Operation& result)
{
    game.open(anywhere);
    BattleOutComeView2::open(result);
    // A new level is celebrated first and the outcome enters after it, so this time has to pass
    // before there is an entrance to tap away.
    if (result.levelChange > 0)
        game.advance(levelUpTime);
    game.tapAt({5, 5});
}

// On the deck screen.
void attackWith(TestGame& game, const std::vector<const char*>& fruits)
{
    game.advance(500);
    for (const char* fruit : fruits)
        game.tap(concat("card", owned(fruit).id));
    game.tap("attack");
    game.advance(500);
}

// The xp at which a player stands at this percentage of the level: 0 is the threshold of the level
// before, 100 that of the level itself. With thresholds of 100 and 205, 30 percent is 131.5 and
// becomes 132; rounding up keeps the result from falling short of the percentage.
std::int64_t xpAt(int level, int percent)
{
    return std::int64_t(std::ceil(std::lerp(double(Levels::xpForNextLevel(Constants, level - 1)),
                                            double(Levels::xpForNextLevel(Constants, level)), percent / 100.0)));
}

} // namespace

// Walks the whole road of a quest: two fruits, the replay, the reward, home. The gold is noted
// before the attack, since the label shows the gain and mainPlayer will hold the new sum.
TEST(BattleOutcome, AQuestIsPlayedFromTheDeckToItsReward)
{
    TestGame game(
        {.scene = deck, .params = ChooseDeckParams{.mode = OperationType::quest}, .player = TestGame::Who::Fresh});
    const std::int64_t gold = mainPlayer.gold;
    attackWith(game, {"Apple", "Strawberry"});
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("continueLabel"); }));
    game.tapAt(stage.centre());
    game.advance(4000);
    EXPECT_EQ(game.text("verdict"), "Victory!");
    EXPECT_EQ(game.text("goldLabel"), concat('+', mainPlayer.gold - gold));
    EXPECT_EQ(game.text("availableCardsLabel"), "Cards ready: 5");

    game.tap("homeButton");
    EXPECT_EQ(scenes.currentPath(), home);
    game.advance(600);
    EXPECT_FALSE(game.shows("outcome"));
}

TEST(BattleOutcome, AQuestWithoutReplayEndsAboveTheVillage)
{
    TestGame game({.player = TestGame::Who::Fresh});
    // The change is made to the server's account, so the game has to load before it knows of the
    // new count.
    game.changeAccount([](standin::Call&, standin::Account& account) { account.totalQuests = 31; });
    game.load();
    questManager.mapState = 1;
    game.open(deck, ChooseDeckParams{.mode = OperationType::quest});
    attackWith(game, {"Apple", "Strawberry"});
    EXPECT_EQ(scenes.currentPath(), home);
    EXPECT_EQ(std::ranges::count(game.sounds(), "Audio/GV-win.wav"), 1);

    game.advance(5000);
    game.tap("gotoButton");
    EXPECT_EQ(scenes.currentPath(), deck);
}

// A reload takes the outcome away without a tap on its buttons. The back key that follows must
// find nothing of it left, and must not be taken as a wish to leave the game.
TEST(BattleOutcome, AReloadThatEndsItDoesNotLeaveTheBackKeyQuittingTheGame)
{
    TestGame game({.player = TestGame::Who::Rich});
    showAtOnce(game, wonBattle());
    launcher.reload();
    game.pressBack();
    EXPECT_FALSE(game.shows("outcome"));
    EXPECT_FALSE(platform.wantsExit);
}

TEST(BattleOutcome, WhereAgainLeadsAfterAQuest)
{
    TestGame game({.player = TestGame::Who::Rich});
    // In these rows 10, 130 and 390 lead to the map and the other quests to the deck. For 10 a win
    // and a loss lead to the same place, and so they do for 400.
    const struct {
        int quest;
        bool isWon;
        std::string next;
    } cases[] = {
        {3, true, deck},        {3, false, deck},  {9, true, deck},       {10, true, questMap},
        {10, false, questMap},  {35, true, deck},  {130, true, questMap}, {131, false, deck},
        {390, false, questMap}, {400, true, deck}, {400, false, deck},
    };
    for (const auto& each : cases) {
        mainPlayer.totalQuests = Quests::next(Constants, each.quest, each.isWon);
        const Operation result{.outcome = each.isWon,
                               .quest = each.quest,
                               .nextQuest = mainPlayer.totalQuests,
                               .isBoss = Quests::isBoss(Constants, each.quest)};
        // Put back in each round, since updateQuestMap may have changed it for the quest before.
        questManager.mapState = 1;
        questManager.updateQuestMap(result);
        showAtOnce(game, result);
        game.tap("gotoButton");
        EXPECT_EQ(scenes.currentPath(), each.next) << each.quest << " " << each.isWon;
        EXPECT_FALSE(game.shows("outcome"));
    }
}

TEST(BattleOutcome, TheLastQuestOfTheMapEndsInAFarewellAndNoBattleRepeatsIt)
{
    TestGame game(anywhere.c_str());
    mainPlayer.totalQuests = 391;
    showAtOnce(game, wonBattle());
    EXPECT_TRUE(game.shows("outcome"));
    EXPECT_FALSE(game.shows("End Of Quests Map "));

    // This is the win that ends the map: quest 390, with 391 to follow. Its replay leads home to
    // the farewell, and the outcome is left out.
    game.open(replay,
              BattleAnimationParams{Operation{.outcome = true, .quest = 390, .nextQuest = 391, .isBoss = true}});
    game.tapAt(stage.centre());
    game.advance(2000);
    EXPECT_FALSE(game.shows("outcome"));
    EXPECT_EQ(scenes.currentPath(), home);
    EXPECT_NE(game.text("End Of Quests Map ").find("10,000 gold"), std::string::npos);
}

TEST(BattleOutcome, EveryTenthWinAsksForARating)
{
    TestGame game({.player = TestGame::Who::Rich});
    // wonBattleNum does not yet count the battle being shown: at 9 a win is the tenth and asks, at
    // 10 it is the eleventh and does not. A loss at 9 does not ask, nor does a win of someone who
    // has rated.
    const struct {
        int wins;
        bool isWon, hasRated, asks;
    } cases[] = {{9, true, false, true}, {10, true, false, false}, {9, false, false, false}, {9, true, true, false}};
    for (const auto& each : cases) {
        mainPlayer.wonBattleNum = each.wins;
        settings.setSettingForKey(Setting::rated, each.hasRated);
        Operation result = wonBattle();
        result.outcome = each.isWon;
        showAtOnce(game, result);
        game.tap("gotoButton");
        EXPECT_EQ(scenes.overlayPath() == "Scenes.AlertOverlay", each.asks);
        EXPECT_EQ(scenes.currentPath(), each.asks ? anywhere : "Scenes.Battle");
        game.advanceUntil([&] { return game.isIdle(); });
    }
}

TEST(BattleOutcome, AnAlertLiesAboveItAndAnotherScreenEndsIt)
{
    TestGame game({.player = TestGame::Who::Rich});
    showAtOnce(game, wonBattle());
    game.open("Scenes.AlertOverlay");
    game.advance(500);
    // The tap falls where homeButton lies under the alert. The alert has to keep it from the
    // button, or the outcome would be gone by the check below.
    game.tapAt(game.get("homeButton").localToContent());
    game.pressBack();
    game.advance(400);
    EXPECT_EQ(scenes.overlay(), nullptr);
    EXPECT_TRUE(game.shows("outcome"));

    game.open("Scenes.Gallery");
    EXPECT_FALSE(game.shows("outcome"));
    EXPECT_EQ(scenes.currentPath(), "Scenes.Gallery");
}

TEST(BattleOutcome, ShowsOnlyTheRewardsThatThereAre)
{
    TestGame game({.player = TestGame::Who::Rich});
    Operation result = wonBattle();
    showAtOnce(game, result);
    EXPECT_EQ(game.text("subtitle"), "Lord Lemon");
    EXPECT_EQ(game.text("goldLabel"), "+300");
    for (const char* absent : {"rareGiftLabel", "seedLabel", "leagueBonusLabel", "powerBenefit"})
        EXPECT_FALSE(game.shows(absent)) << absent;

    // Zero is not the same as absent: with scoreAdded unset there was no seedLabel, and with 0
    // there is one that reads 0.
    result.giftNectar = 5;
    result.scoreAdded = 0;
    result.leagueBonus = 40;
    result.attackerHeroData = {.powerBenefit = 120};
    showAtOnce(game, result);
    EXPECT_EQ(game.text("rareGiftLabel"), "+5");
    EXPECT_EQ(game.text("seedLabel"), "0");
    EXPECT_EQ(game.text("leagueBonusLabel"), "+40");
    EXPECT_EQ(game.text("powerBenefit"), "120");
    EXPECT_EQ(game.text("wisdomBenefit"), "0 s");

    // A league that is newer than the game.
    mainPlayer.leagueId = 99;
    showAtOnce(game, result);
    EXPECT_TRUE(game.shows("seedLabel") && game.shows("leagueBonusLabel"));

    // giftNectar is still 5, so +2 with the potion's picture shows that the potion goes before the
    // nectar. Seeds and bonus are still set as well, and it is the leagueId of 0 that hides them.
    result.giftPotion = 2;
    mainPlayer.leagueId = 0;
    showAtOnce(game, result);
    EXPECT_EQ(game.text("rareGiftLabel"), "+2");
    EXPECT_EQ(game.get<ZNNumberLabelView>("rareGiftLabel").icon->pictureName(), "BattleItems/potion.png");
    EXPECT_FALSE(game.shows("seedLabel") || game.shows("leagueBonusLabel"));
    EXPECT_EQ(pictures.missingNames(), std::set<std::string>{});
}

TEST(BattleOutcome, AMateWhoArrivesDoesNotCoverItsButtons)
{
    for (const char* language : {"en", "fa"}) {
        TestGame game({.player = TestGame::Who::Rich, .language = language, .device = {.screen{960, 640}}});
        showAtOnce(game, wonBattle());
        notifications.post({.text = "Lady Lime", .playerId = 5});
        game.advance(1000);
        // The banner must end to the left of both buttons, in English and in Persian alike, so one
        // right edge is compared with each button's left one.
        const double end = game.get("banner").contentBounds().right();
        for (const char* button : {"gotoButton", "homeButton"})
            EXPECT_LT(end, game.get(button).contentBounds().left()) << language << ' ' << button;
    }
}

TEST(BattleOutcome, NewsSlidesInBelowItsButtonsHoweverMuchIsWon)
{
    TestGame game({.player = TestGame::Who::Rich});
    Operation result = wonBattle();
    result.scoreAdded = 10;
    result.attackerHeroData = {.powerBenefit = 120};
    showAtOnce(game, result);
    notifications.post({.text = "Golden time"});
    game.advance(1000);
    EXPECT_GT(game.get("banner").contentBounds().top(), game.get("homeButton").contentBounds().bottom());
}

TEST(BattleOutcome, ALostQuestClaimsNoReasonAndLeadsToTheQuestAgain)
{
    TestGame game({.player = TestGame::Who::Fresh});
    // One Kiwi is too weak for this quest, so the loss is the server's own verdict. value() throws
    // if the fight gave no result, which ends the case here.
    showAtOnce(game, fight(game, questWith({owned("Kiwi").id})).value());
    EXPECT_FALSE(game.shows("subtitle"));
    EXPECT_EQ(game.text("gotoButton"), Language["go to quest"]);
    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
}

TEST(BattleOutcome, ATapAtAnyMomentShowsWhatTheEntranceEndsIn)
{
    TestGame game(anywhere.c_str());
    const Operation result{.outcome = true, .goldGain = 1200, .xpGain = 30, .giftPotion = 1};
    // Gathers values that the entrance brings to their end: two texts, the alpha of one button,
    // the place of the other and the clip of the bar. One value that differs makes the tuples
    // unequal.
    const auto look = [&] {
        return std::tuple(game.text("xpLabel"), game.text("goldLabel"), game.get("homeButton").alpha,
                          game.get("gotoButton").contentBounds(), game.get<Group>("xpProgress.increased").clip);
    };
    BattleOutComeView2::open(result);
    game.advance(5000);
    const auto watched = look();
    for (int moment = 0; moment < 3000; moment += 400) {
        BattleOutComeView2::reopen(result);
        game.advance(moment);
        // Where the button is going to be: an unseen one must not act.
        game.tapAt(std::get<Rect>(watched).centre());
        // Looked at right after the tap and again 1500 later, when a movement that the tap had not
        // stopped would show.
        EXPECT_EQ(look(), watched) << moment;
        game.advance(1500);
        EXPECT_EQ(look(), watched) << moment;
    }
}

TEST(BattleOutcome, TheExperienceBar)
{
    TestGame game({.player = TestGame::Who::Fresh});
    // before and now are percentages of their levels; the bar holds where the gain starts and how
    // long it is. From 30 to 45 within level 30 gives {30, 15}. From 80 in level 30 to 20 in level
    // 31 the gain is the 20 left of the old level and 20 of the new, so {80, 40}. At 0 in the new
    // level 21 is expected, not 20.
    const struct {
        int levelChange, before, now;
        OutcomeSheet::Progress bar;
    } cases[] = {{0, 30, 45, {30, 15}}, {1, 80, 20, {80, 40}}, {1, 80, 0, {80, 21}}};
    for (const auto& each : cases) {
        mainPlayer.level = 30 + each.levelChange;
        mainPlayer.xp = xpAt(mainPlayer.level, each.now);
        const Operation result{.xpGain = mainPlayer.xp - xpAt(30, each.before), .levelChange = each.levelChange};
        EXPECT_EQ(OutcomeSheet::calculateXPProgressBarValues(result), each.bar) << each.now;
    }
}

TEST(BattleOutcome, ANewLevelIsCelebratedAndItsGiftAnnounced)
{
    TestGame game({.player = TestGame::Who::Rich});
    const UserCard gift = owned("Apple");
    // 11 has to stand last: its banner is the one with a button, and the steps after the loop tap
    // it.
    const struct {
        int level;
        bool hasBanner, hasButton;
    } cases[] = {{3, false, false}, {10, true, false}, {12, true, false}, {15, true, false}, {11, true, true}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.level);
        // The banner of the round before could otherwise still be there and be taken for this
        // one's.
        notifications.removeCurrentNotification(Pace::AtOnce);
        game.open(anywhere);
        mainPlayer.level = each.level;
        BattleOutComeView2::open({.outcome = true, .levelChange = 1, .giftCard = gift});
        game.advance(500);
        EXPECT_EQ(game.text("levelLabel"), toText(each.level));
        EXPECT_EQ(game.shows("banner"), each.hasBanner);
        EXPECT_EQ(game.shows("bannerButton"), each.hasButton);
        game.advance(levelUpTime - 500);
        EXPECT_FALSE(game.shows("levelUp"));
        EXPECT_EQ(scenes.overlay(), nullptr);
    }
    game.tap("bannerButton");
    EXPECT_EQ(scenes.overlayPath(), "Scenes.CardOverlay");
    EXPECT_FALSE(game.shows("outcome"));
}

TEST(BattleOutcome, TheVictoryWaitsUntilTheNewLevelHasBeenCelebrated)
{
    TestGame game(anywhere.c_str());
    BattleOutComeView2::open({.outcome = true, .levelChange = 1});
    // The celebration gives way to the victory between 1500 and 2100 after the opening, and the
    // last sound played tells which of them has begun.
    game.advance(1500);
    EXPECT_EQ(game.sounds().back(), "Audio/GV-rank-up.wav");
    EXPECT_FALSE(game.shows("verdict"));
    game.advance(600);
    EXPECT_EQ(game.sounds().back(), "Audio/GV-win.wav");
    EXPECT_TRUE(game.shows("verdict"));
}

TEST(BattleOutcome, OpenedAgainItRepeatsNoNews)
{
    TestGame game({.player = TestGame::Who::Fresh});
    // In the midst of the first lessons the way home is closed.
    teach(game, {{{"scene", "elsewhere"}}});
    mainPlayer.level = 1;
    game.open(replay, BattleAnimationParams{Operation{.outcome = true, .levelChange = 1, .newComboCount = 1}});
    game.tapAt(stage.centre());
    EXPECT_TRUE(game.shows("levelUp"));
    EXPECT_EQ(game.text("bannerText"), "You discovered a new combo!");
    game.advance(6000);
    // With the way home closed, this button leads back to the replay. That waits for a tap once
    // more and then opens the outcome a second time.
    game.tap("homeButton");
    game.advance(600);

    ASSERT_TRUE(game.shows("continueLabel"));
    game.tapAt(stage.centre());
    EXPECT_TRUE(game.shows("outcome"));
    EXPECT_FALSE(game.shows("levelUp") || game.shows("banner"));
}

TEST(BattleOutcome, ABeginnerGetsOneTipForEachKindOfLoss)
{
    TestGame game(anywhere.c_str());
    using enum OperationType;
    // The order counts, since a tip that has been shown does not come again. The losses at levels
    // 1 and 5 show none; the one at level 2 shows the tip for quests, so level 3 gets nothing.
    // Battles have a tip of their own, which level 4 sees once.
    const struct {
        int level;
        OperationType type;
        bool isWon, hasTip;
    } cases[] = {{1, quest, false, false}, {5, quest, false, false}, {3, quest, true, false},  {2, quest, false, true},
                 {3, quest, false, false}, {4, battle, false, true}, {4, battle, false, false}};
    for (const auto& each : cases) {
        mainPlayer.level = each.level;
        BattleOutComeView2::open({.operationType = each.type, .outcome = each.isWon});
        game.advance(300);
        EXPECT_EQ(game.shows("Tutorial Dialog -1"), each.hasTip) << each.level;
        if (DisplayObject* tip = game.find("Tutorial Dialog -1"))
            tip->removeSelf();
    }
}

TEST(LevelUp, AndroidReportsTwoLevelsToTheAttributionService)
{
    TestGame game(anywhere.c_str());
    // Two of these four report, Android at 10 and at 20. Level 11 sends no event, and neither does
    // the iPhone at 20.
    for (const auto& [system, level] :
         {std::pair{"Android", 10}, {"Android", 11}, {"iPhone OS", 20}, {"Android", 20}}) {
        platform.device.platformName = system;
        mainPlayer.level = level;
        LevelUpView::show();
    }
    std::vector<std::string> events;
    for (const auto& [function, request] : zarnNative.calls())
        if (request["operation"] == "NewEvent")
            events.push_back(request["eventSlug"].text());
    EXPECT_EQ(events, (std::vector{platform.settings.service("attributionLevel10Event"),
                                   platform.settings.service("attributionLevel20Event")}));
    // Guards against settings that name the same event for both levels, which the comparison above
    // would let pass.
    EXPECT_NE(events.front(), events.back());
}
