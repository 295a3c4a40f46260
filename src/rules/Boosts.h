#pragma once

#include <cstdint>
#include <optional>

struct Tuning;

// Bought in the shop, it multiplies the experience won or the power of all cards for some hours.
struct Boost {
    enum class Kind { Experience, Power };

    // Of the shop item.
    int id = 0;
    // By the server's clock.
    std::int64_t creationTime = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("created_at", creationTime);
    }
};

namespace Boosts {

std::int64_t endTime(const Tuning& tuning, Boost::Kind kind, const Boost& boost);
// Nothing unless there is a boost, it is of a known kind, and it still runs.
std::optional<double> multiplier(const Tuning& tuning, Boost::Kind kind, const std::optional<Boost>& boost,
                                 std::int64_t now);

} // namespace Boosts
