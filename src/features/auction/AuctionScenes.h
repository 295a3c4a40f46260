#pragma once

#include "base/Fields.h"
#include "features/auction/AuctionItem.h"

// What the pickers of the auction's searches are opened with. Neither asks the server for anything.

// A fruit and one of its levels.
struct CardSelectParams {
    static constexpr char scenePath[] = "Scenes.CardSelectOverlay";

    // The base card of that fruit and level.
    std::function<void(int baseCardId)> onSelect{};
    // "Accept" if empty.
    std::string buttonText{};
    // The choice that it opens on. With 0 that is the first fruit.
    int preSelectedCardId = 0;

    void fields(auto& f)
    {
        f("buttonText", buttonText);
        f("preSelectedCardId", preSelectedCardId);
    }
};

// A series of cards, a level, and which prices come first.
struct AuctionSearchByPriceParams {
    static constexpr char scenePath[] = "Scenes.AuctionSearchByPriceOverlay";

    std::function<void(const AuctionSearch& search)> onSelect{};
    // The choice that it opens on.
    AuctionSearch search{.by = AuctionSearch::By::Price};
};
