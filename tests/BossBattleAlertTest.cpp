/*
 * Tests the banner that announces a boss battle: the names on its two sides, the room left for the
 * emblem, and the touches it holds back. Each test starts its own TestGame, adds banners to the
 * top layer of the shared stage and moves time on by hand.
 */
#include "features/battle/BossBattleAlert.h"

#include "model/Player.h"
#include "scene/Shape.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

BossBattleAlert& addBanner(const BossBattleAlert::Options& options = {})
{
    return stage.topLayer.add<BossBattleAlert>(stage.centre(), options);
}

} // namespace

TEST(BossBattleAlert, NamesBothSides)
{
    TestGame game;
    mainPlayer.name = "Kiwi77";
    EXPECT_EQ(addBanner().leftText->text(), "Kiwi77");
    EXPECT_EQ(addBanner({.opponentName = "Plum"}).rightText->text(), "Plum");
    mainPlayer.isNameTemp = true;
    EXPECT_EQ(addBanner().leftText->text(), "My Team");

    // Without an opponent's name the banner picks one of four. If the pick is even, forty banners
    // miss a name about once in 25,000 runs.
    std::set<std::string> bosses;
    for (int count = 0; count < 40; ++count)
        bosses.insert(addBanner().rightText->text());
    EXPECT_EQ(bosses, (std::set<std::string>{"Baron Mould", "Captain Worm", "Count Rotten", "Lady Sour"}));
}

TEST(BossBattleAlert, LeavesTheEmblemBetweenTheNames)
{
    TestGame game;
    auto& banner = addBanner({.opponentName = "An opponent with a very long name"});
    banner.animationEffect();
    game.advance(400);
    EXPECT_FALSE(game.shows("versus"));
    game.advance(500);
    EXPECT_FALSE(game.shows("light"));
    const Rect emblem = game.get("versus").contentBounds();
    EXPECT_LE(banner.leftText->contentBounds().right(), emblem.left());
    EXPECT_GE(banner.rightText->contentBounds().left(), emblem.right());

    banner.animationEffect(false);
    EXPECT_TRUE(game.shows("versus"));
    EXPECT_FALSE(game.shows("light"));
}

TEST(BossBattleAlert, TakesAllTouchesUntilItHasWithdrawn)
{
    TestGame game;
    int taps = 0;
    stage.topLayer.add<Shape>(stage.centre(), {.size = Stage::fullScreen}).onTap = [&] { ++taps; };
    const Point corner{132, 20};
    auto& banner = addBanner();
    banner.showBlackOverlay(corner, 0.2);
    banner.animationEffect();

    // The tap at 1,800 ms is swallowed; at 2,000 ms the shape beneath gets it.
    game.advance(1800);
    game.tapAt({5, 5});
    EXPECT_EQ(taps, 0);
    game.advance(200);
    game.tapAt(corner);
    EXPECT_EQ(taps, 1);
    // The emblem has ended on the corner that was given to the overlay.
    EXPECT_LT((game.get("versus").localToContent() - corner).length(), 0.01);

    banner.showBlackOverlay(corner, 0.2);
    stage.cancel("quest_trans");
    EXPECT_FALSE(game.shows("blackOverlay"));
}
