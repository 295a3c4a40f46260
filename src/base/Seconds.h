#pragma once

#include <cstdint>

// Seconds since 1970, or a number of seconds.
using Seconds = std::int64_t;
