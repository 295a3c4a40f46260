/*
 * Checks the village part of the home screen: where its doors lead, how buildings and backgrounds
 * are chosen, and what moves on it. Each test takes the Home fixture, changes mainPlayer or
 * another shared global, and has the screen catch up by updateUI(), a new visit or a signal. The
 * results are read from display objects found by name, so those names are what ties the tests to
 * the screen. Time passes through game.advance and game.skip, and later steps count on the state
 * that earlier ones left.
 */
#include "core/CommonScenes.h"
#include "features/battle/QuestManager.h"
#include "features/chat/MessagePipe.h"
#include "features/home/BuildingView.h"
#include "model/Settings.h"
#include "tests/Home.h"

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
        // Each tap ends on another screen, so the next door can be tried only after coming back.
        comeHome();
        game.tap(door);
        EXPECT_EQ(scenes.currentPath(), path) << door;
        // Some screens are busy until the server has answered.
        game.advance(300);
    }

    comeHome();
    // Far beyond the last quest; the assertion below confirms it, since the same button leads to
    // the world map until then.
    mainPlayer.totalQuests = 100'000;
    ASSERT_TRUE(QuestManager::isFinishedQuestMap());
    game.tap("quest");
    EXPECT_EQ(scenes.currentPath(), "Scenes.ChooseDeck");

    comeHome();
    game.pressBack();
    EXPECT_TRUE(platform.wantsExit);
}

TEST_F(Home, BuildingsAndTitlesFollowThePlayersLevel)
{
    const std::string site = underConstructionPicture;
    // An empty tribeId means no tribe, which is not the same as id 0: at level 6 the former leaves
    // the fort a building site, while the latter shows the first fort picture.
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
    // Shows that the mine's picture needs no gold building, just level 5.
    mainPlayer.goldBuilding.reset();
    mainPlayer.durableBuildingsName = false;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.level);
        mainPlayer.level = each.level;
        // Needed for the row without an id, which follows one that has set a tribe.
        mainPlayer.tribe.reset();
        if (each.tribeId)
            mainPlayer.tribe = Tribe{.id = *each.tribeId,
                                     .buildings = {.defense{BuildingType::defensive, 3},
                                                   .offense{BuildingType::offensive, 4},
                                                   .mainhall{BuildingType::mainhall, 11}}};
        home().updateUI();
        EXPECT_EQ(pictureOf("mine.picture"), each.mine);
        EXPECT_EQ(pictureOf("tribe.picture"), each.tribe);
        EXPECT_EQ(pictureOf("military.picture"), each.military);
        EXPECT_EQ(game.shows("battle"), each.hasBattle);
        EXPECT_EQ(game.shows("battleSign"), !each.hasBattle);
        EXPECT_EQ(game.shows("Cards"), each.hasTitles);
        EXPECT_EQ(game.shows("Battle"), each.hasTitles && each.hasBattle);
    }

    // The titles now end at level 6 rather than 4, so at level 5 the mine is open and still has
    // its title.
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
    // Level 7 and level 8 explain the closed fort differently, and the player has no tribe in
    // either case.
    mainPlayer.tribe.reset();
    for (const auto& [level, building, words] : cases) {
        mainPlayer.level = level;
        home().updateUI();
        game.tap(building);
        game.advance(2000);
        EXPECT_NE(game.text("Tutorial Dialog -1").find(words), std::string::npos) << building;
        // Sends the mentor away before the next building is tapped.
        game.tapAt(stage.centre());
        game.advance(2000);
    }
    // None of the five taps may have opened a screen. After that, level 8 without a tribe makes
    // the tribe's door lead to the finder.
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);
    game.tap("tribe");
    EXPECT_EQ(scenes.currentPath(), "Scenes.TribeFinderScene");
}

TEST_F(Home, TheMineKeepsItsPartsAsItGrowsAndLosesThemWhenItShrinks)
{
    auto& mine = game.get<BuildingView>("mine");
    const auto parts = [&] {
        return std::array{count("torch", "mine"), count("Chimney1", "mine"), count("Ring", "mine"),
                          count("mine.picture", "mine")};
    };
    mine.refresh(0);
    // The number to return to: at the end the mine is locked again, and any timer above this count
    // belongs to a part that no longer exists.
    const int timersWhileLocked = stage.timerCount();
    mine.refresh(3);
    EXPECT_EQ(parts(), (std::array{2, 2, 0, 1}));

    // Held across two refreshes to tell a kept chimney from a rebuilt one; a rebuilt one would
    // give the same count but leave this Ref empty.
    const Ref<DisplayObject> chimney = game.get("Chimney1");
    mine.refresh(4);
    mine.refresh(8);
    EXPECT_EQ(parts(), (std::array{2, 2, 1, 1}));
    EXPECT_TRUE(chimney);

    // Shrinking takes away just what the lower level lacks: chimneys and ring go, both torches
    // stay.
    mine.refresh(2);
    EXPECT_EQ(parts(), (std::array{2, 0, 0, 1}));
    mine.refresh(0);
    EXPECT_EQ(stage.timerCount(), timersWhileLocked);
}

TEST_F(Home, TheFortGainsItsPartsByLevel)
{
    // Not every column moves with the picture: from level 10 to 11 the torches double while blades
    // and spear stay the same.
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
        // For a fort without a spear this asks for Spear1 and expects none, as there is no Spear0
        // to look for.
        EXPECT_EQ(count(concat("Spear", std::max(1, each.spear))), each.spear > 0);
    }
}

