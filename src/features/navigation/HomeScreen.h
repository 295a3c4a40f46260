#pragma once

// What other features ask of the home screen, whether it is shown or hidden:
//
//     if (auto* home = scenes.find<HomeScreen>())
//         home->updateGold(true);
class HomeScreen {
public:
    virtual ~HomeScreen() = default;

    // Draws everything anew from the player: buildings, level, gold, ranks, boosts and offers.
    virtual void updateUI() = 0;
    // Shows the player's gold: with effects, or at once.
    virtual void updateGold(bool sparkle) = 0;
    // An arrow rises from the rank badge.
    virtual void animateRankUp() = 0;
};
