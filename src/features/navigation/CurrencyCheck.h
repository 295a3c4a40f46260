#pragma once

#include <cstdint>
#include <string>

// If the player can't pay, a dialog says how much is missing and offers the shop.
bool checkPlayerCurrency(std::int64_t amount, bool useNectar = false);
// That dialog alone, with the missing amount as it is to be read.
void showShortfall(const char* title, const std::string& missing, bool useNectar = false);
