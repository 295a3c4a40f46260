#pragma once

#include <cstdint>

struct Tuning;

// Experience is a player's total since the start; levels count from 1.
namespace Levels {

// The experience at which that level is complete.
std::int64_t xpForNextLevel(const Tuning& tuning, int level);
// The percent of the level that is done. Experience outside the level gives less than 0 or more than 100.
int levelProgressForLevelAndXP(const Tuning& tuning, int level, std::int64_t xp);
int levelForXP(const Tuning& tuning, std::int64_t xp);

} // namespace Levels
