#pragma once

#include "base/Geometry.h"
#include "core/Palette.h"
#include "platform/TextLayout.h"

// The look of the kit's parts, which screens share. The plain colours are in `Palette`.
namespace Theme {

// The outline that all our art has. Texts that stand on pictures are white with this around them.
inline constexpr Color ink = Color::hex(0x3b2113);

// Light letters need that outline, dark ones would drown in it.
constexpr Color outlineFor(Color letters)
{
    return letters.r + letters.g + letters.b > 1.8 ? ink : Color::clear();
}

inline constexpr Font buttonFont = Font::Title;
inline constexpr Color buttonFontColor = Palette::whiteColor;
inline constexpr double buttonFontSize = 12;
inline constexpr char buttonTouchSoundName[] = "Audio/GV-tap.wav";
inline constexpr char buttonBadgeImage[] = "Home/GV-Notifier-Sale.png";
inline constexpr double buttonBadgeRadius = 10;
inline constexpr Font buttonBadgeFont = Font::Text;
inline constexpr double buttonBadgeFontSize = 9;
inline constexpr Color buttonBadgeFontColor = Palette::whiteColor;
inline constexpr Color dimBackgroundOfButtonWithBadgeColor = Color::bytes(30, 34, 20);

inline constexpr double overlayFontContentSize = 12;
inline constexpr Color overlayStrokeColor = Palette::greenColor;
inline constexpr Color overlayBackGroundColor = Palette::whiteColor;
inline constexpr Color overlayStrokeContentBG = Palette::blueColor;
inline constexpr Color overlayContentBG = Palette::lightBlueColor;
inline constexpr Color dialogBoxColor = Palette::whiteColor;
inline constexpr Color dialogTextColor = Palette::blackColor;

inline constexpr char goldIconImage[] = "Navbar/GV-navbar-gold.png";
inline constexpr char nectarIconImage[] = "Navbar/GV-navbar-nectar.png";
inline constexpr Font goldIndicatorFont = Font::Title;
inline constexpr Font tipFont = Font::Title;
inline constexpr double tipFontSize = 12;

inline constexpr Color progressGrooveColor = Color::hex(0x6b3b1f);
inline constexpr Color progressBarColor = Color::hex(0x62c02c);
inline constexpr Color potionBarColor = Color::bytes(114, 220, 197);
inline constexpr Color gainedAttributeColor = Color::bytes(78, 133, 27);
inline constexpr Color heroSceneBackgroundBoxColor = Palette::greenColor;
inline constexpr Color heroPowerAbilityFillBarColor = Color::bytes(234, 36, 36);
inline constexpr Color heroWisdomAbilityFillBarColor = Color::bytes(33, 121, 178);
inline constexpr Color heroBlessingAbilityFillBarColor = Color::bytes(144, 234, 80);

inline constexpr Color playerShieldedStatusColor = Palette::orangeColor;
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
    Color fontColor = Palette::blackColor;
};

// The five text styles, from 1.
constexpr Lettering textStyle(int depth)
{
    constexpr Lettering styles[] = {
        {Font::Title, 16}, {Font::Title, 11.5}, {Font::Title, 18}, {Font::Title, 12}, {Font::Text, 11}};
    return styles[std::clamp(depth, 1, 5) - 1];
}

// Nothing in the game is written or drawn in these.
inline constexpr Color potionBarBorderColor = Palette::blueColor;
inline constexpr Color potionBarLabelColor = Palette::darkBlueColor;
inline constexpr Font overlayFont = Font::Text;
inline constexpr Font overlayFontTitleFont = Font::Title;
inline constexpr double overlayFontTitleSize = 18;
inline constexpr double overlayFontContentTitleSize = 12;
inline constexpr double overlayWarningFontSize = 10;
inline constexpr Color battleAnimationSceneBackgroundColor = Palette::blackColor;

} // namespace Theme
