/*
 * Derives the ends of a battle's rounds, and of the battle itself, from its start or the last call
 * for help.
 */
#include "rules/LiveBattles.h"

#include "core/Tuning.h"

namespace LiveBattles {

RoundEnds roundEnds(const Tuning& tuning, Seconds start)
{
    RoundEnds ends{};
    // With a start of 100, a first round of 30 and later ones of 10, the rounds end at 130, 140,
    // 150 and 160.
    for (int round = 0; round < roundCount; ++round)
        ends[round] = start + tuning.LIVE_BATTLE_FIRST_ROUND_TIME + Seconds(round) * tuning.LIVE_BATTLE_ROUND_TIME;
    return ends;
}

Seconds end(const Tuning& tuning, Seconds start, std::optional<Seconds> lastCall)
{
    return lastCall ? roundEnds(tuning, *lastCall).back() + 4 : roundEnds(tuning, start).back() + 2;
}

} // namespace LiveBattles
