#pragma once

// What other features ask of the home screen, whether it is shown or hidden:
//
//     if (auto* home = scenes.find<HomeScreen>())
//         home->updateUI();
class HomeScreen {
public:
    virtual ~HomeScreen() = default;

    // Draws everything anew from the player: buildings, level, gold, ranks, boosts and offers.
    virtual void updateUI() = 0;
    // Shows with effects how the gold has changed. It does so by itself while it is in sight. This is for the way home,
    // and for before `updateUI`, which has no effects.
    virtual void updateGold() = 0;
    // An arrow rises from the rank badge.
    virtual void animateRankUp() = 0;
};
