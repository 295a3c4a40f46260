/*
 * Plays the home screen the way a player would and checks what shows. The usual path is to change
 * the shared globals (mainPlayer, Constants, serverClock), have the screen take the change in
 * through home().updateUI() or a new visit, let time pass, then look display objects up by name
 * and read their text, picture or place. Time moves by hand: advance takes milliseconds, skip
 * takes seconds. Server answers are scripted with game.answer before the tap that asks for them.
 * Steps inside a test build on each other, so their order matters.
 */
#include "battle/QuestManager.h"
#include "chat/MessagePipe.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "home/BuildingView.h"
#include "home/HomeNotices.h"
#include "home/HomeParams.h"
#include "home/HomeScreen.h"
#include "platform/Phone.h"
#include "player/Player.h"
#include "server/Account.h"
#include "tests/TestGame.h"
#include "tribe/MyketGameHub.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/NotificationView.h"

#include <gtest/gtest.h>

namespace {

constexpr Seconds hour = 3600;

// Looks the screen up afresh on every call and dereferences the result at once, so a HomeScreen
// has to be in scenes by then.
HomeScreen& home()
{
    return *scenes.find<HomeScreen>();
}

// Every boost, offer and notice at once.
void startEverything()
{
    // One reading of the clock serves all the ends below, which keeps them exact hours apart; the
    // countdown tests rely on that.
    const Seconds now = serverNow();
    mainPlayer.xpBoost = Boost{21, now};
    mainPlayer.powerBoost = Boost{24, now};
    mainPlayer.bonusEndTime = now + hour;
    mainPlayer.activeBundleId = 1;
    mainPlayer.bundles[1].endTime = now + 2 * hour;
    mainPlayer.ladder = Ladder{.finishTime = now + 3 * hour};
    // The first sale ended an hour ago and the second runs for an hour more, so a shop badge of
    // 30% proves that the running sale was picked, not the first in the list.
    mainPlayer.saleInfo = {{now - 2 * hour, now - hour, 10}, {now, now + hour, 30}};
    mainPlayer.latestAppVersionForNotice = "99.1";
    // 27 hours is one day and three hours, which a later test reads as "1 d 3h".
    Constants.StoreCompeition_Myket_EndTimestamp = now + 27 * hour;
    // The fields above are plain assignments; this redraw is what brings them to the screen.
    home().updateUI();
}

// Common ground for the tests. GoogleTest builds a new Home for every TEST_F, so each test gets
// its own game, and game exists before the constructor's body runs although it is declared last.
class Home : public testing::Test {
protected:
    Home() { game.advance(100); }

    void comeHome(SceneParams params = {}) { game.open(HomeScreen::scenePath, std::move(params)); }
    std::string pictureOf(const std::string& id) const { return game.get<Image>(id).pictureName(); }

    // Of the things of that name that are showing within another.
    int count(std::string_view name, std::string_view within = HomeScreen::scenePath) const
    {
        int found = 0;
        // The comparison and isShowing() give one bool, added as 0 or 1. A part that exists but is
        // hidden is therefore not counted.
        game.get<Group>(within).forEachDescendant(
            [&](const DisplayObject& object) { found += object.id == name && object.isShowing(); });
        return found;
    }

    // As if the mine had been working for as long as this takes.
    static void letMineHold(std::int64_t gold)
    {
        const auto rate = double(mainPlayer.goldBuilding->benefitFromAssignedCards());
        // Turns an amount into a time span: at a rate of 200 gold an hour, 100 gold takes 100 *
        // 3600 / 200 = 1800 seconds. Rounding up to whole seconds keeps the mine from holding less
        // than asked. Needs a goldBuilding and a rate above zero.
        mainPlayer.lastGoldCollectAt = serverNow() - Seconds(std::ceil(double(gold) * hour / rate));
        home().updateUI();
    }

    bool postsBanner(int draw)
    {
        // An earlier banner has to go first, or the search below would find that one and report a
        // post that never happened. The new banner stays up afterwards, so a test can go on to tap
        // it.
        notifications.removeCurrentNotification(Pace::AtOnce);
        HomeNotices::post(draw);
        game.advance(1000);
        return game.tree().find("NotificationView") != std::string::npos;
    }

    TestGame game{HomeScreen::scenePath};
};

} // namespace

// ---- The village.

