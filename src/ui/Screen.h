#pragma once

#include "scene/Scene.h"

// The base of the feature screens.
class Screen : public Scene {
public:
    // Null while the current scene is of another kind.
    static Screen* current();

    // For whoever has changed the player's gold.
    virtual void updateGold() {}
    // The tutorial has reached the state of this name.
    virtual void startTutorialSequence(const std::string&) {}
};
