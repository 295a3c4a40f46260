#pragma once

#include "core/CommonScenes.h"

// What the screen of the mine, the bank and the potion lab is opened with.
struct LaborParams {
    static constexpr char scenePath[] = "Scenes.DepartmentofLabor";
    static constexpr int mineTab = 1;
    static constexpr int bankTab = 2;
    static constexpr int labTab = 3;

    // With 0, the tab that was open last.
    int selectedTab = 0;
    std::string previousScene = HomeParams::scenePath;
    // The id of a card, which the back button hands back under the same name.
    int evolveCard = 0;

    void fields(auto& f)
    {
        f("selectedTab", selectedTab);
        f("previousScene", previousScene);
        f("evolveCard", evolveCard);
    }
};

struct MilitaryParams {
    static constexpr char scenePath[] = "Scenes.Military";
};