TEST_F(Home, EveryDoorLeadsToItsScreen)
{
    const std::pair<const char*, const char*> doors[] = {
        {"mine", "Scenes.DepartmentofLabor"},
        {"military", "Scenes.Military"},
        {"tribe", "Scenes.TribeManager"},
        {"battle", "Scenes.Battle"},
        {"cards", "Scenes.Cards"},
        {"mail", "Scenes.MessagesScene"},
        {"shop", "Scenes.Shop"},
        {"quest", "Scenes.WorldMap"},
        {"league", "Scenes.LeagueScene"},
        {"tribeRank", "Scenes.RankingsScene"},
        {"levelButton", "Scenes.SocialScene"},
    };
    for (const auto& [door, path] : doors) {
        // The previous tap has left the home screen, so every door needs a new visit.
        comeHome();
        game.tap(door);
        EXPECT_EQ(scenes.currentPath(), path) << door;
    }

    comeHome();
    mainPlayer.totalQuests = 100'000;
    // Makes sure that the quest total is past the end of the map; otherwise the tap below would
    // rightly open the world map and the failure would mislead.
    ASSERT_TRUE(QuestManager::isFinishedQuestMap());
    game.tap("quest");
    EXPECT_EQ(scenes.currentPath(), "Scenes.ChooseDeck");

    comeHome();
    game.pressBack();
    EXPECT_TRUE(platform.wantsExit);
}

TEST_F(Home, BuildingsAndTitlesFollowThePlayersLevel)
{
    // Level 3 opens the battle, 5 the mine, 6 the tribe. The fort also depends on the tribe: with
    // id 0 it shows at level 6 but is a building site again at 7, and with no tribe at all it is a
    // site already at 6. Main hall level 11 gives Greenhouse10, but only for the tribe with id 9;
    // id 0 gives Greenhouse0.
    const std::string site = underConstructionPicture;
    const struct {
        int level;
        std::optional<int> tribeId;
        std::string mine, tribe, military;
        bool hasBattle, hasTitles;
    } cases[] = {
        {2, 0, site, site, site, false, true},
        {3, 0, site, site, site, true, true},
        {4, 0, site, site, site, true, false},
        {5, 0, "Home/GV-home-mine.png", site, site, true, false},
        {6, 0, "Home/GV-home-mine.png", "Home/Greenhouse0.png", "Home/GV-Military1.png", true, false},
        {6, {}, "Home/GV-home-mine.png", "Home/Greenhouse0.png", site, true, false},
        {7, 0, "Home/GV-home-mine.png", "Home/Greenhouse0.png", site, true, false},
        {7, 9, "Home/GV-home-mine.png", "Home/Greenhouse10.png", "Home/GV-Military2.png", true, false},
    };
    // Without a gold building, the mine's picture can follow nothing but the player's level.
    mainPlayer.goldBuilding.reset();
    mainPlayer.durableBuildingsName = false;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.level);
        mainPlayer.level = each.level;
        // Clears the tribe of the row before; the row without an id would otherwise inherit it and
        // show a fort.
        mainPlayer.tribe.reset();
        if (each.tribeId)
            mainPlayer.tribe = Tribe{.id = *each.tribeId,
                                     .buildings = {.defense{.level = 3}, .offense{.level = 4}, .mainhall{.level = 11}}};
        home().updateUI();
        EXPECT_EQ(pictureOf("mine.picture"), each.mine);
        EXPECT_EQ(pictureOf("tribe.picture"), each.tribe);
        EXPECT_EQ(pictureOf("military.picture"), each.military);
        EXPECT_EQ(game.shows("battle"), each.hasBattle);
        EXPECT_EQ(game.shows("battleSign"), !each.hasBattle);
        EXPECT_EQ(game.shows("Cards"), each.hasTitles);
        EXPECT_EQ(game.shows("Battle"), each.hasTitles && each.hasBattle);
    }

    // With this flag the titles last through level 5 instead of 3. The mine's title needs an open
    // mine too, which leaves level 5 as the one case of the three where it shows.
    mainPlayer.durableBuildingsName = true;
    for (const int level : {4, 5, 6}) {
        mainPlayer.level = level;
        home().updateUI();
        EXPECT_EQ(game.shows("Cards"), level < 6) << level;
        EXPECT_EQ(game.shows("Mine"), level == 5) << level;
    }
}

TEST_F(Home, TheMentorExplainsWhatIsLocked)
{
    const std::tuple<int, const char*, const char*> cases[] = {
        {1, "battleSign", "Battles open at level 3"}, {1, "mine", "The mine opens at level 5"},
        {1, "tribe", "Tribes open at level 6"},       {7, "military", "This fort will open later"},
        {8, "military", "A fort needs a tribe"},
    };
    // Both fort rows need a player without a tribe: the same building gets one explanation at
    // level 7 and another at level 8.
    mainPlayer.tribe.reset();
    for (const auto& [level, building, words] : cases) {
        mainPlayer.level = level;
        home().updateUI();
        game.tap(building);
        game.advance(2000);
        EXPECT_NE(game.text("Tutorial Dialog -1").find(words), std::string::npos) << building;
        // Gets the dialog out of the way, so that the next row reads its own words and not the
        // last ones.
        game.tapAt(stage.centre());
        game.advance(2000);
    }
    EXPECT_EQ(scenes.currentPath(), HomeScreen::scenePath);
    // The last row left the player at level 8 without a tribe, so the door is open now but leads
    // to the finder, not to the tribe's own screen.
    game.tap("tribe");
    EXPECT_EQ(scenes.currentPath(), "Scenes.TribeFinderScene");
}

