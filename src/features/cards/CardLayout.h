#pragma once

#include "base/Geometry.h"

// Where things stand on a frame, in the frame's own points from its top left corner. A card of another size is laid out
// in proportion. The frames are drawn by art/drawings/frames.js: change both together.
struct CardLayout {
    // The room of a text; without any, the look lacks that text.
    struct Field {
        Rect box{};
        double fontSize = 0;
    };

    // The folder of its frames, below "CardView/".
    const char* family;
    Size size;
    double corner;
    Rect picture;
    // A character without a background, in front of its frame. Otherwise the frame lies over the picture.
    bool isNewArt = false;
    Field name{};
    Field power{};
    Field cooldown{};
    // The card's level, as a number or as a row of stars. A hero has its attributes in place of the stars.
    Field rarity{};
    Rect stars{};

    constexpr CardLayout withFamily(const char* other) const
    {
        CardLayout layout = *this;
        layout.family = other;
        return layout;
    }
};

namespace CardLayouts {

inline constexpr CardLayout medium{.family = "Medium Cards",
                                   .size = {98, 133},
                                   .corner = 9,
                                   .picture = {5.5, 16.5, 87, 87},
                                   .name = {{12, 4, 74, 16}, 10},
                                   .power = {{20.5, 110, 31, 17.5}, 12.5},
                                   .cooldown = {{68, 110, 23, 17.5}, 9},
                                   .stars = {12, 96.5, 74, 12}};
inline constexpr CardLayout big = medium.withFamily("Large Cards");

inline constexpr CardLayout liveBattle{.family = "LiveBattle Cards",
                                       .size = medium.size,
                                       .corner = medium.corner,
                                       .picture = medium.picture,
                                       .name = medium.name,
                                       .power = {{11, 107, 76, 21}, 19}};

inline constexpr CardLayout small{.family = "Small Cards",
                                  .size = {60, 80},
                                  .corner = 7,
                                  .picture = {2.5, 4, 55, 55},
                                  .power = {{8, 61.5, 44, 14}, 11}};

inline constexpr CardLayout newMedium{.family = "New Medium Cards",
                                      .size = {119, 133},
                                      .corner = 12,
                                      .picture = {6, 6.5, 107, 120},
                                      .isNewArt = true,
                                      .power = {{19.5, 3, 26, 18}, 13},
                                      .cooldown = {{17, 114, 26, 16}, 9.5},
                                      .rarity = {{94, 111, 18, 16}, 13}};
inline constexpr CardLayout newBig = newMedium.withFamily("New Large Cards");

inline constexpr CardLayout newSmall{.family = "New Small Cards",
                                     .size = small.size,
                                     .corner = small.corner,
                                     .picture = {5.5, 3.5, 49, 55},
                                     .isNewArt = true,
                                     .power = small.power};

} // namespace CardLayouts
