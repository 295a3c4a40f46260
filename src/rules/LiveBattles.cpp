#include "rules/LiveBattles.h"

namespace LiveBattles {

RoundEnds roundEnds(const Tuning& tuning, Seconds start)
{
    RoundEnds ends{};
    for (int round = 0; round < roundCount; ++round)
        ends[round] = start + tuning.LIVE_BATTLE_FIRST_ROUND_TIME + round * tuning.LIVE_BATTLE_ROUND_TIME;
    return ends;
}

} // namespace LiveBattles
