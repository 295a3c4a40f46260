/*
 * Computes the experience curve and reads level and progress off it. Both go through
 * `xpForNextLevel`, so they agree on where a level ends.
 */
#include "rules/Levels.h"

#include "core/Tuning.h"
#include "rules/Amounts.h"

std::int64_t Levels::xpForNextLevel(const Tuning& tuning, int level)
{
    return wholeAmount(std::ceil(std::pow(level, tuning.Player_LevelExpo) * tuning.Player_LevelMultiplier));
}

int Levels::levelProgressForLevelAndXP(const Tuning& tuning, int level, std::int64_t xp)
{
    constexpr double farthest = 1e9;
    // If levels 1 and 2 end at 100 and 300, then 150 experience in level 2 is 50 of 200, so 25
    // percent.
    const double start = level > 1 ? double(xpForNextLevel(tuning, level - 1)) : 0;
    const double end = double(xpForNextLevel(tuning, level));
    if (end <= start)
        return 0;
    // Clamped before the cast, as converting a double outside the range of int is undefined.
    return int(std::clamp(std::floor((double(xp) - start) * 100 / (end - start)), -farthest, farthest));
}

int Levels::levelForXP(const Tuning& tuning, std::int64_t xp)
{
    // Only a curve that doesn't rise gets this far.
    constexpr int highest = 100'000;
    int level = 1;
    // Experience equal to a level's end already belongs to the next level.
    while (level < highest && xp >= xpForNextLevel(tuning, level))
        ++level;
    return level;
}
