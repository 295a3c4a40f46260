#pragma once

// Nothing in the game leads here: it starts with the loading screen.
struct SplashParams {
    static constexpr char scenePath[] = "Scenes.Splash";
};
