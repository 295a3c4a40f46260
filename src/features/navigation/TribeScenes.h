#pragma once

struct TribeFinderParams {
    static constexpr char scenePath[] = "Scenes.TribeFinderScene";
};

struct TribeManagerParams {
    static constexpr char scenePath[] = "Scenes.TribeManager";
};
