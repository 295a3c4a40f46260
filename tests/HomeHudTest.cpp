/*
 * Checks what stands around the buildings on the home screen: the rank badges, the sliding right
 * bar, the update button and the room between them. The Home fixture supplies a running game. Most
 * tests change mainPlayer directly and then call updateUI, since the screen is read only after a
 * redraw. The layout test builds a game of its own for each device instead.
 */
#include "core/CommonScenes.h"
#include "platform/Phone.h"
#include "tests/Home.h"

TEST_F(Home, TheLeagueTakesTheRanksPlace)
{
    EXPECT_FALSE(game.shows("rank"));
    EXPECT_EQ(game.text("league"), toText(mainPlayer.leagueRank));
    // The tribe's rank lies on one side of the league's badge and on the other side of the plain
    // rank, so this comparison and the last one point opposite ways.
    EXPECT_GT(game.get("tribeRank").y, game.get("league").y);

    // A leagueId of 0 means no league, and then the plain rank is shown.
    mainPlayer.leagueId = 0;
    mainPlayer.rank = 1234;
    home().updateUI();
    EXPECT_FALSE(game.shows("league"));
    EXPECT_EQ(game.text("rank"), "1234");
    EXPECT_LT(game.get("tribeRank").y, game.get("rank").y);
}

TEST_F(Home, TheRankUpArrowRisesFromThePlayersOwnBadgeAndOutlastsARedraw)
{
    home().animateRankUp();
    game.advance(100);
    EXPECT_EQ(game.get("rankUp").localToContent(), game.get("league").localToContent());
    home().updateUI();
    // The arrow must still be there 300 ms after its start, with a redraw at 100 ms, and be gone
    // at 1000 ms.
    game.advance(200);
    EXPECT_TRUE(game.shows("rankUp"));
    game.advance(700);
    EXPECT_FALSE(game.shows("rankUp"));
}

TEST_F(Home, TheRightBarIgnoresTapsWhileItSlides)
{
    const Point button = game.get("openButton").localToContent();
    game.tapAt(button);
    // The bar is still sliding here. If this tap counted, it would close the bar again and
    // "settings" could not be pressed.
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
    for (const auto& [newest, isOffered] :
         {std::pair{"", false}, {"1.9", false}, {Build::appVersion, false}, {"100.0", true}}) {
        // The newest version goes last, so the button is still there for the tap after the loop.
        mainPlayer.latestAppVersionForNotice = newest;
        home().updateUI();
        EXPECT_EQ(game.shows("updateApp"), isOffered) << newest;
    }
    game.tap("updateApp");
    EXPECT_EQ(phone.openedURLs, std::vector{Constants.Path_AppLinkInStore});

    Constants.Path_AppLinkInStore.clear();
    home().updateUI();
    EXPECT_FALSE(game.shows("updateApp")) << "there is no page that it could lead to";
}

TEST(HomeLayout, NothingHidesAnythingElseOnAnyScreen)
{
    for (const Device& device : {Device{.screen{1136, 640}}, Device{.screen{960, 640}}, Device{.screen{1024, 640}},
                                 Device{.model = "iPad", .screen{1024, 768}}}) {
        TestGame game({.scene = HomeParams::scenePath, .language = "fa", .device = device});
        mainPlayer.goldBuilding->level = 8;
        mainPlayer.tribe->buildings = {.defense{.level = 31}, .offense{.level = 31}, .mainhall{.level = 10}};
        startEverything();
        game.advance(600);

        const Rect screen{0, 0, stage.width(), stage.height()};
        std::vector<std::pair<const char*, Rect>> placed;
        for (const char* name : {"military.picture",
                                 "battle",
                                 "tribe.picture",
                                 "mine.picture",
                                 "quest",
                                 "cards",
                                 "shop",
                                 "mail",
                                 "levelButton",
                                 "xpBoost",
                                 "powerBoost",
                                 "updateApp",
                                 "openButton",
                                 "freeGold.chest",
                                 "chanceBox",
                                 "storeCompetition",
                                 "league",
                                 "tribeRank",
                                 "bundle",
                                 "ladder"}) {
            // Pictures have transparent corners.
            const Rect box = game.get(name).contentBounds().grown(-2);
            EXPECT_TRUE(screen.contains({box.left(), box.top()}) && screen.contains({box.right(), box.bottom()}))
                << name;
            // Comparing only with the boxes already placed tests each pair once: 20 names make 190
            // pairs.
            for (const auto& [other, taken] : placed)
                EXPECT_TRUE(box.overlap(taken).isEmpty()) << name << " and " << other << " at " << stage.width();
            placed.emplace_back(name, box);
        }
    }
}
