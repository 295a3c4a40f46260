#pragma once

#include <string>

// Not if the player has given a rating, or where the store has no page for it.
bool canRate();
// Asks for a rating of the game, if the player can give one. "Later" leads to the scene.
void showRateOverlay(const std::string& scenePath);
