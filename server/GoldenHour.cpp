#include "server/GoldenHour.h"

#include "core/Tuning.h"
#include "server/Hub.h"

#include <cstdio>

namespace standin {

namespace {

// From "21:00".
Seconds sinceMidnight(const std::string& time)
{
    int hours = 0;
    int minutes = 0;
    std::sscanf(time.c_str(), "%2d:%2d", &hours, &minutes);
    return (hours * 60 + minutes) * minute;
}

// Until the clock next shows `to`, which may be tomorrow.
Seconds timeBetween(Seconds from, Seconds to)
{
    return ((to - from) % day + day) % day;
}

} // namespace

Seconds goldenHourLeft(const Call& call)
{
    const Seconds localNow = call.now + call.utcOffset * minute;
    for (const auto& [row, time] : call.tuning.Golden_Times) {
        const Seconds end = sinceMidnight(time.endTime);
        const Seconds left = timeBetween(localNow, end);
        if (left > 0 && left <= timeBetween(sinceMidnight(time.startTime), end))
            return left;
    }
    return 0;
}

// Tells all who are there when it begins and when it ends. The load tells whoever comes later.
void addGoldenHour(Routes& routes)
{
    routes.everySecond([wasGolden = std::optional<bool>()](Call& call) mutable {
        const Seconds left = goldenHourLeft(call);
        const bool isGolden = left > 0;
        if (std::exchange(wasGolden, isGolden).value_or(isGolden) == isGolden)
            return;
        call.publish(Hub::everyone,
                     {{"push_message_type", "bonus_time"}, {"status", isGolden ? 1 : 0}, {"time_length", left}});
    });
}

} // namespace standin
