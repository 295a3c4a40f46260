#pragma once

#include "scene/SceneManager.h"

// Every screen and overlay of the game.
std::vector<SceneRow> sceneTable();
