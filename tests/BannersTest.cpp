/*
 * Checks the queue of banners: one shows at a time, slides in, stays for its time and slides out,
 * and then the next has its turn. The tests post banners, move the time on and compare the texts
 * seen, mostly through watch(), which follows the queue until no banner is left.
 */
#include "tests/TestGame.h"
#include "ui/NotificationView.h"
#include "ui/Wallet.h"

#include <gtest/gtest.h>

namespace {

constexpr double slideTime = 300;

class Banners : public testing::Test {
protected:
    std::string showing() const { return game.shows("banner") ? game.text("bannerText") : ""; }

    // The texts of all banners that come by themselves, in their order.
    std::string watch()
    {
        std::string seen;
        // A wait ends when the text changes, so neighbours need different texts to be told apart.
        // A banner that doesn't leave ends the loop with a message.
        for (std::string text; !(text = showing()).empty(); seen += text)
            if (!game.advanceUntil([&] { return showing() != text; }))
                return "stuck at " + text;
        return seen;
    }

    TestGame game;
};

} // namespace

TEST_F(Banners, ComeOneAtATimeInOrderAndOutliveTheScreen)
{
    for (const char* text : {"a", "b", "c"})
        notifications.post({.text = text});
    game.open("Scenes.Sample");
    EXPECT_EQ(watch(), "abc");
    EXPECT_EQ(std::ranges::count(game.sounds(), "Audio/GV-notification.wav"), 3);
    EXPECT_EQ(stage.topLayer.childCount(), 0);
}

TEST_F(Banners, AnInvitationLeavesWithItsScreenAndTakesNoTapOnItsWayOut)
{
    bool hasActed = false;
    for (const char* text : {"shown", "waiting"})
        notifications.post(
            {.text = text, .buttonLabel = "Go", .action = [&] { hasActed = true; }, .leavesWithScreen = true});
    notifications.post({.text = "news"});
    game.advance(slideTime);

    // The first invitation is sliding out now, so it is still seen but its button is dead. The
    // second was waiting and is dropped, while the news stays in the queue.
    game.open("Scenes.GalleryTabs");
    game.tap("bannerButton");
    EXPECT_FALSE(hasActed);
    EXPECT_EQ(watch(), "shownnews");
}

TEST_F(Banners, StayForTheTimeOfTheirCode)
{
    // An unknown code such as 7000 counts as 0. Both slides come on top of the time: code 1 takes
    // 2000 + 2 * 300 = 2600 ms.
    for (const auto& [code, time] : {std::pair{0, 4000}, {1, 2000}, {2, 6000}, {3, 3000}, {7000, 4000}}) {
        const double start = stage.now();
        notifications.post({.text = "a", .duration = NotificationView::Duration(code)});
        watch();
        EXPECT_NEAR(stage.now() - start, time + 2 * slideTime, 2 * Stage::frameTime) << code;
    }
}

TEST_F(Banners, ATouchSendsOneAwayAndItsTimerDoesNotCutTheNextShort)
{
    notifications.post({.text = "a", .duration = NotificationView::Duration::brief});
    notifications.post({.text = "b"});
    int unclaimed = 0;
    stage.input.unclaimedTouch.connect(stage.life, [&](const Touch&) { ++unclaimed; });
    game.advance(slideTime);
    game.tap("banner");
    game.advance(slideTime);
    EXPECT_EQ(showing(), "b");
    // Long enough for the first banner's timer to run out, had it survived the tap.
    game.advance(4000);
    EXPECT_EQ(showing(), "b");
    EXPECT_EQ(unclaimed, 0);
}

TEST_F(Banners, TheButtonRemovesItsBannerBeforeItActsAndNeedsAnAction)
{
    std::string seenByAction;
    notifications.post({.text = "a", .buttonLabel = "Go", .action = [&] { seenByAction += showing(); }});
    notifications.post({.text = "b", .buttonLabel = "Go"});
    game.advance(slideTime);
    game.tap("bannerButton");
    EXPECT_EQ(seenByAction, "b");
    EXPECT_FALSE(game.shows("bannerButton"));
}

TEST_F(Banners, TellOfOnePlayerSilentlyAndNotAgainAndAgain)
{
    const auto post = [](int playerId) { return bool(notifications.post({.text = "x", .playerId = playerId})); };
    EXPECT_TRUE(post(1));
    // Seconds since the accepted post: 9 are too few, 10 are enough. The refused post in between
    // doesn't start the count anew.
    game.skip(9);
    EXPECT_FALSE(post(1));
    game.skip(1);
    EXPECT_TRUE(post(1));
    EXPECT_TRUE(post(2));
    game.skip(60);
    EXPECT_FALSE(post(1)) << "one is still waiting";
    EXPECT_TRUE(game.sounds().empty());
}

TEST_F(Banners, WaitForTheTutorialAndKeepQuietWithoutMusic)
{
    bool isTutorial = true;
    wallet.isShowingTutorial = [&] { return isTutorial; };
    wallet.bgMusicEnabled = [] { return false; };
    notifications.post({.text = "a"});
    notifications.post({.text = "b"});
    game.advance(10000);
    EXPECT_EQ(showing(), "");
    isTutorial = false;
    // The queue held back by the tutorial is set going by this call.
    notifications.showNotifications();
    EXPECT_EQ(watch(), "ab");
    EXPECT_TRUE(game.sounds().empty());
}

TEST_F(Banners, OneThatIsWithdrawnOrStoppedHalfwayHoldsUpNobody)
{
    const Ref<NotificationView> cancelled = notifications.post({.text = "a"});
    const Ref<NotificationView> paused = notifications.post({.text = "b"});
    notifications.post({.text = "c"});
    notifications.post({.text = "d"});
    // Takes the last one posted, not the one on screen: "a" still shows, and "d" is missing from
    // what watch() sees.
    notifications.removeCurrentNotification(Pace::Animated);
    EXPECT_EQ(showing(), "a");

    // Both are told to slide out and then have their motion cancelled or paused. The queue must
    // get on to "c" all the same and leave no timer behind.
    cancelled->remove(Pace::Animated);
    stage.cancel(*cancelled);
    paused->remove(Pace::Animated);
    stage.pause(*paused);
    EXPECT_EQ(watch(), "bc");
    EXPECT_EQ(stage.timerCount() + stage.transitionCount(), 0);
}
