#pragma once

#include "base/Fields.h"

// What "Scenes.Home" may be opened with, besides the `OutcomeParams` of a fight.
struct HomeParams {
    // The ids of cards that the tutorial's shop has just sold. They fly to the cards building.
    std::vector<int> receivedCards{};
    // "first show" for the tutorial's first visit.
    std::string tutorial{};

    void fields(Fields& f)
    {
        f("receivedCards", receivedCards);
        f("tutorial", tutorial);
    }
};
