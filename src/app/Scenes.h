#pragma once

#include "scene/SceneManager.h"

// Every screen and overlay of the game.
std::vector<SceneRow> sceneTable();

// From a name as it is typed: "Home" and the whole path both give the path.
std::string scenePathOf(const std::string& name);
// Goes to a screen, or shows an overlay.
void openScene(const SceneRow& row, SceneParams params);
