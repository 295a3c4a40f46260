#pragma once

#include "base/Global.h"

#include <cstdint>
#include <functional>

// The little that the kit knows of the player. The player model sets these functions once, when it is made; until then
// they tell of somebody who has just begun.
struct Wallet {
    std::function<std::int64_t()> gold = [] { return 0; };
    std::function<std::int64_t()> nectar = [] { return 0; };
    // 0 without a tribe.
    std::function<std::int64_t()> tribeGold = [] { return 0; };
    // Whether the bars show the counting display of both currencies in place of the plain gold pill.
    std::function<bool()> rollingGold = [] { return false; };

    std::function<int()> level = [] { return 1; };
    std::function<bool()> hasActiveHero = [] { return false; };

    // Banners, offers and adverts wait for the end of a lesson. `TutorialManager2` adds its own to those that the
    // setting of this name speaks of.
    std::function<bool()> isShowingTutorial = [] { return false; };
    // The setting of this name. Banners are silent without music.
    std::function<bool()> bgMusicEnabled = [] { return true; };
};

inline Wallet& wallet = globalPlace<Wallet>.object;
