/*
 * Reckons a boost's end from its creation and the duration of its kind, and gives its multiplier
 * until then.
 */
#include "rules/Boosts.h"

#include "core/Tuning.h"
#include "data/Table.h"
#include "rules/Amounts.h"

std::int64_t Boosts::endTime(const Tuning& tuning, Boost::Kind kind, const Boost& boost)
{
    const int duration = kind == Boost::Kind::Power ? tuning.POWER_BOOST_TOTAL_TIME : tuning.XP_BOOST_TOTAL_TIME;
    return wholeAmount(double(boost.creationTime) + duration);
}

std::optional<double> Boosts::multiplier(const Tuning& tuning, Boost::Kind kind, const std::optional<Boost>& boost,
                                         std::int64_t now)
{
    // The end itself is already too late: created at 1000 with a duration of 100, it last works at
    // 1099.
    if (!boost || now >= endTime(tuning, kind, *boost))
        return {};
    const double* found = findRow(tuning.BOOST_MULTIPLIERS, boost->id);
    return found ? std::optional(*found) : std::nullopt;
}
