/*
 * Runs the frame around an animation. Once the scene has appeared, show renews changing_, holds
 * the mentor back for that time and calls play. The animation puts up its cards with addCard and
 * present, and finishes with showContinueButton, which ends changing_ and lets the player go on.
 */
#include "features/enhance/ImprovementStage.h"

#include "features/navigation/CardScenes.h"
#include "model/Card.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/EffectsManager.h"
#include "ui/Exhibits.h"
#include "ui/ZNDialogView.h"

void ImprovementStage::show(Phase phase, const SceneParams& params)
{
    if (phase != Phase::Did)
        return;
    if (params.isAbsent())
        return goOn();
    changing_.renew();
    // The hold is tied to changing_, so the renewal has to come first.
    mentorDialogs.holdBack(changing_);
    play(params);
}

void ImprovementStage::goOn()
{
    scenes.gotoScene(CardsParams{});
}

CardView& ImprovementStage::addCard(Group& group, const UserCard& card, std::string id, double height)
{
    // It may have been used up, or have become another.
    const UserCard* owned = mainPlayer.card(card.id);
    // If the player's card is gone or no longer looks the same, id 0 goes in instead of the real
    // one, and the view is left with the given copy.
    const bool isUnchanged = owned && CardFace(*owned) == CardFace(card);
    return group.add<CardView>({}, {.size = CardSize::big,
                                    .cardId = isUnchanged ? card.id : 0,
                                    .card = card,
                                    .isRevealed = true,
                                    .cardHeight = height,
                                    .shortPower = false,
                                    .id = std::move(id)});
}

void ImprovementStage::celebrate(CardView& card)
{
    // Without its frame.
    exhibits.add(card.add<Shape>({}, {.size = card.localBounds().size() * 0.9, .fill = Color::clear()}));
    shine();
    EffectsManager.sparkle(*props, 1400, card.localBounds().grown(24), 18, Effects::Spark::light);
}

void ImprovementStage::present(CardView& card)
{
    celebrate(card);
    stage.moveFrom(card, {.time = 700, .scale = 0.7, .easing = Easing::outBack});
}

void ImprovementStage::showContinueButton(int fadeTime)
{
    changing_.end();
    showContinueLabel(fadeTime);
    allowContinue();
}

UserCard sampleCard(int rarity, FruitCategory category)
{
    // Takes the first match in the order of the base cards. Without one, the result is a default
    // card.
    for (const auto& [id, kind] : Card.baseCards())
        if (kind.rarity == rarity && Card.catalogue().categoryOf(kind) == category)
            return {.baseId = id, .power = kind.power};
    return {};
}
