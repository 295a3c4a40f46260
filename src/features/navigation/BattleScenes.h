#pragma once

// Where a battle begins, in place of the map.
struct OpponentsParams {
    static constexpr char scenePath[] = "Scenes.Battle";

    // Without the navigation bar, and dimmed until the tutorial has explained the picture.
    bool isTutorial = false;

    void fields(auto& f) { f("isTutorial", isTutorial); }
};
