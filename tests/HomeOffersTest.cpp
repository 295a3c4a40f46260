/*
 * Follows the offers, boosts and countdowns of the home screen to their end, and then the chance
 * box with its answers from the server. Times are measured on the server's clock: a test either
 * skips hours or sets a start so that little is left, then advances a moment to let the timers
 * notice. The chance box tests prepare the server's answer first and then press through the
 * dialogs.
 */
#include "features/rankings/MyketGameHub.h"
#include "features/rewards/RewardEndpoints.h"
#include "server/Account.h"
#include "tests/Home.h"
#include "tests/Launch.h"
#include "ui/ActivityIndicatorView.h"

TEST_F(Home, AfterHoursAwayEverythingShowsTheServersClock)
{
    // The device is a day behind.
    serverClock.timeDelta = 24 * hour;
    letMineHold(0);
    startEverything();
    // Skipping one second less than half an hour and then playing that second lets the timers tick
    // exactly on the half hour. The bundle thus goes from two hours to 01 : 30 : 00.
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

    game.skip(5 * hour);
    game.advance(2500);
    for (const char* over : {"goldenHour", "xpBoost", "powerBoost", "bundle", "ladder", "shop.badge"})
        EXPECT_FALSE(game.shows(over)) << over;
    EXPECT_EQ(pictureOf("levelBar"), "Home/GV-home-bar.png");
    // Hiding the badges is not enough. The boosts and the bonus must also be gone from the
    // player's data, or they would go on counting.
    EXPECT_FALSE(mainPlayer.xpBoost || mainPlayer.powerBoost || mainPlayer.bonusEndTime);
}

TEST_F(Home, APowerBoostEndsOnAnyScreenAndGivesBackExactPowers)
{
    // Created so long ago that three seconds are left, which the 4000 ms on the other screen
    // outlast.
    mainPlayer.powerBoost = Boost{23, serverNow() - Constants.POWER_BOOST_TOTAL_TIME + 3};
    mainPlayer.cards[1] = {.id = 1, .baseId = 100};
    // setPower adds the boost, so 30 becomes 33, and the end must give back exactly 30. The second
    // card's 50 is written past setPower and so has nothing to give back.
    mainPlayer.card(1)->setPower(30);
    ASSERT_EQ(mainPlayer.card(1)->power, 33);
    // This one has come without the boost.
    mainPlayer.cards[2] = {.id = 2, .baseId = 100, .power = 50};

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
    // The redraw ends the boost but leaves its badge at zero. Only the next tick takes it away and
    // moves the other badge up.
    EXPECT_EQ(game.text("xpBoost.time"), "00:00");
    game.advance(1000);
    EXPECT_FALSE(game.shows("xpBoost"));
    EXPECT_EQ(game.get("powerBoost").position(), firstSlot);
}

TEST_F(Home, VisitsLeaveOneOfEachOfferAndNothingRunning)
{
    startEverything();
    // The same creatures walk each time.
    const auto visit = [this] {
        dice = Random(1);
        comeHome();
    };
    visit();
    // Counted after a first visit. If a visit left a timer running, two more visits would raise
    // the number.
    const int timers = stage.timerCount();
    visit();
    visit();
    for (const char* offer : {"bundle", "ladder", "chanceBox", "storeCompetition", "league", "xpBoost"})
        EXPECT_EQ(count(offer), 1) << offer;
    EXPECT_EQ(stage.timerCount(), timers);

    // An offer that ends at this very second counts as over.
    mainPlayer.bundles[1].endTime = Constants.StoreCompeition_Myket_EndTimestamp = serverNow();
    comeHome();
    EXPECT_FALSE(game.shows("bundle") || game.shows("storeCompetition"));
}

