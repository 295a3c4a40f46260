#pragma once

#include "data/GameData.h"
#include "features/tutorial/TutorialManager2.h"

// As if the player had come to that step of the built-in script.
inline void placeAtStep(int id)
{
    const auto& steps = gameData.tutorialData().steps;
    const auto step = std::ranges::find(steps, id, &TutorialStep::id);
    TutorialManager2.updateTutorialIndexAndId(id, int(step - steps.begin()) + 1);
}