TEST_F(Home, TheMineKeepsItsPartsAsItGrowsAndLosesThemWhenItShrinks)
{
    auto& mine = game.get<BuildingView>("mine");
    // In order: torches, chimneys, rings and pictures now showing in the mine. The last number
    // stays 1 throughout, so a refresh never leaves a second picture on top of the first.
    const auto parts = [&] {
        return std::array{count("torch", "mine"), count("Chimney1", "mine"), count("Ring", "mine"),
                          count("mine.picture", "mine")};
    };
    mine.refresh(0);
    // Taken at level 0 as the baseline. Coming back to level 0 at the end must give the same
    // number, or a removed part has left its timer running.
    const int timersWhileLocked = stage.timerCount();
    mine.refresh(3);
    EXPECT_EQ(parts(), (std::array{2, 2, 0, 1}));

    // The Ref empties when its object goes. That it still holds after levels 4 and 8 shows that
    // the chimney was kept and not replaced by a new one, which the counts alone could not tell.
    const Ref<DisplayObject> chimney = game.get("Chimney1");
    mine.refresh(4);
    mine.refresh(8);
    EXPECT_EQ(parts(), (std::array{2, 2, 1, 1}));
    EXPECT_TRUE(chimney);

    mine.refresh(2);
    EXPECT_EQ(parts(), (std::array{2, 0, 0, 1}));
    mine.refresh(0);
    EXPECT_EQ(stage.timerCount(), timersWhileLocked);
}

TEST_F(Home, TheFortGainsItsPartsByLevel)
{
    // A spear of 0 means none; any other number is the one in the object's name, so level 7
    // expects Spear3.
    const struct {
        int level, picture, torches, blades, spear;
    } cases[] = {{1, 1, 0, 0, 0},  {2, 1, 2, 0, 0},  {4, 2, 2, 0, 1},  {5, 2, 2, 0, 2},
                 {7, 3, 2, 0, 3},  {10, 4, 2, 2, 4}, {11, 5, 4, 2, 4}, {13, 6, 4, 2, 4},
                 {14, 7, 4, 2, 4}, {30, 8, 4, 2, 4}, {31, 9, 4, 2, 4}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.level);
        game.get<BuildingView>("military").refresh(each.level);
        game.advance(1000);
        EXPECT_EQ(pictureOf("military.picture"), concat("Home/GV-Military", each.picture, ".png"));
        EXPECT_EQ(count("torch", "military"), each.torches);
        EXPECT_EQ(count("Blade", "military"), each.blades);
        // Without a spear the name asked for is Spear1 and the count must be 0; with spear 3 it is
        // Spear3 and the count must be 1. The search covers the whole screen, not just the fort.
        EXPECT_EQ(count(concat("Spear", std::max(1, each.spear))), each.spear > 0);
    }
}

TEST_F(Home, ABuildingIsGreyUnderTheFingerAndOpensOnlyIfLetGoOnIt)
{
    // Taken once, so that all the offsets below are measured from the same spot.
    const Point mine = game.get("mine").localToContent();
    const auto isGreyAfter = [&](TouchPhase phase, Point offset) {
        game.send(Touch{phase, mine + offset});
        return game.get<Image>("mine.picture").brightness < 0;
    };
    EXPECT_TRUE(isGreyAfter(TouchPhase::Began, {}));
    EXPECT_TRUE(isGreyAfter(TouchPhase::Moved, {5, 0}));
    EXPECT_FALSE(isGreyAfter(TouchPhase::Moved, {-90, 0}));
    EXPECT_FALSE(isGreyAfter(TouchPhase::Ended, {-90, 0}));
    // Starts beside the mine and ends on it, which must not count as a tap. The path check below
    // covers this drag and the release 90 points away before it.
    game.drag(mine + Point{-60, 40}, mine);
    EXPECT_EQ(scenes.currentPath(), HomeScreen::scenePath);

    // Starts on the mine and ends 33 points to the side, still on it, so the finger may wander a
    // little and the door opens all the same.
    game.drag(mine, mine + Point{33, 0});
    EXPECT_EQ(scenes.currentPath(), "Scenes.DepartmentofLabor");
}

