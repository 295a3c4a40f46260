#pragma once

#include "features/livebattle/LiveBattle.h"
#include "ui/Theme.h"

// The colour by which an ability is known all over the board.
constexpr Color colorOf(LiveBattle::AbilityType type)
{
    switch (type) {
    case LiveBattle::AbilityType::Wisdom: return Theme::heroWisdomAbilityFillBarColor;
    case LiveBattle::AbilityType::Blessing: return Theme::heroBlessingAbilityFillBarColor;
    default: return Theme::heroPowerAbilityFillBarColor;
    }
}
