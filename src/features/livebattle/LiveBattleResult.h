#pragma once

#include "base/Json.h"

// The server has ended a live battle. The player gets what it has brought him at once, and sees it two seconds later:
// on the outcome screen if he is still on the board, and else by a banner.
void takeBattleResult(const Json& record);
