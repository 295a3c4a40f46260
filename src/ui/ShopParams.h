#pragma once

#include "base/Fields.h"

// What the shop is opened with. It lies in the kit because the currency display leads there.
struct ShopParams {
    static constexpr char scenePath[] = "Scenes.Shop";
    static constexpr int currencyTab = 1;
    static constexpr int cardPacksTab = 2;
    static constexpr int auctionTab = 3;

    // With 0, the shop chooses.
    int selectedTab = 0;
    bool isTutorial = false;
    bool scrollingToNectarPacks = false;

    void fields(auto& f)
    {
        f("selectedTab", selectedTab);
        f("isTutorial", isTutorial);
        f("scrollingToNectarPacks", scrollingToNectarPacks);
    }
};