TEST_F(Home, ABuildingIsGreyUnderTheFingerAndOpensOnlyIfLetGoOnIt)
{
    const Point mine = game.get("mine").localToContent();
    // Sends one phase of a touch and reports whether the picture is darkened right after it.
    const auto isGreyAfter = [&](TouchPhase phase, Point offset) {
        game.send(Touch{phase, mine + offset});
        return game.get<Image>("mine.picture").brightness < 0;
    };
    EXPECT_TRUE(isGreyAfter(TouchPhase::Began, {}));
    EXPECT_TRUE(isGreyAfter(TouchPhase::Moved, {5, 0}));
    EXPECT_FALSE(isGreyAfter(TouchPhase::Moved, {-90, 0}));
    EXPECT_FALSE(isGreyAfter(TouchPhase::Ended, {-90, 0}));
    // A finger that slides onto the mine from outside must not open it, whereas the drag below,
    // which begins and ends on it, must.
    game.drag(mine + Point{-60, 40}, mine);
    EXPECT_EQ(scenes.currentPath(), HomeParams::scenePath);

    game.drag(mine, mine + Point{33, 0});
    EXPECT_EQ(scenes.currentPath(), "Scenes.DepartmentofLabor");
}

TEST_F(Home, SeasonsChooseTheBackground)
{
    const std::pair<bool*, const char*> seasons[] = {{&Constants.Is_Norouz, "Home/gv-home-bg-norouz.png"},
                                                     {&Constants.Is_Winter, "Home/GV-home-bg-winter.png"},
                                                     {&mainPlayer.fallBackground, "Home/GV-home-bg-fall.png"}};
    // Without a season there are no fish; each of the three seasons brings them.
    EXPECT_FALSE(game.shows("fish"));
    // Earlier flags stay set, so the third row has all three on and fall must still win.
    for (const auto& [flag, picture] : seasons) {
        *flag = true;
        game.open("Scenes.Gallery");
        // Keeps the next visit from reusing a background chosen before the flag was set.
        scenes.removeHidden();
        comeHome();
        EXPECT_EQ(pictureOf("background"), picture);
        EXPECT_TRUE(game.shows("fish"));
    }
}

TEST_F(Home, TheStackGrowsAsCardsGetReadyAndTheMailCountsTheUnread)
{
    EXPECT_EQ(game.get<Group>("availableCards").childCount(), 8);
    mainPlayer.cards = {{1, {.id = 1, .baseId = 100}}, {2, {.id = 2, .baseId = 100}}};
    // A card used this very second is not ready, so one of the two is left out until the hour has
    // passed.
    mainPlayer.card(2)->setLastUsageDate(serverNow());
    home().updateUI();
    EXPECT_EQ(game.get<Group>("availableCards").childCount(), 1);
    game.skip(hour);
    // The stack must grow on the screen's own tick, as nobody calls updateUI() here.
    game.advance(1000);
    EXPECT_EQ(game.get<Group>("availableCards").childCount(), 2);

    MessagePipe.unreadMessage = 7;
    // The number alone changes nothing on the screen; this signal makes the mail read it.
    MessagePipe.unreadChanged.emit();
    EXPECT_EQ(game.text("unread"), "7");
    mainPlayer.tribe.reset();
    home().updateUI();
    EXPECT_FALSE(game.shows("unread"));
}

TEST_F(Home, TheShopWigglesOnlyForAPlayerWithoutAHero)
{
    // Any tilt within 1200 milliseconds counts as a wiggle.
    const auto wiggles = [&] { return game.advanceUntil([&] { return game.get("shop").rotation != 0; }, 1200); };
    EXPECT_FALSE(wiggles());
    mainPlayer.heroSet.clear();
    comeHome();
    EXPECT_TRUE(wiggles());
    // Having seen the shop's tutorial is enough to stop the wiggle, even though the hero set is
    // still empty.
    settings.setSettingForKey(Setting::sawHeroTutorialOfShopScene, true);
    comeHome();
    game.advance(20);
    EXPECT_FALSE(wiggles());
}

TEST_F(Home, ReceivedCardsFlyOneAfterTheOtherWhileTheHudIsHidden)
{
    std::vector<int> ids;
    // Walks from the back of the player's cards and needs three of them to be there.
    for (auto card = mainPlayer.cards.rbegin(); ids.size() < 3; ++card)
        ids.push_back(card->first);
    comeHome(HomeParams{.receivedCards = {ids[0], -5, ids[1], ids[2]}});
    // Empties itself when the card is taken away, which is how the end of the last flight is
    // noticed.
    const Ref<DisplayObject> last = game.get(concat("card", ids[2]));
    const double start = last->x;
    game.advance(1150);
    EXPECT_FALSE(game.shows(concat("card", ids[0])));
    EXPECT_EQ(last->x, start);
    game.advance(850);
    EXPECT_LT(last->x, start);
    game.advance(150);
    EXPECT_FALSE(last);

    // The HUD stays hidden after the last card has landed; a visit without received cards brings
    // it back.
    EXPECT_FALSE(game.shows("levelButton"));
    comeHome();
    EXPECT_TRUE(game.shows("levelButton"));
}
