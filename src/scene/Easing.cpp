/*
 * Turns a share of time into a share of the way by one curve per family. The table holds only the
 * "in" forms; `ease` finds the family and form from the enum's value, so both must keep the same
 * order, in threes.
 */
#include "scene/Easing.h"

#include <cmath>
#include <numbers>

namespace {

using std::numbers::pi;

// Four parabolas that meet at height 0, where `t` is 1, 2 and 2.5. Time runs backwards in `t`, so
// the highest arc comes last and ends at 1.
double bounceIn(double time)
{
    const double t = 2.75 * (1 - time);
    const auto arc = [t](double top, double height) { return height - (t - top) * (t - top); };
    return t < 1 ? arc(0, 1) : t < 2 ? arc(1.5, 0.25) : t < 2.5 ? arc(2.25, 0.0625) : arc(2.625, 0.015625);
}

// The "in" form of each family, in the order of the enum. The other two forms follow from it.
constexpr double (*curves[])(double) = {
    [](double t) { return 1 - std::cos(t * pi / 2); },
    [](double t) { return std::pow(t, 2); },
    [](double t) { return std::pow(t, 3); },
    [](double t) { return std::pow(t, 4); },
    [](double t) { return std::pow(t, 5); },
    [](double t) { return std::exp2(10 * t - 10); },
    [](double t) { return 1 - std::sqrt(1 - t * t); },
    [](double t) { return t * t * (2.70158 * t - 1.70158); },
    [](double t) { return -std::exp2(10 * t - 10) * std::sin((10 * t - 10.75) * 2 * pi / 3); },
    bounceIn,
};

} // namespace

double ease(Easing easing, double time)
{
    // Some curves miss the ends: the exponential one gives 2^-10 at 0.
    if (time <= 0 || time >= 1)
        return time <= 0 ? 0 : 1;
    if (easing == Easing::linear)
        return time;
    // `outQuad` has index 4, so family 1 and form 1: at 0.25 it gives 1 - 0.75² = 0.4375.
    const int index = int(easing) - int(Easing::inSine);
    const auto in = curves[index / 3];
    switch (index % 3) {
    case 0: return in(time);
    case 1: return 1 - in(1 - time);
    default: return time < 0.5 ? in(2 * time) / 2 : 1 - in(2 - 2 * time) / 2;
    }
}
