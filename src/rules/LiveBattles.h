#pragma once

#include "base/Seconds.h"

#include <array>
#include <optional>

struct Tuning;

// The clock of a live battle: a long first round and three short ones. Heroes come at any time, and count as one more.
namespace LiveBattles {

inline constexpr int roundCount = 4;
inline constexpr int heroRound = roundCount + 1;
// On each side, besides its main player.
inline constexpr int mostHelpers = 3;

// By the server's clock.
using RoundEnds = std::array<Seconds, roundCount>;
RoundEnds roundEnds(const Tuning& tuning, Seconds start);
// When the server ends a battle: a moment after the clocks of all who take part. A call for help begins its time anew.
Seconds end(const Tuning& tuning, Seconds start, std::optional<Seconds> lastCall);

} // namespace LiveBattles
