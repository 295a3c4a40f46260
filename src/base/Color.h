/*
 * Holds a colour as four numbers and derives others from it without changing it. Nothing is
 * clamped, so callers must keep to the range.
 */
#pragma once

// Each part runs from 0 to 1.
struct Color {
    double r = 0;
    double g = 0;
    double b = 0;
    double a = 1;

    // From parts that run to 255.
    static constexpr Color bytes(int r, int g, int b, int a = 255)
    {
        return {r / 255.0, g / 255.0, b / 255.0, a / 255.0};
    }
    // 0xFF8000 gives 255, 128 and 0.
    static constexpr Color hex(int rgb) { return bytes(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255); }
    static constexpr Color grey(double level, double alpha = 1) { return {level, level, level, alpha}; }
    static constexpr Color white(double alpha = 1) { return grey(1, alpha); }
    static constexpr Color black(double alpha = 1) { return grey(0, alpha); }
    static constexpr Color clear() { return black(0); }

    constexpr Color withAlpha(double alpha) const { return {r, g, b, alpha}; }
    // Scales the present alpha, where withAlpha() replaces it: 0.5 faded by 0.5 is 0.25.
    constexpr Color faded(double factor) const { return {r, g, b, a * factor}; }
    constexpr Color operator*(const Color& other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }

    // This colour at share 0, `other` at share 1.
    constexpr Color mixed(const Color& other, double share) const
    {
        // Parts are mixed separately, so going from white to clear() also darkens: halfway is grey
        // 0.5 with alpha 0.5.
        const auto mix = [share](double from, double to) { return from + (to - from) * share; };
        return {mix(r, other.r), mix(g, other.g), mix(b, other.b), mix(a, other.a)};
    }

    bool operator==(const Color&) const = default;
};
