/*
 * Follows gold from the mine to the label on the home screen: collecting it by the bubble, what
 * bubble and heaps show for the amount held, and how the label counts or sparkles. The tests build
 * on the Home fixture, whose letMineHold sets back the time of the last collection until the
 * wanted amount has gathered. They change mainPlayer or slow the server, advance the game, and
 * compare labels, account and requests. Several let gold arrive while the player is on another
 * screen or has a dialog open.
 */
#include "core/Dialogs.h"
#include "core/Endpoints.h"
#include "features/payments/Grants.h"
#include "features/rewards/RewardCalls.h"
#include "server/Account.h"
#include "tests/Home.h"
#include "ui/ActivityIndicatorView.h"

TEST_F(Home, CollectsGoldOnceHoweverOftenTheBubbleIsTapped)
{
    game.advance(500);
    const std::int64_t before = mainPlayer.gold;
    // Taken once, before the first tap, so that the later taps hit the same spot even if the
    // bubble has gone.
    const Point bubble = game.get("goldBubble").localToContent({0, -3});
    game.hold();
    for (int taps = 0; taps < 3; ++taps)
        game.tapAt(bubble);
    game.advance(2500);
    EXPECT_FALSE(game.shows("goldBubble"));
    // A second holder of the indicator. The end of the collection may give up only its own hold,
    // so the indicator must still show afterwards.
    const auto othersBusiness = activityIndicator.hold();
    game.release();
    game.advance(300);

    EXPECT_EQ(game.requests(API_CollectGold).size(), 1u);
    EXPECT_EQ(mainPlayer.gold, game.account().gold);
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
    // This answer counts as a failure, and its player_gold of 1 must not replace the player's
    // amount.
    game.answer(API_CollectGold, Json{{"player_gold", 1}, {"last_gold_collect_at", 1}});
    game.tap("goldBubble");
    game.advance(1500);
    EXPECT_TRUE(game.shows("Collect Gold"));
    EXPECT_EQ(mainPlayer.gold, before);

    game.tap("OK");
    game.advance(500);
    game.tap("goldBubble");
    game.advance(100);
    EXPECT_GT(mainPlayer.gold, before);
}

TEST_F(Home, GoldThatArrivesLateShowsOnTheScreenThatThePlayerHasGoneTo)
{
    const std::int64_t before = mainPlayer.gold;
    game.hold();
    game.tap("goldBubble");
    game.tap("cards");
    game.release();
    game.advance(3000);
    // A gain of more than 1000 is sure to change the figure before the K, so the old amount can't
    // pass the check below.
    ASSERT_GT(mainPlayer.gold, before + 1000);
    EXPECT_EQ(game.text("currency.amount"), concat(mainPlayer.gold / 1000, "K"));
}

TEST_F(Home, BubbleAndHeapsShowWhatTheMineHolds)
{
    const auto storage = std::int64_t(mainPlayer.goldBuilding->benefitFromLevel());
    // The bubble needs at least 100 gold, and each full fifth of the storage adds a heap: one less
    // than a fifth gives none. Three times the storage still gives five, and the closing 0 checks
    // that everything disappears again.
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
    // Once the hour is over the bubble returns by itself, without a call to updateUI.
    game.skip(hour);
    game.advance(1000);
    EXPECT_TRUE(game.shows("goldBubble"));

    // A level that the server's list of storages doesn't reach.
    mainPlayer.goldBuilding->level = 99;
    letMineHold(100);
    EXPECT_TRUE(game.shows("goldBubble"));

    mainPlayer.goldBuilding->assignedCards.clear();
    game.advance(1000);
    EXPECT_FALSE(game.shows("goldBubble") || game.shows("goldHeap1"));
}

TEST_F(Home, GoldCountsOrSparklesAndEachChangeFloatsOnce)
{
    // Thousands are cut and not rounded: 484'567 floats as +484K.
    mainPlayer.gold += 484'567;
    home().updateUI();
    EXPECT_EQ(game.text("goldLabel"), "1,234K");
    EXPECT_EQ(game.text("difference"), "+484K");
    game.advance(2000);
    comeHome();
    EXPECT_FALSE(game.shows("difference"));

    mainPlayer.gold = 500;
    // Just after the change the label still has the old amount, from which it counts down; below a
    // thousand it shows the plain number.
    game.advance(20);
    EXPECT_EQ(game.text("goldLabel"), "1,234K");
    game.advance(2000);
    EXPECT_EQ(game.text("goldLabel"), "500");

    // Without rolling, the label jumps to the new amount at once and sparkles instead.
    mainPlayer.rollingGold = false;
    mainPlayer.gold = 12'345'678;
    game.advance(20);
    EXPECT_EQ(game.text("goldLabel"), "12M");
    EXPECT_TRUE(game.advanceUntil([&] { return game.shows("spark"); }, 1000));
}

TEST_F(Home, AnOlderCollectionHidesNoGoldThatCameBeneathADialog)
{
    // The delay lets the reward come in beneath the dialog while the collection is still on its
    // way. The label must end with both amounts, whichever answer came last.
    game.transport().delay(API_CollectGold, 3000);
    game.tap("goldBubble");
    showSimpleDialog("Gold", "There is more to come");
    claimFBReward({}, {});
    game.advance(4000);
    game.tap("OK");
    game.advance(2000);
    EXPECT_EQ(game.text("goldLabel"), concat(mainPlayer.gold / 1000, "K"));
}

TEST_F(Home, APlainAmountSparklesForAPurchaseThatArrivesLate)
{
    mainPlayer.rollingGold = false;
    mainPlayer.gold += 5000;
    // Stands for the arrival of a purchase; the sparkle has to follow without any tap.
    updateUIAfterRewards();
    EXPECT_TRUE(game.advanceUntil([&] { return game.shows("spark"); }, 1000));
}
