#pragma once

#include "base/Signal.h"
#include "core/Failure.h"
#include "data/BaseHeroItems.h"

// A hero item, with what the player has made of it.
struct ItemModel : BaseHeroItem {
    // Nothing if the player doesn't own it, 0 if no hero wears it, or else the base card of the hero who does.
    std::optional<int> assignedHeroID{};
    int usedCount = 0;

    bool isOwned() const { return assignedHeroID.has_value(); }
    // Leaves the hero's own list of items as it is.
    void equip(int heroId) { assignedHeroID = heroId; }

    // For nectar. When `onSuccess` runs, the item is the player's and nobody wears it.
    static void buyHeroItem(int itemId, Action onSuccess, FailureCallback onFailure);
};
