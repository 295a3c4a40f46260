/*
 * Plays the joining of two cards into one. play lays both cards in a group of their own, sends
 * them in from opposite sides and starts the flash, whose peak swaps the group for the result.
 * Once the result is presented, a delayed call brings the continue button, which also ends the
 * hold on the mentor.
 */
#include "features/enhance/AnimationScenes.h"
#include "features/enhance/ImprovementStage.h"
#include "features/tutorial/TutorialHosts.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"

namespace {

constexpr double twinHeight = 300;

// The twins slide into each other, and the new card comes out of a glow. It can't be skipped.
class EvolveAnimationScene final : public ImprovementStage {
    void create(const SceneParams&) override { tutorialHosts.host(*this); }

    void play(const SceneParams& params) override
    {
        const auto visit = params.as<EvolveAnimationParams>();
        auto& twins = props->add<Group>();
        slideIn(addCard(twins, visit.card1, "firstCard", twinHeight), -1);
        slideIn(addCard(twins, visit.card2, "secondCard", twinHeight), 1);
        stage.after(shown, 300, [] { AudioManager.playEffect(evolveSound); });

        // Runs at the peak of the flash, so that the glow covers the swap.
        const auto reveal = [this, &twins, result = visit.result] {
            twins.removeSelf();
            present(addCard(*props, result, "evolvedCard"));
            stage.after(shown, 400, [this] { showContinueButton(500); });
        };
        flash({.delay = 200, .growTime = 400, .fadeTime = 900, .onPeak = reveal});
        scatterJunk({.time = 800, .earliest = 100, .latest = 500});
    }

    static void slideIn(CardView& view, int side)
    {
        // Positions count from the middle, so this puts the card just outside the edge: on a stage
        // 320 wide, a card 140 wide starts at 230 and reaches from 160 to 300.
        view.x = side * (stage.width() + view.width()) / 2;
        view.rotation = side * 25;
        stage.moveTo(view, {.time = 700, .x = 0, .rotation = 0, .easing = Easing::outExpo});
    }
};

} // namespace

std::unique_ptr<Scene> makeEvolveAnimationScene()
{
    return std::make_unique<EvolveAnimationScene>();
}

SceneParams sampleEvolveAnimation()
{
    return EvolveAnimationParams{.card1 = sampleCard(2), .card2 = sampleCard(2), .result = sampleCard(3)};
}
