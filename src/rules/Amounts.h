#pragma once

#include "base/Bounds.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

// Rounds down. A hero's level or a server's factor can give more than any integer holds, or no number at all.
inline std::int64_t wholeAmount(double amount)
{
    return amount > 0 ? std::int64_t(std::min<double>(amount, Bounds::largestAmount)) : 0;
}

// Rounds up the product with a factor of a few decimals. A plain `ceil` would take 50 x 1.1 for a hair over 55.
inline std::int64_t timesRoundedUp(double amount, double factor)
{
    constexpr double scale = 10'000;
    return wholeAmount(std::ceil(amount * std::round(factor * scale) / scale));
}
