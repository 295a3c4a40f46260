#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "platform/TextLayout.h"

// The look that the kit and the screens share. `Constants` has further colours, some under the same names.
namespace Theme {

namespace colorsSet {
inline constexpr Color whiteColor = Color::bytes(255, 255, 255);
inline constexpr Color yellowColor = Color::bytes(255, 255, 0);
inline constexpr Color blackColor = Color::bytes(0, 0, 0);
inline constexpr Color GreenColor = Color::bytes(0, 128, 0);
inline constexpr Color lightGreenColor = Color::bytes(246, 255, 3);
inline constexpr Color GreenColor1 = Color::bytes(163, 175, 30);
inline constexpr Color grayColor = Color::grey(0.5);
inline constexpr Color darkGreenColor = Color::bytes(45, 106, 61);
inline constexpr Color orangeColor = Color::bytes(255, 185, 0);
inline constexpr Color darkBlueColor = Color::bytes(21, 82, 108);
inline constexpr Color lightBlueColor = Color::bytes(26, 106, 140);
inline constexpr Color sharpRedColor = Color::bytes(255, 5, 1);
inline constexpr Color goldColor = Color::bytes(245, 163, 39);
inline constexpr Color brightGreen = Color::bytes(68, 238, 57);
inline constexpr Color creamColor = Color::bytes(236, 236, 221);
inline constexpr Color sunshineColor = Color::bytes(249, 222, 69).withAlpha(0.5);
inline constexpr Color redColor = Color::bytes(224, 24, 44).withAlpha(0.5);
inline constexpr Color greenColor = Color::bytes(50, 116, 44);
inline constexpr Color darkRed = Color::bytes(55, 3, 3).withAlpha(0.8);
inline constexpr Color heroItemBack = Color::bytes(227, 210, 190).withAlpha(0.9);
inline constexpr Color heroItemStroke = Color::bytes(133, 120, 112).withAlpha(0.5);
inline constexpr Color heroBattleAnimation = Color::bytes(177, 22, 35);
inline constexpr Color regularRedColor = Color::bytes(255, 0, 0);
} // namespace colorsSet

// The outline that all our art has. Texts that stand on pictures are white with this around them.
inline constexpr Color ink = Color::hex(0x3b2113);

// Light letters need that outline, dark ones would drown in it.
constexpr Color outlineFor(Color letters)
{
    return letters.r + letters.g + letters.b > 1.8 ? ink : Color::clear();
}

inline constexpr Font buttonFont = Font::Title;
inline constexpr Color buttonFontColor = colorsSet::whiteColor;
inline constexpr double buttonFontSize = 12;
inline constexpr char buttonTouchSoundName[] = "Audio/GV-tap.wav";
inline constexpr char buttonBadgeImage[] = "Home/GV-Notifier-Sale.png";
inline constexpr double buttonBadgeRadius = 10;
inline constexpr Font buttonBadgeFont = Font::Text;
inline constexpr double buttonBadgeFontSize = 9;
inline constexpr Color buttonBadgeFontColor = colorsSet::whiteColor;
inline constexpr Color dimBackgroundOfButtonWithBadgeColor = Color::bytes(30, 34, 20);
inline constexpr Color timeIndicatorStrokeColor = colorsSet::blackColor;
inline constexpr Color timeIndicatorBackGroundColor = Color::bytes(30, 34, 20);

inline constexpr Font overlayFont = Font::Text;
inline constexpr Font overlayFontTitleFont = Font::Title;
inline constexpr double overlayFontTitleSize = 18;
inline constexpr double overlayFontContentTitleSize = 12;
inline constexpr double overlayFontContentSize = 12;
inline constexpr double overlayWarningFontSize = 10;
inline constexpr Color overlayStrokeColor = Color::bytes(78, 134, 28);
inline constexpr Color overlayBackGroundColor = colorsSet::whiteColor;
inline constexpr Color overlayStrokeContentBG = Color::bytes(174, 215, 238);
inline constexpr Color overlayContentBG = Color::bytes(218, 237, 248);
inline constexpr Color overlayLineSeperatorColor = Color::bytes(21, 82, 108);
inline constexpr Color dialogBoxColor = colorsSet::whiteColor;
inline constexpr Color dialogTextColor = colorsSet::blackColor;

inline constexpr char goldIconImage[] = "Navbar/GV-navbar-gold.png";
inline constexpr char nectarIconImage[] = "Navbar/GV-navbar-nectar.png";
inline constexpr Font goldIndicatorFont = Font::Title;
inline constexpr Font tipFont = Font::Title;
inline constexpr double tipFontSize = 12;

inline constexpr Color progressGrooveColor = Color::hex(0x6b3b1f);
inline constexpr Color progressBarColor = Color::hex(0x62c02c);
inline constexpr Color potionBarColor = Color::bytes(114, 220, 197);
inline constexpr Color potionBarBorderColor = Color::bytes(174, 215, 238);
inline constexpr Color potionBarLabelColor = Color::bytes(21, 82, 108);
inline constexpr Color gainedAttributeColor = Color::bytes(78, 133, 27);
inline constexpr Color heroSceneBackgroundBoxColor = Color::bytes(78, 134, 28);
inline constexpr Color heroPowerAbilityFillBarColor = Color::bytes(234, 36, 36);
inline constexpr Color heroWisdomAbilityFillBarColor = Color::bytes(33, 121, 178);
inline constexpr Color heroBlessingAbilityFillBarColor = Color::bytes(144, 234, 80);

inline constexpr Color battleAnimationSceneBackgroundColor = colorsSet::blackColor;
inline constexpr Color playerShieldedStatusColor = colorsSet::orangeColor;
inline constexpr char battleOutcomeButtonImage[] = "BattleItems/battle_outcome_button.png";
// For what turns somebody away, and for what neither agrees nor refuses.
inline constexpr char redButtonImage[] = "Members/GV-memberlist-leave.png";
inline constexpr char blueButtonImage[] = "Members/GV-memberlist-blue.png";
inline constexpr double battleOutcomeButtonWidth = 100;
inline constexpr double battleOutcomeButtonHeight = 30;

inline constexpr char rizazoCheersSound[] = "Audio/GV-rizazoCheers.wav";
inline constexpr char checkBoxSound[] = "Audio/GV-checkBoxSound.wav";
inline constexpr char goldCollectSoundEffectName[] = "Audio/GV-gold.wav";

struct Lettering {
    Font font;
    double fontSize;
    Color fontColor = colorsSet::blackColor;
};

// The five text styles, from 1.
constexpr Lettering textStyle(int depth)
{
    constexpr Lettering styles[] = {
        {Font::Title, 16}, {Font::Title, 11.5}, {Font::Title, 18}, {Font::Title, 12}, {Font::Text, 11}};
    return styles[std::clamp(depth, 1, 5) - 1];
}

} // namespace Theme
