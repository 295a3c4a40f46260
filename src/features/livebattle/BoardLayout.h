#pragma once

#include "scene/Stage.h"

// Where things stand on the board of a live battle, in content coordinates. The sides of the board are the same in
// every language: the player's is left and below, the enemy's right and above. Only the cards run with the language.
namespace BoardLayout {

inline constexpr double edge = 5;
inline constexpr double gap = 4;
inline constexpr double handHeight = 85;

inline double columnWidth()
{
    return 0.17 * stage.width();
}

// ---- The bar along the bottom: the call for help, the player's cards and the button that plays them.

inline Rect helpPanel()
{
    return {edge, stage.height() - edge - handHeight, columnWidth(), handHeight};
}

inline Rect choosePanel()
{
    return {stage.width() - edge - columnWidth(), helpPanel().top(), columnWidth(), handHeight};
}

inline Rect hand()
{
    return Rect::spanning({helpPanel().right() + gap, helpPanel().top()},
                          {choosePanel().left() - gap, helpPanel().bottom()});
}

// ---- Above it: who has come to help either side, and the two opponents between them.

inline Rect column(bool isOwn)
{
    return {isOwn ? edge : choosePanel().left(), edge, columnWidth(), helpPanel().top() - gap - edge};
}

inline Rect arena()
{
    return Rect::spanning({hand().left(), edge}, {hand().right(), hand().top() - gap});
}

// The power bar lies between the two rows of cards.
inline constexpr double powerBarHeight = 22;
inline constexpr double middleHeight = 40;

inline Rect row(bool isOwn)
{
    const double height = (arena().height - middleHeight) / 2;
    return {arena().left(), isOwn ? arena().bottom() - height : arena().top(), arena().width, height};
}

// Beside the cards, which make room when the hero comes: the player's hero stands left of them, the enemy's right.
// The player's has his abilities above him.
inline double heroWidth(bool isOwn)
{
    return isOwn ? 90 : std::clamp(arena().width - 285, 64.0, 80.0);
}

inline Rect hero(bool isOwn)
{
    const Rect room = row(isOwn);
    return {isOwn ? room.left() : room.right() - heroWidth(isOwn), room.top(), heroWidth(isOwn), room.height};
}

} // namespace BoardLayout
