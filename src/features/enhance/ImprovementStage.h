#pragma once

#include "features/cards/BlackStage.h"
#include "features/cards/CardView.h"

// The base of the animations that show how a card has become stronger. They all end at the player's cards, and a visit
// without parameters, when there is nothing to show again, goes there at once.
class ImprovementStage : public BlackStage {
protected:
    // It leaves room above it for what a mentor has to say.
    static constexpr double cardHeight = 196;
    static constexpr char evolveSound[] = "Audio/GV-evolve.wav";

    virtual void play(const SceneParams& params) = 0;

    // In the middle of the group.
    static CardView& addCard(Group& group, const UserCard& card, std::string id, double height = cardHeight);
    // Rays behind the card, and sparks all over it.
    void celebrate(CardView& card);
    // The same for a new card, which also grows to its size.
    void present(CardView& card);
    // "Tap to continue" fades in, and holds at once.
    void showContinueButton(int fadeTime = 0);

private:
    void show(Phase phase, const SceneParams& params) final;
    void goOn() final;

    // Until the card is as strong as it will be. What a mentor has to say of it waits.
    Life changing_{shown};
};

// For the animations' sample parameters: the first kind of card of that level.
UserCard sampleCard(int rarity, FruitCategory category = FruitCategory::Regular);
