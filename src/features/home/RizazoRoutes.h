#pragma once

#include "base/Geometry.h"
#include "scene/Easing.h"

#include <vector>

// A way through the village. Its places are those of the walker's feet on the village's picture.
struct RizazoRoute {
    enum class Walk { front, back, left, right };
    enum class Layer { before, behind };

    // A leg to where the walker stands already is a pause.
    struct Leg {
        Walk walk;
        int time;
        Point to;
        Layer layer = Layer::before;
        Easing easing = Easing::linear;
    };

    Point start;
    std::vector<Leg> legs;
    // If not 0, the walker stays at the end for good, and paces between there and a point so far to the left.
    double paceWidth = 0;
};

inline constexpr int rizazoRouteCount = 15;

// By its number, from 1.
const RizazoRoute& rizazoRoute(int sequenceId);
