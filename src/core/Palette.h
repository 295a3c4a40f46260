/*
 * Holds the shared colours as compile-time constants, grouped by use, so that a screen names a
 * colour instead of repeating its numbers. Nothing here has state or needs an object. Since
 * several screens may use one entry, a change to it shows in all of them.
 */
#pragma once

#include "base/Color.h"

// The colours that screens share.
struct Palette {
    static constexpr Color whiteColor = Color::white();
    static constexpr Color blackColor = Color::black();

    // Texts, the usual one first.
    static constexpr Color darkBlueColor = Color::bytes(21, 82, 108);
    static constexpr Color middleBlueColor = Color::bytes(26, 106, 140);
    static constexpr Color brightBlueColor = Color::bytes(34, 130, 170);
    static constexpr Color darkGreenColor = Color::bytes(45, 106, 61);
    // Equal channels make it a neutral grey.
    static constexpr Color darkGreyColor = Color::bytes(100, 100, 100);

    // Boxes and what frames or divides them.
    static constexpr Color lightBlueColor = Color::bytes(218, 237, 248);
    // Lighter than lightBlueColor by 9, 5 and 2 in its channels.
    static constexpr Color lightBlueColor2 = Color::bytes(227, 242, 250);
    static constexpr Color blueColor = Color::bytes(174, 215, 238);
    static constexpr Color greenColor = Color::bytes(78, 134, 28);
    // An alias: it follows each change to greenColor.
    static constexpr Color greenColorSceneBorder = greenColor;
    static constexpr Color lightGreenColor = Color::bytes(102, 174, 36);
    static constexpr Color creamColor = Color::bytes(236, 236, 221);
    static constexpr Color paperColor = Color::bytes(255, 246, 220);

    // Gains, losses and warnings.
    static constexpr Color brightGreen = Color::bytes(68, 238, 57);
    static constexpr Color limeColor = Color::bytes(152, 203, 26);
    // Differs from regularRedColor by only 5 in green and 1 in blue, but the two are changed
    // separately.
    static constexpr Color sharpRedColor = Color::bytes(255, 5, 1);

    // The frames and rings of lessons.
    static constexpr Color regularRedColor = Color::bytes(255, 0, 0);
    static constexpr Color roseColor = Color::bytes(255, 0, 107);

    // What glows.
    static constexpr Color orangeColor = Color::bytes(255, 185, 0);
    static constexpr Color goldColor = Color::bytes(245, 163, 39);
    // Half transparent, so the shade on screen depends on what lies beneath.
    static constexpr Color sunshineColor = Color::bytes(249, 222, 69).withAlpha(0.5);

    // Heroes.
    static constexpr Color heroItemBack = Color::bytes(227, 210, 190).withAlpha(0.9);
    static constexpr Color heroBattleAnimation = Color::bytes(177, 22, 35);

    // Nothing in the game has these.
    static constexpr Color heroItemStroke = Color::bytes(133, 120, 112).withAlpha(0.5);
    static constexpr Color greyColor = Color::bytes(190, 190, 190);
    static constexpr Color veryDarkBlueColor = Color::bytes(0, 0, 50);
    static constexpr Color leagueInfoBackgroundColor = Color::bytes(226, 226, 225);
    static constexpr Color pinkColor = Color::bytes(250, 96, 160);
    // Given as fractions of 1, not as bytes: about 128, 153 and 51 of 255.
    static constexpr Color newGreenColor = {0.5, 0.6, 0.2};
    // The fourth byte is the alpha: 100 of 255, or about 0.39.
    static constexpr Color lightBlueColor3 = Color::bytes(54, 162, 214, 100);
};
