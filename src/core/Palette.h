#pragma once

#include "base/Color.h"

// The colours that screens share, read as `Constants.darkBlueColor`. The theme has others under some of these names.
struct Palette {
    static constexpr Color veryDarkBlueColor = Color::bytes(0, 0, 50);
    static constexpr Color darkBlueColor = Color::bytes(21, 82, 108);
    static constexpr Color darkGreenColor = Color::bytes(45, 106, 61);
    static constexpr Color pinkColor = Color::bytes(250, 96, 160);
    static constexpr Color newGreenColor = {0.5, 0.6, 0.2};
    static constexpr Color greyBlueColor = Color::bytes(195, 213, 217);
    static constexpr Color whiteColor = Color::white();
    static constexpr Color greenColorSceneBorder = Color::bytes(78, 134, 28);
    static constexpr Color blackColor = Color::bytes(57, 57, 57);
    static constexpr Color lightBlueColor = Color::bytes(218, 237, 248);
    static constexpr Color lightBlueColor2 = Color::bytes(227, 242, 250);
    static constexpr Color blueColor = Color::bytes(174, 215, 238);
    static constexpr Color greenColor = Color::bytes(78, 134, 28);
    static constexpr Color lightGreenColor = Color::bytes(102, 174, 36);
    static constexpr Color brightBlueColor = Color::bytes(34, 130, 170);
    static constexpr Color lightGreyColor = Color::bytes(230, 230, 230);
    static constexpr Color darkGreyColor = Color::bytes(100, 100, 100);
    static constexpr Color greyColor = Color::bytes(190, 190, 190);
    static constexpr Color brightGreenColor = Color::bytes(152, 203, 26, 200);
    static constexpr Color lightBlueColor3 = Color::bytes(54, 162, 214, 100);
    static constexpr Color redColor = Color::bytes(255, 0, 107);
    static constexpr Color yellowColor = Color::bytes(240, 57, 0);
    static constexpr Color leagueInfoBackgroundColor = Color::bytes(226, 226, 225);
};
