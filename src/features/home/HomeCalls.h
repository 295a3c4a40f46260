#pragma once

#include "base/Signal.h"
#include "core/Failure.h"

// What the mine, the bank and the potion lab ask the server. The player has got or paid it all before `onSuccess` runs.

void collectGold(std::function<void(std::int64_t collected)> onSuccess = {}, FailureCallback onFailure = {});
// The server takes as much as there is room for.
void depositToBank(Action onSuccess, FailureCallback onFailure);
void withdrawFromBank(std::int64_t amount, Action onSuccess, FailureCallback onFailure);
// Without an amount, up to the brim.
void fillPotion(std::optional<int> amount, Action onSuccess, FailureCallback onFailure);
