#pragma once

#include "base/Seconds.h"
#include "core/Tuning.h"

#include <array>

// The clock of a live battle: a long first round and three short ones. Heroes come at any time, and count as one more.
namespace LiveBattles {

inline constexpr int roundCount = 4;
inline constexpr int heroRound = roundCount + 1;

// By the server's clock.
using RoundEnds = std::array<Seconds, roundCount>;
RoundEnds roundEnds(const Tuning& tuning, Seconds start);

} // namespace LiveBattles
