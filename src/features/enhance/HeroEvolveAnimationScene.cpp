/*
 * Shows a hero's card being fed and then replaced by its next level. play sets the old card down
 * and starts the swarm, whose callback shakes the card and hands over to animateGlow at the last
 * index. There the peak of the flash swaps the cards, and its end brings the continue button.
 */
#include "features/enhance/AnimationScenes.h"
#include "features/enhance/ImprovementStage.h"
#include "ui/AudioManager.h"

namespace {

// Bottles of potion fly into the hero, whose next level comes out of a glow. It can't be skipped.
class HeroEvolveAnimationScene final : public ImprovementStage {
    void play(const SceneParams& params) override
    {
        const auto visit = params.as<HeroEvolveAnimationParams>();
        evolveCardView_ = addCard(*props, visit.evolveCard, "oldCard");
        flyIn("Potion/potionLogo.png", [this, generatedCard = visit.generatedCard](int index) {
            if (evolveCardView_)
                evolveCardView_->shakeCard(1, 4);
            // Indexes count from 0, so this is the last of the swarm, and the glow starts once.
            if (index == swarmSize - 1)
                animateGlow(generatedCard);
        });
    }

    void animateGlow(const UserCard& generatedCard)
    {
        AudioManager.playEffect(evolveSound);
        const auto reveal = [this, generatedCard] {
            evolveCardView_.remove();
            present(addCard(*props, generatedCard, "evolvedCard"));
        };
        flash({.growTime = 450, .fadeTime = 600, .onPeak = reveal, .onEnd = [this] { showContinueButton(400); }});
    }

    Ref<CardView> evolveCardView_;
};

} // namespace

std::unique_ptr<Scene> makeHeroEvolveAnimationScene()
{
    return std::make_unique<HeroEvolveAnimationScene>();
}

SceneParams sampleHeroEvolveAnimation()
{
    return HeroEvolveAnimationParams{.evolveCard = sampleCard(9, FruitCategory::Hero),
                                     .generatedCard = sampleCard(10, FruitCategory::Hero)};
}
