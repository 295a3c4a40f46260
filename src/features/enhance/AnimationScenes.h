#pragma once

#include "model/UserCard.h"

// What the animations are opened with. They take copies, for the cards that were used up are gone.

struct EnhanceAnimationParams {
    static constexpr char scenePath[] = "Scenes.EnhanceAnimationScene";

    // With its new power.
    UserCard enhancedCard{};
    std::int64_t originalPower = 0;
    // None if it was nectar.
    std::vector<UserCard> sacrifices{};
};

struct EvolveAnimationParams {
    static constexpr char scenePath[] = "Scenes.EvolveAnimationScene";

    UserCard card1{};
    UserCard card2{};
    UserCard result{};
};

struct HeroEvolveAnimationParams {
    static constexpr char scenePath[] = "Scenes.HeroEvolveAnimationScene";

    UserCard evolveCard{};
    UserCard generatedCard{};
};
