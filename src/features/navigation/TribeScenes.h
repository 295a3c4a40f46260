#pragma once

#include "base/Signal.h"

struct TribeFinderParams {
    static constexpr char scenePath[] = "Scenes.TribeFinderScene";
};

struct TribeManagerParams {
    static constexpr char scenePath[] = "Scenes.TribeManager";
};

// Writes to all members, for the chief.
struct TribeChiefMessageParams {
    static constexpr char scenePath[] = "Scenes.TribeChiefMessageOverlay";
};

// Gives some of the player's gold to the tribe.
struct DonateParams {
    static constexpr char scenePath[] = "Scenes.DonateOverlay";

    // When the tribe has the gold. It may outlive its opener, so guard it.
    Action onDonated{};
};

// Those whom the player, as a trainer, has in his school.
struct TraineesParams {
    static constexpr char scenePath[] = "Scenes.TraineesOverlay";
};
