#pragma once

enum class Easing {
    linear,
    // clang-format off
    inSine,    outSine,    inOutSine,
    inQuad,    outQuad,    inOutQuad,
    inCubic,   outCubic,   inOutCubic,
    inQuart,   outQuart,   inOutQuart,
    inQuint,   outQuint,   inOutQuint,
    inExpo,    outExpo,    inOutExpo,
    inCirc,    outCirc,    inOutCirc,
    inBack,    outBack,    inOutBack,
    inElastic, outElastic, inOutElastic,
    inBounce,  outBounce,  inOutBounce,
    // clang-format on
};

// The share of the way at a share of the time: exactly 0 at 0 and 1 at 1, and in between perhaps beyond them.
double ease(Easing easing, double time);
