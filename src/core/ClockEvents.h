#pragma once

#include "base/Global.h"
#include "base/Signal.h"

// The beat that countdowns follow. The game clock (model/GameClock.h) sends it once the player has loaded.
struct ClockEvents {
    Signal<> click;
    Signal<> minClick;
    Signal<> cooldown;
};

// Every second, when the cards' cooldowns are up to date.
inline Signal<>& clickEvent = globalPlace<ClockEvents>.object.click;
// Every minute.
inline Signal<>& minClickEvent = globalPlace<ClockEvents>.object.minClick;
// In a second in which some of the player's cards became ready: once, and before that second's click.
inline Signal<>& cooldownEvent = globalPlace<ClockEvents>.object.cooldown;
