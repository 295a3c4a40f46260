#pragma once

#include "base/Signal.h"

struct InviteInputParams {
    static constexpr char scenePath[] = "Scenes.InviteInputOverlay";

    // Runs once, when the overlay has been shown.
    Action completionCallback{};
};

struct RewardCodeParams {
    static constexpr char scenePath[] = "Scenes.RewardCodeOverlay";
};
