#pragma once

#include "features/livebattle/LiveBattle.h"
#include "scene/Shape.h"
#include "ui/Theme.h"

// What the views of the board have in common.
namespace BoardLook {

// The dark panels around the arena.
inline Shape::Options panel(Size size)
{
    return {.size = size,
            .radius = 8,
            .fill = Color::hex(0x2c2038).withAlpha(0.85),
            .stroke = Color::hex(0xc98d4c),
            .strokeWidth = 2};
}

constexpr Color colorOf(LiveBattle::AbilityType type)
{
    switch (type) {
    case LiveBattle::AbilityType::Wisdom: return Theme::heroWisdomAbilityFillBarColor;
    case LiveBattle::AbilityType::Blessing: return Theme::heroBlessingAbilityFillBarColor;
    default: return Theme::heroPowerAbilityFillBarColor;
    }
}

} // namespace BoardLook
