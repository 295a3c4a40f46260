#pragma once

#include "base/Signal.h"

// What the overlay is opened with that takes gold out of the bank.
struct WithdrawParams {
    static constexpr char scenePath[] = "Scenes.WithdrawOverlay";

    // When the gold is in the purse. It may outlive its opener, so guard it.
    Action onWithdrawn{};
};
