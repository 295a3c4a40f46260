/*
 * Plays the animations that follow an enhancement, a merge and a hero's evolution, and checks
 * their timing, whether they can be skipped, and where they lead. The fixture opens a scene with
 * its parameters, then advances game time or taps, and reads the named objects on the stage.
 * Leaving always means arriving at the cards scene.
 */
#include "Improving.h"
#include "core/CommonScenes.h"
#include "features/cards/CardView.h"
#include "features/enhance/AnimationScenes.h"
#include "features/navigation/CardScenes.h"

namespace {

struct ImprovementAnimations : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};
    const UserCard card = ownedCard("Watermelon", 7);
    // The player has never seen its picture.
    const UserCard gone{.id = 9999, .baseId = kindOf("Cherry", 6).id, .power = 500};

    void enhance(int sacrifices)
    {
        // The second value is the power before the enhancement, so the number on the card has 123
        // to count up.
        game.open(EnhanceAnimationParams::scenePath,
                  EnhanceAnimationParams{card, card.power - 123, std::vector(sacrifices, gone)});
    }

    void evolveHero()
    {
        const UserCard& hero = ownedCard("Xakhmi", 8);
        game.open(HeroEvolveAnimationParams::scenePath,
                  HeroEvolveAnimationParams{{.id = hero.id, .baseId = kindOf("Xakhmi", 7).id}, hero});
    }

    std::string shownPower() const { return game.get<CardView>("enhancedCard").power->label->text(); }
    // None of the moving parts may be left once an animation has ended or been skipped.
    bool isStill() const { return !game.shows("sacrifice") && !game.shows("junk") && !game.shows("drop"); }
    bool hasLeft() const { return scenes.currentPath() == CardsParams::scenePath; }

    // Measures in the stage's time, not in real time. An object already on show gives 0 or nearly
    // so; one that never comes isn't reported here, so callers compare the result with a range.
    double timeUntil(const char* name)
    {
        const double start = stage.now();
        game.advanceUntil([&] { return game.shows(name); });
        return stage.now() - start;
    }
};

} // namespace

TEST_F(ImprovementAnimations, ThePowerCountsUpAndTheWayOnComesInTime)
{
    // The first sacrifice adds 500 ms to the 850 without any, but two more add just 600 together,
    // so the time does not grow evenly with their number.
    for (const auto& [sacrifices, time] : {std::pair{3, 1950}, {0, 850}, {1, 1350}}) {
        enhance(sacrifices);
        EXPECT_EQ(shownPower(), Language.amount(card.power - 123));
        EXPECT_EQ(game.shows("sacrifice"), sacrifices > 0);
        EXPECT_NEAR(timeUntil("continueLabel"), time, 40);
        game.advance(1500);
        EXPECT_EQ(shownPower(), Language.amount(card.power));
        EXPECT_TRUE(isStill());
        tapStage(game);
        EXPECT_TRUE(hasLeft());
    }
}

TEST_F(ImprovementAnimations, ATapOrTheBackKeySkipsAnEnhancementAndTheNextLeaves)
{
    for (const auto& [sacrifices, time] : {std::pair{5, 0}, {5, 700}, {1, 400}, {0, 600}}) {
        enhance(sacrifices);
        game.advance(time);
        // The case at 700 ms uses the back key and the others a tap; both must skip to the end
        // without leaving the scene.
        time == 700 ? game.pressBack() : tapStage(game);
        ASSERT_TRUE(game.shows("continueLabel"));
        EXPECT_TRUE(isStill());
        EXPECT_EQ(shownPower(), Language.amount(card.power));
        game.advance(200);
        // A little later the card must have its normal size, so no growing or shrinking may go on
        // after the skip.
        EXPECT_EQ(game.get("enhancedCard").parent()->xScale, 1);
        game.pressBack();
        EXPECT_TRUE(hasLeft());
    }
}

TEST_F(ImprovementAnimations, AMergeCannotBeSkippedAndBeginsAfreshAfterAnInterruption)
{
    const EvolveAnimationParams merge{gone, gone, card};
    game.open(EvolveAnimationParams::scenePath, merge);
    game.advance(500);
    game.open(HomeParams::scenePath);
    game.open(EvolveAnimationParams::scenePath, merge);
    EXPECT_NE(game.get<CardView>("firstCard").cardImage(), "Cards/Unknown.jpg");

    // Counted from the second opening. If the 500 ms before the interruption still counted, the
    // new card would come after about 100.
    EXPECT_NEAR(timeUntil("evolvedCard"), 600, 40);
    EXPECT_FALSE(game.shows("firstCard") || game.shows("secondCard"));
    // Neither a tap nor the back key may end the merge before the label has come.
    tapStage(game);
    game.pressBack();
    EXPECT_FALSE(hasLeft());
    EXPECT_LT(timeUntil("continueLabel"), 400);
    // One sound for each opening, the interrupted one included.
    EXPECT_EQ(std::ranges::count(game.sounds(), "Audio/GV-evolve.wav"), 2);
    tapStage(game);
    EXPECT_TRUE(hasLeft());
}

TEST_F(ImprovementAnimations, AHeroChangesInTheGlowAndNoBottleOutlastsTheScreen)
{
    bool hasLeftBottles = false;
    // Whether a drop is still falling when the label comes differs between rounds, so the scene is
    // repeated until one is caught. 200 rounds are the limit, and catching none fails the test.
    for (int round = 0; round < 200 && !hasLeftBottles; ++round) {
        evolveHero();
        EXPECT_EQ(game.get<CardView>("oldCard").card().rarity, 7);
        EXPECT_GT(timeUntil("evolvedCard"), 1300);
        EXPECT_FALSE(game.shows("oldCard"));
        game.pressBack();
        ASSERT_FALSE(hasLeft());

        timeUntil("continueLabel");
        hasLeftBottles = game.shows("drop");
        game.pressBack();
        ASSERT_TRUE(hasLeft());
    }
    EXPECT_TRUE(hasLeftBottles);
    // The scene can still be looked up after it has been left, so its descendants show whether a
    // drop stayed behind.
    scenes.getScene(HeroEvolveAnimationParams::scenePath)->forEachDescendant([](const DisplayObject& object) {
        EXPECT_NE(object.id, "drop");
    });
}

// As when a banner has led elsewhere, and the back button there leads here again.
TEST_F(ImprovementAnimations, AReturnWithNothingToShowGoesOnToTheCards)
{
    evolveHero();
    game.open(HomeParams::scenePath);
    // Opened without parameters this time, the scene has no hero to show and must not repeat the
    // last one.
    game.open(HeroEvolveAnimationParams::scenePath);
    EXPECT_TRUE(hasLeft());
}
