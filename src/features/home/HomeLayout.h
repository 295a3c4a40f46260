#pragma once

#include "scene/Stage.h"

// Where everything on the home screen stands. It is the same in both languages.
namespace HomeLayout {

// ---- The village, on its picture of 570 x 360. The picture is centred on the screen, so every device shows x from 45
// to 525 and y from 20 to 340.

// The middle of the ground under each building. art/drawings/village.js draws the plots at the same places.
inline constexpr Point military{152, 186};
inline constexpr Point battle{262, 178};
inline constexpr Point tribe{374, 180};
inline constexpr Point mine{474, 204};
inline constexpr Point quest{146, 286};
inline constexpr Point cards{238, 312};
inline constexpr Point shop{352, 306};
inline constexpr Point mail{424, 272};

// From the middle of a plot to the lower edge of a building's picture, and to its title.
inline constexpr Point plotToBase{0, 9};
inline constexpr Point plotToTitle{0, 15};

inline constexpr Point cardStack = cards + Point{48, -4};
inline constexpr Point cardsChimney = cards + Point{19, -72};
// Above the mailbox only where the ladder's button lies beneath it: on a screen that is both narrow and low.
inline Point mailTitle()
{
    return mail + (stage.width() < 540 && stage.height() < 340 ? Point{-10, -50} : Point{-4, 10});
}
inline constexpr Point unreadBadge = mail + Point{17, -32};
// The tip of its tail: above the rock, and above the winding wheel of a mine that has one.
inline constexpr Point goldBubble = mine + Point{0, -48};
inline constexpr Point highGoldBubble = mine + Point{0, -84};
// In the order in which they fill.
inline constexpr Point goldHeaps[] = {mine + Point{-38, 0}, mine + Point{-48, 8}, mine + Point{-26, 10},
                                      mine + Point{34, 2}, mine + Point{25, 11}};

inline constexpr Point flag{304, 194};
inline constexpr Point fish{506, 256};
inline constexpr Rect waterfall{532, 104, 20, 122};

struct Cloud {
    Point start;
    double scale;
    // Milliseconds for one way across the sky.
    int time;
};
inline constexpr Cloud clouds[] = {{{90, 22}, 0.9, 150'000},
                                   {{200, 84}, 0.5, 260'000},
                                   {{340, 50}, 0.8, 170'000},
                                   {{470, 26}, 0.6, 210'000},
                                   {{560, 68}, 0.45, 280'000}};

// ---- What lies above the village keeps its distance from a corner of the screen.

struct Pinned {
    Point corner;
    Point offset;

    operator Point() const { return Point{corner.x * stage.width(), corner.y * stage.height()} + offset; }
};

inline constexpr Pinned levelButton{Anchor::topLeft, {100, 28}};
inline constexpr Pinned boostSlots[] = {{Anchor::topLeft, {251, 16}}, {Anchor::topLeft, {251, 41}}};
inline constexpr Pinned chanceBox{Anchor::topLeft, {34, 84}};

inline constexpr Pinned openButton{Anchor::topRight, {-25, 26}};
// The right bar covers it while that is open.
inline constexpr Pinned updateNotice{Anchor::topRight, {-108, 26}};

inline constexpr Pinned lowerRank{Anchor::bottomLeft, {28, -28}};
inline constexpr Pinned adButton{Anchor::bottomLeft, {70, -18}};
inline constexpr Pinned upperRank{Anchor::bottomLeft, {28, -78}};
inline constexpr Pinned storeCompetition{Anchor::bottomLeft, {28, -128}};

inline constexpr Pinned bundle{Anchor::bottomRight, {-34, -35}};
inline constexpr Pinned ladder{Anchor::bottomRight, {-97, -35}};

// ---- On the level button, from its middle.

inline constexpr Point levelWord{-71.5, -10};
inline constexpr Point levelNumber{-71.5, 4};
// The left end of the bar's groove, and of the gold's figure.
inline constexpr Point levelBar{-50.5, -11.5};
inline constexpr Point goldIcon{-37, 11};
inline constexpr Point goldLabel{-26, 11};
inline constexpr Point goldDifference{-4, 45};
inline constexpr Point goldenHour{66, 12};

} // namespace HomeLayout
