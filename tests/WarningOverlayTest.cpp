/*
 * Opens the warning overlay above a scene that counts how often it is shown, and checks which taps
 * close it and what heading and gold line it has.
 */
#include "ui/WarningOverlay.h"

#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

struct Opener final : Scene {
    void show(Phase phase, const SceneParams&) override { visits += phase == Phase::Did; }
    int visits = 0;
};

} // namespace

TEST(WarningOverlay, ClosesOnceByEitherButtonOrATapBesideItButNotOnIt)
{
    TestGame game;
    scenes.addRow({"Scenes.Opener", SceneRow::Kind::Screen, [] { return std::unique_ptr<Scene>(new Opener); }});
    game.open("Scenes.Opener");
    int& visits = scenes.find<Opener>()->visits;
    for (const std::string way : {"ok", "close", "beside"}) {
        // Opening the scene has counted already, and so has the round before, so each way of
        // closing starts from zero.
        visits = 0;
        game.open("Scenes.WarningOverlay", WarningParams{.preScene = "Opener"});
        game.advance(400);
        game.tap("picture");
        game.advance(400);
        ASSERT_TRUE(scenes.overlay());

        const Point place = way == "beside" ? Point{5, 5} : game.get(way).contentBounds().centre();
        game.tapAt(place);
        // The second tap comes before any time has passed for closing, and must not bring the
        // scene back twice.
        game.tapAt(place);
        game.advance(400);
        EXPECT_FALSE(scenes.overlay()) << way;
        EXPECT_EQ(visits, 1) << way;
    }
}

TEST(WarningOverlay, HasAHeadingOfItsOwnAndAGoldLineOnlyWithAnAmount)
{
    TestGame game("Scenes.WarningOverlay");
    EXPECT_EQ(game.text("title"), "Heads Up!");
    EXPECT_FALSE(game.shows("goldAmount"));
    game.open("Scenes.WarningOverlay", WarningParams{.goldAmount = 1500});
    EXPECT_EQ(game.text("goldAmount"), "+ 1,500");
}