TEST_F(Home, DisabledButtonsStaySoThroughARedrawButNotIntoTheNextVisit)
{
    startEverything();
    home().disableAllButtons();
    // The redraw is the point of the test: it must not bring the buttons back to life.
    home().updateUI();
    for (const char* door : {"mine", "tribe", "military", "cards", "shop", "league", "bundle"})
        game.tapAt(game.get(door).localToContent());
    EXPECT_EQ(scenes.currentPath(), HomeScreen::scenePath);
    // Checked besides the path, because a button that opens an overlay would leave the current
    // path as it was.
    EXPECT_EQ(scenes.overlayPath(), "");

    comeHome();
    game.tap("league");
    EXPECT_EQ(scenes.currentPath(), "Scenes.LeagueScene");
}

TEST_F(Home, SeasonsChooseTheBackground)
{
    const std::pair<bool*, const char*> seasons[] = {{&Constants.Is_Norouz, "Home/gv-home-bg-norouz.png"},
                                                     {&Constants.Is_Winter, "Home/GV-home-bg-winter.png"},
                                                     {&mainPlayer.fallBackground, "Home/GV-home-bg-fall.png"}};
    // The flags are not cleared between rows, so each row also tests precedence: winter wins over
    // Norouz, and fall wins over both.
    for (const auto& [flag, picture] : seasons) {
        *flag = true;
        // Leaving and dropping the hidden scenes makes the next visit choose its background anew.
        game.open("Scenes.Gallery");
        scenes.removeHidden();
        comeHome();
        EXPECT_EQ(pictureOf("background"), picture);
        // Is_Winter stays set after the second row, so the fish are missing in the fall row as
        // well.
        EXPECT_EQ(game.shows("fish"), !Constants.Is_Winter);
    }
}

TEST_F(Home, TheStackGrowsAsCardsGetReadyAndTheMailCountsTheUnread)
{
    EXPECT_EQ(game.get<Group>("availableCards").childCount(), 8);
    mainPlayer.cards = {{1, {.id = 1, .baseId = 100}}, {2, {.id = 2, .baseId = 100}}};
    // Card 2 has just been used and needs its rest, which leaves card 1 alone in the stack.
    mainPlayer.card(2)->setLastUsageDate(serverNow());
    home().updateUI();
    EXPECT_EQ(game.get<Group>("availableCards").childCount(), 1);
    game.skip(hour);
    // No redraw is asked for here; the screen has to notice the rested card by itself within a
    // second.
    game.advance(1000);
    EXPECT_EQ(game.get<Group>("availableCards").childCount(), 2);

    MessagePipe.unreadMessage = 7;
    // The signal alone must bring the new number to the screen, without updateUI().
    MessagePipe.message.emit();
    EXPECT_EQ(game.text("unread"), "7");
    // The unread count is still 7, but without a tribe it is not shown.
    mainPlayer.tribe.reset();
    home().updateUI();
    EXPECT_FALSE(game.shows("unread"));
}

TEST_F(Home, TheShopWigglesOnlyForAPlayerWithoutAHero)
{
    // True as soon as the shop is tilted at all, false if it has stayed straight for 1200
    // milliseconds.
    const auto wiggles = [&] { return game.advanceUntil([&] { return game.get("shop").rotation != 0; }, 1200); };
    EXPECT_FALSE(wiggles());
    mainPlayer.heroSet.clear();
    comeHome();
    EXPECT_TRUE(wiggles());
    // The player still has no hero; this setting alone ends the wiggling.
    mainPlayer.setSettingForKey(Setting::sawHeroTutorialOfShopScene, true);
    comeHome();
    game.advance(20);
    EXPECT_FALSE(wiggles());
}

TEST_F(Home, ReceivedCardsFlyOneAfterTheOtherWhileTheHudIsHidden)
{
    std::vector<int> ids;
    // Takes the last three ids of the player's cards, so the player must own at least three.
    for (auto card = mainPlayer.cards.rbegin(); ids.size() < 3; ++card)
        ids.push_back(card->first);
    // The -5 is not one of the ids taken from the player's cards; it must not upset the flights
    // around it.
    comeHome(HomeParams{.receivedCards = {ids[0], -5, ids[1], ids[2]}});
    const Ref<DisplayObject> last = game.get(concat("card", ids[2]));
    const double start = last->x;
    // After 1150 ms the first card is gone and the last has not moved; at 2000 ms the last is on
    // its way, and at 2150 ms it is gone and its Ref is empty.
    game.advance(1150);
    EXPECT_FALSE(game.shows(concat("card", ids[0])));
    EXPECT_EQ(last->x, start);
    game.advance(850);
    EXPECT_LT(last->x, start);
    game.advance(150);
    EXPECT_FALSE(last);

    EXPECT_FALSE(game.shows("levelButton"));
    comeHome();
    EXPECT_TRUE(game.shows("levelButton"));
}

// ---- Gold.

