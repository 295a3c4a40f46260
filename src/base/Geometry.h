/*
 * Holds the value types for flat geometry: points, sizes, upright rectangles and the affine maps
 * that move them about. Operations return new values and leave their operands alone, so nothing is
 * shared. A rectangle is kept as corner and size, and its other edges are worked out when asked
 * for. Matrices map points and rectangles, and multiplying two matrices chains them, with the one
 * on the right applied first.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string_view>
#include <type_traits>

// Lengths are in points, y grows downwards, angles are in degrees and clockwise.

template <class T>
concept Arithmetic = std::is_arithmetic_v<T>;

constexpr double toRadians(double degrees)
{
    return degrees * std::numbers::pi / 180;
}

struct Point {
    double x = 0;
    double y = 0;

    constexpr Point() = default;
    // Each argument deduces its own type, so whole numbers and fractions can be mixed in braces
    // without a narrowing error.
    constexpr Point(Arithmetic auto x, Arithmetic auto y) : x(x), y(y) {}

    constexpr Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    constexpr Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    constexpr Point operator*(double factor) const { return {x * factor, y * factor}; }
    double length() const { return std::hypot(x, y); }
    bool operator==(const Point&) const = default;
};

struct Size {
    double width = 0;
    double height = 0;

    constexpr Size() = default;
    constexpr Size(Arithmetic auto width, Arithmetic auto height) : width(width), height(height) {}

    // From "1136x640". Empty if the text is anything else.
    static Size parse(std::string_view text);

    constexpr Size operator*(double factor) const { return {width * factor, height * factor}; }
    // One side of zero or less is enough: 5 by 0 is empty.
    constexpr bool isEmpty() const { return width <= 0 || height <= 0; }
    bool operator==(const Size&) const = default;
};

struct Rect {
    double x = 0;
    double y = 0;
    double width = 0;
    double height = 0;

    constexpr Rect() = default;
    constexpr Rect(Arithmetic auto x, Arithmetic auto y, Arithmetic auto width, Arithmetic auto height)
        : x(x), y(y), width(width), height(height)
    {}

    static constexpr Rect around(Point centre, Size size)
    {
        return {centre.x - size.width / 2, centre.y - size.height / 2, size.width, size.height};
    }

    // The corners may come in any order: (5, 1) and (2, 7) give x 2, y 1, width 3, height 6.
    static constexpr Rect spanning(Point a, Point b)
    {
        const Point low{std::min(a.x, b.x), std::min(a.y, b.y)};
        return {low.x, low.y, std::max(a.x, b.x) - low.x, std::max(a.y, b.y) - low.y};
    }

    constexpr double left() const { return x; }
    constexpr double top() const { return y; }
    constexpr double right() const { return x + width; }
    constexpr double bottom() const { return y + height; }
    constexpr Point centre() const { return {x + width / 2, y + height / 2}; }
    constexpr Size size() const { return {width, height}; }
    constexpr double area() const { return width * height; }
    constexpr bool isEmpty() const { return size().isEmpty(); }

    constexpr bool contains(Point point) const
    {
        // All four edges count as inside, so a point on the edge between two neighbours is in
        // both.
        return point.x >= x && point.x <= right() && point.y >= y && point.y <= bottom();
    }

    // Larger by `margin` on every side.
    constexpr Rect grown(double margin) const
    {
        // A negative margin shrinks, and may take a side below zero: width 4 with margin -3 gives
        // -2, which counts as empty.
        return {x - margin, y - margin, width + 2 * margin, height + 2 * margin};
    }

    constexpr Rect joined(const Rect& other) const
    {
        return spanning({std::min(x, other.x), std::min(y, other.y)},
                        {std::max(right(), other.right()), std::max(bottom(), other.bottom())});
    }

    // Empty if the two don't overlap.
    constexpr Rect overlap(const Rect& other) const
    {
        // Sides from 0 to 10 and from 20 to 30 give low.x 20 and a width of 10 - 20, held at 0.
        // Unheld, two negative sides would multiply to a positive area.
        const Point low{std::max(x, other.x), std::max(y, other.y)};
        return {low.x, low.y, std::max(0.0, std::min(right(), other.right()) - low.x),
                std::max(0.0, std::min(bottom(), other.bottom()) - low.y)};
    }

    bool operator==(const Rect&) const = default;
};

// An affine map: x' = a x + c y + tx, y' = b x + d y + ty.
struct Matrix {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    // Scales, then turns, then moves.
    static Matrix placing(Point position, double rotation = 0, double xScale = 1, double yScale = 1)
    {
        const double cos = rotation == 0 ? 1 : std::cos(toRadians(rotation));
        const double sin = rotation == 0 ? 0 : std::sin(toRadians(rotation));
        // A turn of 90 with xScale 2 gives a = 0 and b = 2, but for rounding, so (1, 0) lands on
        // (0, 2): clockwise, as y grows downwards.
        return {cos * xScale, sin * xScale, -sin * yScale, cos * yScale, position.x, position.y};
    }

    Point operator*(Point point) const { return {a * point.x + c * point.y + tx, b * point.x + d * point.y + ty}; }

    // The upright box around the mapped rectangle.
    Rect operator*(const Rect& rect) const
    {
        // Absolute values keep the sides positive when the map mirrors or turns. A 4 by 2 box
        // turned by 90 becomes 0 * 4 + 1 * 2 = 2 wide and 4 high.
        return Rect::around(*this * rect.centre(), {std::abs(a * rect.width) + std::abs(c * rect.height),
                                                    std::abs(b * rect.width) + std::abs(d * rect.height)});
    }

    // `inner` is applied first.
    Matrix operator*(const Matrix& inner) const
    {
        // The inner move is itself scaled and turned by the outer map: a move of 5 inside a scale
        // of 2 with a move of 10 ends at 2 * 5 + 10 = 20.
        const Point origin = *this * Point{inner.tx, inner.ty};
        return {a * inner.a + c * inner.b,
                b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,
                b * inner.c + d * inner.d,
                origin.x,
                origin.y};
    }

    double determinant() const { return a * d - b * c; }

    // A map that flattens everything has no inverse, and gives the identity.
    Matrix inverse() const
    {
        const double det = determinant();
        if (det == 0)
            return {};
        // The last two terms undo the move. Scale 2 with tx 10 gives det 4 and a new tx of -20 / 4
        // = -5, so 20 goes back to 0.5 * 20 - 5 = 5.
        return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
    }

    // The length of the mapped unit step, so the sign is lost: a mirroring scale of -2 reads as 2.
    double xScale() const { return std::sqrt(a * a + b * b); }
    double yScale() const { return std::sqrt(c * c + d * d); }

    bool operator==(const Matrix&) const = default;
};
