#pragma once

#include "base/Fields.h"
#include "base/Signal.h"

// What a hero item's overlay is opened with. It leaves the purchase and comes back, so guard the callbacks.
struct ItemInfoParams {
    static constexpr char scenePath[] = "Scenes.ItemInfoOverlay";

    int itemId = 0;
    // Puts the item on the active hero.
    Action useItemCallback{};
    // The item is the player's by then.
    Action didBuyItemCallback{};
    // The lesson on the first item points at the button, and lets the purchase only be confirmed.
    bool isLesson = false;

    void fields(auto& f)
    {
        f("itemId", itemId);
        f("isLesson", isLesson);
    }
};
