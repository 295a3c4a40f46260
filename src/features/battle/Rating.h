#pragma once

#include <string>

// Asks for a rating of the game, unless the player has given one. "Later" leads to the scene.
void showRateOverlay(const std::string& scenePath);
