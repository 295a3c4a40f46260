#include "server/Calendar.h"

#include "core/Tuning.h"
#include "server/Leagues.h"

#include <chrono>

namespace standin {

namespace {

constexpr Seconds year = 365 * day;

// The only record of its table.
struct Calendar {
    static constexpr Sql table = "calendar";

    int id = 1;
    Seconds skipped = 0;
    // How far the world is ahead of a clock that has been put back, in whole days.
    Seconds lead = 0;
    // The latest time that it has seen, give or take a minute.
    Seconds latest = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("skipped", skipped);
        f("lead", lead);
        f("latest", latest);
    }
};

Calendar calendarOf(Database& database)
{
    return database.find<Calendar>(Calendar().id).value_or(Calendar());
}

std::chrono::month_day localDate(const Call& call)
{
    using namespace std::chrono;
    const year_month_day date(sys_days(days((call.now + call.utcOffset * minute) / ::day)));
    return date.month() / date.day();
}

} // namespace

void skipDays(Database& database, int days)
{
    Calendar calendar = calendarOf(database);
    calendar.skipped += days * day;
    database.save(calendar);
}

// Whichever of a clock's two times is the wrong one, the world goes on from the later, and at the same time of day, or
// all that rests in it would rest longer. If that was the right one, the clock catches up as soon as it is right again.
Seconds dateOf(Database& database, Seconds clock)
{
    Calendar calendar = calendarOf(database);
    const Calendar before = calendar;
    const Seconds time = clock + calendar.skipped;
    // A world that is older than this record may have been through a wrong clock already, at any time of its last week.
    if (calendar.latest == 0)
        if (const Seconds lastWeek = startOfRunningWeek(database); lastWeek > time)
            calendar.latest = lastWeek + 7 * day;
    if (time >= calendar.latest)
        calendar.lead = 0;
    else if (const Seconds pause = time + calendar.lead - calendar.latest; pause < -day || pause > year)
        calendar.lead = (calendar.latest - time + day - 1) / day * day;

    const Seconds now = time + calendar.lead;
    if (now >= calendar.latest + minute)
        calendar.latest = now;
    if (calendar.latest != before.latest || calendar.lead != before.lead)
        database.save(calendar);
    return now;
}

// The new year's look stays all spring, which has none of its own. Summer is the plain one.
Tuning tuningOfTheDay(const Call& call)
{
    using namespace std::chrono;
    const month_day today = localDate(call);
    Tuning tuning = call.tuning;
    tuning.Is_Norouz = today >= March / 21 && today < June / 21;
    tuning.Is_Fall = today >= September / 21 && today < December / 21;
    tuning.Is_Winter = today >= December / 21 || today < March / 21;
    tuning.Can_Open_Local_Ranking = true;
    tuning.StoreCompeition_Myket_StartTimestamp = startOfLeagueWeek(call);
    tuning.StoreCompeition_Myket_EndTimestamp = endOfLeagueWeek(call);
    return tuning;
}

} // namespace standin
