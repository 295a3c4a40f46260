#pragma once

#include "scene/SceneManager.h"

// What other features ask of the list of the player's cards, whether it is shown or hidden.
class CardsScreen {
public:
    virtual ~CardsScreen() = default;

    // Lists the cards as they are now. Every visit does that by itself.
    virtual void refreshCards() = 0;

    // For whoever has changed the player's cards, wherever he is.
    static void refreshIfLoaded()
    {
        if (auto* screen = scenes.find<CardsScreen>())
            screen->refreshCards();
    }
};
