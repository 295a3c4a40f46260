/*
 * Checks the walkers that the village sends along its routes, how a touch squashes them, and the
 * mascots shown elsewhere. The fixture first stops the village's own walks, so a test decides with
 * sendOn or runRandomSequence who is about, then moves the game's clock and looks walkers up by
 * name. The number of squashes is a shared statistic, so tests compare it with a value taken
 * beforehand or set it themselves.
 */
#include "features/home/Village.h"
#include "features/rewards/RizazoModel.h"
#include "model/AchievementManager.h"
#include "tests/Home.h"
#include "ui/AudioManager.h"

namespace {

// The village without anybody in it.
class Rizazos : public Home {
protected:
    // Without this the walks that the village starts by itself would upset the counts and the
    // lookups by name.
    Rizazos() { walks.cancelAllSequences(); }

    // The lookup is by name only, so with several walkers about it need not be the one just sent.
    // The reference must not be used once the walker is gone; hold a Ref where he may leave.
    RizazoModel& sendOn(int route)
    {
        walks.runSequence(route);
        return game.get<RizazoModel>("rizazo");
    }

    static std::int64_t squashes() { return AchievementManager.statistics()["numberOfsquashedRizazo"].int64(); }

    // The cast to a reference throws if the parent of "quest" is not the village, so a changed
    // layout shows up at once.
    RizazoWalks& walks = dynamic_cast<Village&>(*game.get("quest").parent()).walks;
};

} // namespace