TEST_F(Home, CollectsGoldOnceHoweverOftenTheBubbleIsTapped)
{
    game.advance(500);
    const std::int64_t before = mainPlayer.gold;
    // The place is noted before the first tap, because the later taps must land there even when
    // the bubble is no longer there.
    const Point bubble = game.get("goldBubble").localToContent({0, -3});
    // Keeps the answer back until release(), so all three taps and the 2500 ms after them fall
    // within one pending collection.
    game.hold();
    for (int taps = 0; taps < 3; ++taps)
        game.tapAt(bubble);
    game.advance(2500);
    EXPECT_FALSE(game.shows("goldBubble"));
    // A second holder of the indicator. It must still show after the answer, so collecting may let
    // go of its own hold only.
    const auto othersBusiness = activityIndicator.hold();
    game.release();
    game.advance(300);

    EXPECT_EQ(game.requests(API_CollectGold).size(), 1u);
    EXPECT_EQ(mainPlayer.gold, game.account().gold);
    // The label groups its digits, so "+1,250" has to become "+1250" before it can match the plain
    // number.
    EXPECT_EQ(replaceAll(game.text("goldGain"), ",", ""), concat("+", mainPlayer.gold - before));
    EXPECT_TRUE(game.shows("coin"));
    EXPECT_TRUE(activityIndicator.isShowing());

    game.advance(3000);
    EXPECT_EQ(game.text("goldLabel"), concat(mainPlayer.gold / 1000, "K"));
    for (const char* gone : {"goldBubble", "goldHeap1", "goldGain", "coin"})
        EXPECT_FALSE(game.shows(gone)) << gone;
}

TEST_F(Home, AFailedCollectionSaysSoAndOffersTheGoldAgain)
{
    const std::int64_t before = mainPlayer.gold;
    // The collection must count as failed although the answer names an amount: if player_gold were
    // taken over, the player would be left with 1 gold.
    game.answer(API_CollectGold, Json{{"player_gold", 1}, {"last_gold_collect_at", 1}});
    game.tap("goldBubble");
    game.advance(1500);
    EXPECT_TRUE(game.shows("Collect Gold"));
    EXPECT_EQ(mainPlayer.gold, before);

    game.tap("OK");
    game.advance(500);
    // The scripted answer was used up by the first request, so this second try goes through.
    game.tap("goldBubble");
    game.advance(100);
    EXPECT_GT(mainPlayer.gold, before);
}

TEST_F(Home, BubbleAndHeapsShowWhatTheMineHolds)
{
    // The bubble needs 100 gold, and each full fifth of the storage adds a heap, up to five. With
    // a storage of 1,000, 199 gold shows none, 200 shows one and 3,000 still shows five.
    const auto storage = std::int64_t(mainPlayer.goldBuilding->benefitFromLevel());
    const std::tuple<std::int64_t, bool, int> cases[] = {
        {99, false, 0},         {100, true, 0},         {storage / 5 - 1, true, 0},
        {storage / 5, true, 1}, {storage * 3, true, 5}, {0, false, 0}};
    for (const auto& [gold, hasBubble, heaps] : cases) {
        letMineHold(gold);
        EXPECT_EQ(game.shows("goldBubble"), hasBubble) << gold;
        for (int heap = 1; heap <= 5; ++heap)
            EXPECT_EQ(game.shows(concat("goldHeap", heap)), heap <= heaps) << gold;
    }

    // The server has stopped collections for an hour.
    mainPlayer.goldCollectionAllowed = false;
    mainPlayer.goldCollectionAllowedAt = serverNow() + hour;
    letMineHold(storage);
    EXPECT_TRUE(game.shows("goldHeap5"));
    EXPECT_FALSE(game.shows("goldBubble"));
    // The flag stays false; it is the passing of goldCollectionAllowedAt that brings the bubble
    // back.
    game.skip(hour);
    game.advance(1000);
    EXPECT_TRUE(game.shows("goldBubble"));

    // With no cards at work the mine yields nothing, so heaps and bubble go at the next tick.
    mainPlayer.goldBuilding->assignedCards.clear();
    game.advance(1000);
    EXPECT_FALSE(game.shows("goldBubble") || game.shows("goldHeap1"));
}

TEST_F(Home, GoldCountsOrSparklesAndEachChangeFloatsOnce)
{
    // The amounts are cut, not rounded: a change of 484,567 floats as "+484K".
    mainPlayer.gold += 484'567;
    home().updateGold(false);
    EXPECT_EQ(game.text("goldLabel"), "1,234K");
    EXPECT_EQ(game.text("difference"), "+484K");
    game.advance(2000);
    // The change has floated once already, so a new visit must not show it again.
    comeHome();
    EXPECT_FALSE(game.shows("difference"));

    mainPlayer.gold = 500;
    // With true the label first keeps its old text and then rolls to the new amount, reaching 500
    // within two seconds.
    home().updateGold(true);
    EXPECT_EQ(game.text("goldLabel"), "1,234K");
    game.advance(2000);
    EXPECT_EQ(game.text("goldLabel"), "500");

    // Without rolling, the same call sets the label at once and sparks show the change instead.
    mainPlayer.rollingGold = false;
    mainPlayer.gold = 12'345'678;
    home().updateGold(true);
    EXPECT_EQ(game.text("goldLabel"), "12M");
    EXPECT_TRUE(game.advanceUntil([&] { return game.shows("spark"); }, 1000));
}

