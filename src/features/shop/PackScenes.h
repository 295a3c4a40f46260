#pragma once

#include "features/shop/ShopItem.h"

// The opening of a pack. It is a screen, but an overlay for a step of the ladder.
struct ShopAnimationParams {
    static constexpr char scenePath[] = "Scenes.ShopAnimationScene";
    enum class Type { cards, avatar, heroes };

    Type type = Type::cards;
    // The ids of the player's new cards, of his new avatars, or of the base cards of the heroes on offer.
    std::vector<int> items{};
    // The pack. "Buy Again" runs its action.
    ShopItem shopItem{};

    // Each of these has no "Buy Again". The tutorial's cards and a bundle's lead home; a step's close the overlay.
    bool isTutorial = false;
    bool isBundle = false;
    bool isLadder = false;
    // Runs once, when the scene has gone.
    Action callbackFunction{};

    // The tutorial's choice of a hero has no way out, and this alone goes on from it, once he is the player's.
    Action heroTutorialCallback{};
};

// The row of cards from a large pack.
struct ReceivedParams {
    static constexpr char scenePath[] = "Scenes.ReceivedScene";

    // The ids of the player's new cards.
    std::vector<int> items{};
    ShopItem shopItem{};
    // It leads home, and has no "Buy Again".
    bool isBundle = false;
    // Runs once the player has gone back.
    Action callbackFunction{};
};