TEST_F(Rizazos, EveryRouteTakesItsTimeAndLeavesTheBuildingsWithinReach)
{
    // With the second of shrinking away. Routes 6 and 9 have no end.
    constexpr int times[] = {8800, 9000,   11'300, 13'500, 21'300, 0,      10'400, 12'000,
                             0,    19'000, 18'400, 10'000, 9000,   18'000, 18'000};
    for (int route = 1; route <= rizazoRouteCount; ++route) {
        const Ref walker = sendOn(route);
        const int time = times[route - 1];
        // For route 1 with 8800 ms this makes 87 steps, the last ending at 8700 with the walker
        // still there; the 150 ms after the loop bring it to 8850, when he must be gone. An
        // endless route is watched for 24,900 ms instead.
        for (int passed = 0; passed < (time > 0 ? time : 25'000) - 100; passed += 100) {
            game.advance(100);
            ASSERT_TRUE(walker) << route << " at " << passed;
            for (const char* door : {"military", "battle", "tribe", "mine", "quest", "cards", "shop", "mail"})
                ASSERT_NE(TestGame::takerAt(game.get(door).contentBounds().centre()), walker.get())
                    << route << " covers " << door << " at " << passed;
        }
        game.advance(150);
        EXPECT_EQ(bool(walker), time == 0) << route;
        // Clears away those who would stay for ever, so that the next sendOn finds its own walker.
        walker.remove();
    }
}

TEST_F(Rizazos, OneWhoStaysPacesToAndFroFacingHisWay)
{
    const RizazoModel& guard = sendOn(6);
    const double post = guard.x;
    // Lands in the middle of a walk. A pass of the loop takes 5000 ms, a whole walk and rest, so
    // each pass begins in the middle of the next walk.
    game.advance(10'500);
    for (const double goal : {post - 20, post, post - 20}) {
        EXPECT_EQ(guard.view->sequence(), "sideMove");
        // A negative scale turns him round, which must happen exactly when his goal lies to the
        // left of the post.
        EXPECT_EQ(guard.view->xScale < 0, goal < post);
        game.advance(4000);
        EXPECT_EQ(guard.view->sequence(), "frontMove");
        EXPECT_DOUBLE_EQ(guard.x, goal);
        game.advance(1000);
    }
}

TEST_F(Rizazos, NoRouteIsTakenTwiceAndASquashFreesOne)
{
    const Point post = sendOn(6).localToContent();
    // Route 6 is taken already, so 14 of the 20 calls find a free route and the other six must do
    // nothing.
    for (int walk = 0; walk < 20; ++walk)
        walks.runRandomSequence();
    EXPECT_EQ(count("rizazo"), 15);

    game.advance(100);
    game.tapAt(post);
    EXPECT_EQ(count("rizazo"), 14);
    walks.runRandomSequence();
    // With 14 routes in use only route 6 is free, so the random choice is forced and its starting
    // point is known.
    EXPECT_EQ(game.get("rizazo").localToContent(), post);
}

TEST_F(Rizazos, ASlidingFingerSquashesOneWhoseSplatOutlastsTheVisit)
{
    AudioManager.effectsEnabled = false;
    const std::int64_t before = squashes();
    const Point post = sendOn(6).localToContent();
    game.advance(400);
    // The finger goes down and up 30 points to either side of him, so only passing over him can
    // count.
    game.drag(post - Point{30, 0}, post + Point{30, 0});
    EXPECT_FALSE(game.shows("rizazo"));
    EXPECT_EQ(squashes(), before + 1);
    // Expected although the effects were turned off at the start of the test.
    EXPECT_EQ(std::ranges::count(game.sounds(), "Animations/splat.wav"), 1);

    game.open("Scenes.Gallery");
    game.advance(3500);
    // The splat outlives the scene it happened in: still there after 3500 ms in the gallery, gone
    // at 4400.
    EXPECT_TRUE(game.shows("splat"));
    game.advance(900);
    EXPECT_FALSE(game.shows("splat"));
}

TEST_F(Rizazos, TheSquashThatPassesAMarkIsReportedForTheMedal)
{
    // One below the mark, so a single squash makes 550 and earns the medal.
    AchievementManager.setAchievementForKey("numberOfsquashedRizazo", 549);
    sendOn(6);
    game.advance(400);
    game.tap("rizazo");
    game.advance(500);
    EXPECT_EQ(std::ranges::count(mainPlayer.medals, MedalId::RizazoSlayer, &Medal::id), 1);
}

TEST_F(Rizazos, AMascotSplatsInItsOwnSizeAndColourAndCountsForNothing)
{
    Constants.Is_Norouz = true;
    const std::int64_t before = squashes();
    stage.overlayLayer.add<RizazoModel>(stage.centre(), {.isLoading = true, .colorNumber = 4, .scale = 0.5});
    game.tap("rizazo");
    // Colour number 4 takes the picture numbered 5.
    EXPECT_EQ(pictureOf("splat"), "Animations/GV-splat5.png");
    EXPECT_DOUBLE_EQ(game.get("splat").bounds().width, 25 * 1.25);
    EXPECT_EQ(squashes(), before);
}

TEST_F(Rizazos, TheyWalkOnlyWhileTheVillageIsShownAndNotForTheFirstLesson)
{
    comeHome();
    const int atFirst = count("rizazo");
    EXPECT_TRUE(atFirst >= 1 && atFirst <= 3) << atFirst;
    // The shortest route takes 8800 ms, longer than this wait, so the one who joins adds to the
    // count and does not replace another.
    game.advance(6300);
    EXPECT_EQ(count("rizazo"), atFirst + 1);

    comeHome(HomeParams{.tutorial = "first show"});
    game.advance(7000);
    EXPECT_EQ(count("rizazo"), 0);
}

TEST_F(Rizazos, ThreeTakeTurnsOnTheChanceBoxAndNoneIsSquashedThere)
{
    std::vector<const DisplayObject*> turns;
    // Four looks for three mascots: the fourth must show the first one again. They are told apart
    // by address, so each has to be the same object on its next turn.
    for (int second = 0; second < 4; ++second) {
        EXPECT_EQ(count("chanceBox.mascot"), 1);
        turns.push_back(game.find("chanceBox.mascot"));
        game.advance(1020);
    }
    EXPECT_EQ(std::set(turns.begin(), turns.end()).size(), 3);
    EXPECT_EQ(turns.front(), turns.back());

    // Here a touch on the mascot has to reach the box beneath, which opens its question, and
    // leaves no splat.
    game.tapAt(game.get("chanceBox.mascot").localToContent({0, -12}));
    game.advance(300);
    EXPECT_TRUE(game.shows("Yes"));
    EXPECT_FALSE(game.shows("splat"));
}