// ---- What runs out.

TEST_F(Home, AfterHoursAwayEverythingShowsTheServersClock)
{
    // The device is a day behind.
    serverClock.timeDelta = 24 * hour;
    // Comes after the clock is shifted, as it measures back from serverNow(). The mine starts
    // empty, so the bubble further down is earned in the half hour that follows.
    letMineHold(0);
    startEverything();
    // 1799 seconds are skipped and the last one is played, so the screen ticks once at exactly
    // half an hour. One hour of bonus leaves 30:00, two hours of bundle leave 01 : 30 : 00.
    game.skip(hour / 2 - 1);
    game.advance(1000);
    EXPECT_EQ(game.text("goldenHour"), "30:00");
    EXPECT_EQ(game.text("xpBoost.time"), "04:30:00");
    EXPECT_EQ(game.text("xpBoost.gain"), "400%");
    EXPECT_EQ(game.text("bundle.countdown"), "01 : 30 : 00");
    EXPECT_EQ(game.text("shop.countdown"), "00 : 30 : 00");
    EXPECT_EQ(game.text("shop.badge"), "30%");
    EXPECT_EQ(pictureOf("levelBar"), "Home/GV-home-golden-bar.png");
    EXPECT_TRUE(game.shows("goldBubble"));

    // Five and a half hours have now passed, which is longer than the longest item listed below.
    game.skip(5 * hour);
    game.advance(2500);
    for (const char* over : {"goldenHour", "xpBoost", "powerBoost", "bundle", "ladder", "shop.badge"})
        EXPECT_FALSE(game.shows(over)) << over;
    EXPECT_EQ(pictureOf("levelBar"), "Home/GV-home-bar.png");
    // The ended boosts and bonus must be gone from the player as well, not just from the screen.
    EXPECT_FALSE(mainPlayer.xpBoost || mainPlayer.powerBoost || mainPlayer.bonusEndTime);
}

TEST_F(Home, APowerBoostEndsOnAnyScreenAndGivesBackExactPowers)
{
    // Three seconds of the boost are left.
    mainPlayer.powerBoost = Boost{23, serverNow() - Constants.POWER_BOOST_TOTAL_TIME + 3};
    mainPlayer.cards[1] = {.id = 1, .baseId = 100};
    // Set while the boost runs, so 30 becomes 33. Afterwards it must be exactly 30 again, and the
    // 50 written directly to the other card must not be lowered.
    mainPlayer.card(1)->setPower(30);
    ASSERT_EQ(mainPlayer.card(1)->power, 33);
    // This one has come without the boost.
    mainPlayer.cards[2] = {.id = 2, .baseId = 100, .power = 50};

    // The boost has to end without the home screen in front.
    game.open("Scenes.Gallery");
    game.advance(4000);
    EXPECT_FALSE(mainPlayer.powerBoost);
    EXPECT_EQ(mainPlayer.card(1)->power, 30);
    EXPECT_EQ(mainPlayer.card(2)->power, 50);
}

TEST_F(Home, ThePowerBadgeMovesUpWhenTheXpBoostEnds)
{
    startEverything();
    const Point firstSlot = game.get("xpBoost").position();
    EXPECT_NE(game.get("powerBoost").position(), firstSlot);

    // A redraw at the very last second must end it too.
    mainPlayer.xpBoost->creationTime = serverNow() - Constants.XP_BOOST_TOTAL_TIME;
    home().updateUI();
    EXPECT_FALSE(mainPlayer.xpBoost);
    // The boost is gone from the player, but its badge stays until the next tick; only then does
    // the other badge move up.
    EXPECT_EQ(game.text("xpBoost.time"), "00:00");
    game.advance(1000);
    EXPECT_FALSE(game.shows("xpBoost"));
    EXPECT_EQ(game.get("powerBoost").position(), firstSlot);
}

