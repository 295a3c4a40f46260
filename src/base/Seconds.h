#pragma once

#include <cstdint>

// Seconds since 1970, or a number of seconds.
using Seconds = std::int64_t;

inline constexpr Seconds minute = 60;
inline constexpr Seconds hour = 60 * minute;
inline constexpr Seconds day = 24 * hour;
inline constexpr Seconds week = 7 * day;
