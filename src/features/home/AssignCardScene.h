#pragma once

#include "core/BuildingTables.h"

// What the screen is opened with in which the player chooses a building's workers.
struct AssignCardParams {
    static constexpr char scenePath[] = "Scenes.AssignCardScene";

    BuildingType building = BuildingType::gold;
    // The screen shown before it if empty.
    std::string previousScene{};

    void fields(auto& f)
    {
        f("building", building);
        f("previousScene", previousScene);
    }
};
