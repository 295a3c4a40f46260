#pragma once

#include "model/UserCard.h"

// What a card's overlay is opened with.
struct CardOverlayParams {
    static constexpr char scenePath[] = "Scenes.CardOverlay";

    std::optional<UserCard> card{};
    // For a card that is only to be looked at, such as a lot of the auction. It needn't be the player's.
    bool noButtons = false;

    void fields(auto& f)
    {
        f("card", card);
        f("noButtons", noButtons);
    }
};

// Fades it in over whatever is showing.
void showCardOverlay(const CardOverlayParams& params);
