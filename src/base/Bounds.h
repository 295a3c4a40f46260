#pragma once

#include <cstdint>

// No number comes out of JSON beyond these, so plain arithmetic is safe with whatever a server or a file has said.
namespace Bounds {

// Amounts and times, on either side of 0. Thousands of them can be added up, and seconds turned into milliseconds.
inline constexpr std::int64_t largestAmount = 1'000'000'000'000'000;

// Ids, levels and counts. Ids need nearly all of an int, so there is room for a step or a difference, but not for a sum
// or a product: reckon those in 64 bits.
inline constexpr int smallestInt = -100'000'000;
inline constexpr int largestInt = 2'000'000'000;

} // namespace Bounds