TEST_F(Home, VisitsLeaveOneOfEachOfferAndNothingRunning)
{
    startEverything();
    comeHome();
    // Counted after one full visit, so two more visits that clean up after themselves must give
    // the same number.
    const int timers = stage.timerCount();
    comeHome();
    comeHome();
    for (const char* offer : {"bundle", "ladder", "chanceBox", "storeCompetition", "league", "xpBoost"})
        EXPECT_EQ(count(offer), 1) << offer;
    EXPECT_EQ(stage.timerCount(), timers);
    EXPECT_EQ(game.text("storeCompetition"), "1 d 3h");
    // With a rank the countdown is shown in a label of its own.
    MyketGameHub.MyketRank = 42;
    home().updateUI();
    EXPECT_EQ(game.text("storeCompetition.time"), "1 d 3h");

    // An end equal to the present second already counts as over.
    mainPlayer.bundles[1].endTime = Constants.StoreCompeition_Myket_EndTimestamp = serverNow();
    comeHome();
    EXPECT_FALSE(game.shows("bundle") || game.shows("storeCompetition"));
}

TEST_F(Home, TheChanceBoxShowsThePrizesAndThenRestsForADay)
{
    const Json prizes{{"1", {{"gold", 12'500}, {"nectar", 20}}}, {"2", {{"gold", 900}}}, {"3", {{"nectar", 7}}}};
    // The won prize is number 3. The other two are shown as missed, number 2 first and then number
    // 1.
    game.answer(API_TURN_THE_WHEEL, Json{{"gold", 4000}, {"nectar", 7}, {"won_prize_number", 3}, {"prizes", prizes}});
    game.tap("chanceBox");
    game.advance(300);
    EXPECT_TRUE(game.shows("Feeling lucky? Open the chance box for 7,500 gold?"));
    game.tap("Yes");
    game.advance(1200);
    game.tap("blueBox");
    game.advance(600);
    EXPECT_EQ(game.text("won"), "7 Nectar");
    EXPECT_EQ(game.text("firstMissed"), "900 Gold");
    EXPECT_EQ(game.text("secondMissed"), "12,500 Gold \n 20 Nectar");

    game.tap("claim");
    game.advance(500);
    // The 4,000 comes from the scripted answer and replaces the player's old amount.
    EXPECT_EQ(game.text("goldLabel"), "4,000");
    comeHome();
    EXPECT_TRUE(game.text("chanceBox.countdown").starts_with("23 : 59"));
}

TEST_F(Home, OnlyOneRefusalOfTheChanceBoxLeadsToTheSubscription)
{
    // The harmless code comes first, because the overlay that 261 opens would still be there for
    // the second row.
    for (const auto& [code, overlay] : {std::pair{100, ""}, {261, "Scenes.VasSubscriptionOverlay"}}) {
        game.answer(API_TURN_THE_WHEEL, standin::Refusal{code});
        for (const char* button : {"chanceBox", "Yes", "OK"}) {
            game.tap(button);
            game.advance(600);
        }
        EXPECT_EQ(scenes.overlayPath(), overlay);
        // A refusal must let go of the indicator too.
        EXPECT_FALSE(activityIndicator.isShowing());
    }
}

// ---- The HUD.

TEST_F(Home, TheLeagueTakesTheRanksPlace)
{
    EXPECT_FALSE(game.shows("rank"));
    EXPECT_EQ(game.text("league"), "7");
    EXPECT_GT(game.get("tribeRank").y, game.get("league").y);

    // A league of 0 means none, so the rank shows instead. The tribe's rank changes sides with it:
    // it sits below the league but above the player's rank.
    mainPlayer.leagueId = 0;
    mainPlayer.rank = 1234;
    home().updateUI();
    EXPECT_FALSE(game.shows("league"));
    EXPECT_EQ(game.text("rank"), "1234");
    EXPECT_LT(game.get("tribeRank").y, game.get("rank").y);

    home().animateRankUp();
    game.advance(300);
    EXPECT_TRUE(game.shows("rankUp"));
    game.advance(700);
    EXPECT_FALSE(game.shows("rankUp"));
}

TEST_F(Home, TheRightBarIgnoresTapsWhileItSlides)
{
    const Point button = game.get("openButton").localToContent();
    game.tapAt(button);
    // If this second tap counted, the bar would close again and the settings button could not be
    // tapped.
    game.tapAt(button);
    game.advance(400);
    game.tap("settings");
    EXPECT_EQ(scenes.overlayPath(), "Scenes.SettingsOverlay");

    scenes.hideOverlay();
    game.tapAt(button);
    game.advance(400);
    EXPECT_FALSE(game.shows("settings"));
}

TEST_F(Home, OffersAnUpdateOnlyToANewerVersion)
{
    // Neither an empty version nor the app's own one is offered. The newer one comes last, so its
    // button is still there for the tap below.
    for (const auto& [newest, isOffered] :
         {std::pair{"", false}, {"1.9", false}, {Build::appVersion, false}, {"100.0", true}}) {
        mainPlayer.latestAppVersionForNotice = newest;
        home().updateUI();
        EXPECT_EQ(game.shows("updateApp"), isOffered) << newest;
    }
    game.tap("updateApp");
    EXPECT_EQ(phone.openedURLs, std::vector{Constants.Path_AppLinkInStore});
}

// A plain TEST, because every device needs a game of its own in place of the one that the fixture
// would make.
TEST(HomeLayout, NothingHidesAnythingElseOnAnyScreen)
{
    for (const Device& device : {Device{.screen{1136, 640}}, Device{.screen{960, 640}}, Device{.screen{1024, 640}},
                                 Device{.model = "iPad", .screen{1024, 768}}}) {
        TestGame game({.scene = HomeScreen::scenePath, .language = "fa", .device = device});
        // High levels give the buildings their later parts, and with every offer running the
        // screen is at its fullest.
        mainPlayer.goldBuilding->level = 8;
        mainPlayer.tribe->buildings = {.defense{.level = 31}, .offense{.level = 31}, .mainhall{.level = 10}};
        startEverything();
        game.advance(600);

        const Rect screen{0, 0, stage.width(), stage.height()};
        std::vector<std::pair<const char*, Rect>> placed;
        for (const char* name : {"military.picture", "battle", "tribe.picture", "mine.picture", "quest", "cards",
                                 "shop", "mail", "levelButton", "xpBoost", "powerBoost", "updateApp", "openButton",
                                 "chanceBox", "storeCompetition", "league", "tribeRank", "bundle", "ladder"}) {
            // Pictures have transparent corners.
            const Rect box = game.get(name).contentBounds().grown(-2);
            // Two opposite corners on the screen are enough to put the whole box on it.
            EXPECT_TRUE(screen.contains({box.left(), box.top()}) && screen.contains({box.right(), box.bottom()}))
                << name;
            // Each box is compared with those placed before it and added only afterwards, so every
            // pair is checked once and no box meets itself.
            for (const auto& [other, taken] : placed)
                EXPECT_TRUE(box.overlap(taken).isEmpty()) << name << " and " << other << " at " << stage.width();
            placed.emplace_back(name, box);
        }
    }
}

// ---- Banners.

TEST_F(Home, DrawsABannerAtMostEveryFourHours)
{
    const auto drawsAfter = [&](Seconds pause) {
        mainPlayer.setSettingForKey(Setting::lastNotification, platform.wallClock() - pause);
        comeHome();
        // Reads the settings back from storage, so a draw counts only if its time was really
        // saved. As the pause is never zero, a time equal to the present one can only come from a
        // new draw.
        mainPlayer.loadSettings();
        return mainPlayer.settings[Setting::lastNotification].int64() == platform.wallClock();
    };
    mainPlayer.saveSetting(Setting::lastNotification, 1);
    // Exactly four hours are not enough; one second more is.
    EXPECT_FALSE(drawsAfter(4 * hour));
    EXPECT_TRUE(drawsAfter(4 * hour + 1));
}

TEST_F(Home, BannersSuitThePlayer)
{
    // Draw 6 posts at level 7 and draw 11 at level 4, both without an email. Draws 9 and 19 are
    // refused one level below those, and at those levels once the player has an email.
    const std::tuple<int, int, bool, bool> cases[] = {
        {6, 7, false, true},  {9, 6, false, false},  {9, 7, true, false},  {10, 7, false, false},
        {11, 4, false, true}, {19, 3, false, false}, {19, 4, true, false}, {20, 7, false, false}};
    for (const auto& [draw, level, hasEmail, isPosted] : cases) {
        mainPlayer.level = level;
        mainPlayer.setSettingForKey(Setting::hasEmail, hasEmail);
        EXPECT_EQ(postsBanner(draw), isPosted) << draw << " at level " << level;
    }

    ASSERT_TRUE(postsBanner(3));
    game.tap("Facebook");
    EXPECT_TRUE(mainPlayer.settings[Setting::perFormFB].boolean());
    EXPECT_EQ(phone.openedURLs, std::vector<std::string>{Constants.APP_FacebookPage});
}

TEST_F(Home, SuggestsTheDearestPackThatThePlayerCanAfford)
{
    // Exactly 15,000 gold still suggests the Red Pack and one more the Silver Pack, so the bounds
    // are strict. A null name means that no banner may come at all.
    const std::pair<std::int64_t, const char*> cases[] = {
        {6'500, nullptr}, {15'000, "Red Pack"}, {15'001, "Silver Pack"}, {900'000'000, "Black Pack"}};
    for (const auto& [gold, pack] : cases) {
        mainPlayer.gold = gold;
        EXPECT_EQ(postsBanner(1), pack != nullptr) << gold;
        if (pack) {
            EXPECT_TRUE(game.shows(Language.localizedString("You can buy item", {{"name", Language[pack]}}))) << gold;
        }
    }
}
