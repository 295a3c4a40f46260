#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "platform/Picture.h"
#include "platform/TextLayout.h"

#include <memory>
#include <variant>
#include <vector>

// One frame as plain values, from back to front. The stage makes it, and it is drawn only if it differs from the last.

struct PictureDraw {
    const Picture* picture = nullptr;
    // The part of the picture to show, in shares of its width and height.
    Rect source{0, 0, 1, 1};
    Color tint = Color::white();
    // Nine-slice: corners of this many points of the picture keep their shape.
    double corner = 0;
    // From -1 (black) to 1.
    double brightness = 0;
    // The share that is shown, clockwise from twelve o'clock.
    double wipe = 1;
    // Grey before the tint.
    bool isMonotone = false;
    // Adds its light to what lies below.
    bool glows = false;

    bool operator==(const PictureDraw&) const = default;
};

struct TextDraw {
    std::shared_ptr<const TextLayout> layout{};
    TextPaint paint{};

    bool operator==(const TextDraw&) const = default;
};

// A rectangle; with enough radius a circle.
struct ShapeDraw {
    double radius = 0;
    Color fill{};
    Color stroke{};
    double strokeWidth = 0;

    bool operator==(const ShapeDraw&) const = default;
};

// Rays from the centre that fade outwards.
struct SunbeamDraw {
    Color color{};

    bool operator==(const SunbeamDraw&) const = default;
};

// From one colour in the middle to the other at the box's edge.
struct RadialGradientDraw {
    Color inner{};
    Color outer{};
    // Where the change begins, as a share of the box's size.
    double innerRadius = 0;

    bool operator==(const RadialGradientDraw&) const = default;
};

// What lies between these two shows only through the mask. Both carry the mask's box.
struct MaskBegin {
    bool operator==(const MaskBegin&) const = default;
};
struct MaskEnd {
    const Picture* picture = nullptr;

    bool operator==(const MaskEnd&) const = default;
};

struct DrawItem {
    using Content = std::variant<PictureDraw, TextDraw, ShapeDraw, SunbeamDraw, RadialGradientDraw, MaskBegin, MaskEnd>;

    // Takes `box` into content coordinates, in which `clip` is given.
    Matrix matrix;
    Rect box;
    Rect clip;
    double alpha;
    Content content;

    bool operator==(const DrawItem&) const = default;
};

using DrawList = std::vector<DrawItem>;
