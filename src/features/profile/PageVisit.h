#pragma once

#include <string>

// Opens one of the game's pages. The setting earns the player a reward when the game is resumed.
void visitPage(const char* setting, const std::string& address);