TEST_F(Home, TheStoresLeagueCountsDownAndGoesWithoutARedraw)
{
    startEverything();
    EXPECT_TRUE(game.shows("1 d 3h"));
    // While no rank is known, the badge itself shows the time. Once there is one, the rank takes
    // that place and the time gets its own label.
    EXPECT_FALSE(game.shows("storeCompetition.time"));

    MyketGameHub.MyketRank = 42;
    game.skip(hour / 2);
    game.advance(1000);
    EXPECT_TRUE(game.shows("42"));
    EXPECT_EQ(game.text("storeCompetition.time"), "1 d 2h");

    game.skip(27 * hour);
    game.advance(1000);
    EXPECT_FALSE(game.shows("storeCompetition"));
}

TEST_F(Home, TheChanceBoxShowsThePrizesAndThenRestsForADay)
{
    const Json prizes{{"1", {{"gold", 12'500}, {"nectar", 20}}}, {"2", {{"gold", 900}}}, {"3", {{"nectar", 7}}}};
    // The answer carries the new total of 4000 gold, not a gain. Prize 3 is won whichever box is
    // pressed, and the other two are shown as missed.
    game.answer(API_TURN_THE_WHEEL, Json{{"gold", 4000}, {"nectar", 7}, {"won_prize_number", 3}, {"prizes", prizes}});
    game.tap("chanceBox");
    game.advance(300);
    EXPECT_TRUE(game.shows("Feeling lucky? Opening the chance box costs 7,500 gold."));
    game.tap("Yes");
    game.advance(1200);
    game.tap("blueBox");
    game.advance(600);
    EXPECT_EQ(game.text("won"), "7 Nectar");
    EXPECT_EQ(game.text("firstMissed"), "900 Gold");
    EXPECT_EQ(game.text("secondMissed"), "12,500 Gold \n 20 Nectar");

    game.tap("claim");
    game.advance(500);
    EXPECT_EQ(game.text("goldLabel"), "4,000");
    comeHome();
    // Some seconds have passed since the prize, so only the hours and minutes can be compared.
    EXPECT_TRUE(game.text("chanceBox.countdown").starts_with("23 : 59"));
}

TEST_F(Home, AChanceBoxWhoseAnswerIsLostOffersTheReload)
{
    game.answer(API_TURN_THE_WHEEL, standin::Fault::Lost);
    for (const char* button : {"chanceBox", "Yes"}) {
        game.tap(button);
        game.advance(600);
    }
    // After a lost answer the game cannot know whether the gold was spent, so it offers to load
    // everything again.
    game.tap("Reload");
    EXPECT_EQ(scenes.currentPath(), LoadingParams::scenePath);
}

TEST_F(Home, AFightInAnotherWindowClosesTheChanceBoxOnlyUntilTheReload)
{
    game.changeAccount([](standin::Call&, standin::Account& account) { ++account.q; });
    for (const char* button : {"chanceBox", "Yes"}) {
        game.tap(button);
        game.advance(600);
    }
    ASSERT_TRUE(reloadsFrom(game, "Chance Box"));
    // The reload takes a while, so each button is waited for. The box then opens, which shows that
    // the new state is accepted.
    for (const char* button : {"chanceBox", "Done Button"})
        pressWhenThere(game, button);
    EXPECT_TRUE(game.advanceUntil([&] { return game.shows("blueBox"); }));
}

TEST_F(Home, OnlyOneRefusalOfTheChanceBoxLeadsToTheSubscription)
{
    // The refusal that opens an overlay comes last, because that overlay would cover the home
    // screen for a case after it.
    for (const auto& [code, overlay] : {std::pair{100, ""}, {261, "Scenes.VasSubscriptionOverlay"}}) {
        game.answer(API_TURN_THE_WHEEL, standin::Refusal{code});
        for (const char* button : {"chanceBox", "Yes", "OK"}) {
            game.tap(button);
            game.advance(600);
        }
        EXPECT_EQ(scenes.overlayPath(), overlay);
        // The waiting sign must go after a refusal too, or the player would be stuck behind it.
        EXPECT_FALSE(activityIndicator.isShowing());
    }
}
