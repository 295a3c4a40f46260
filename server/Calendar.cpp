#include "server/Calendar.h"

#include "core/Tuning.h"
#include "server/Leagues.h"

#include <chrono>

namespace standin {

namespace {

constexpr Seconds minute = 60;
constexpr Seconds day = 86'400;

// The only record of its table.
struct Skipped {
    static constexpr Sql table = "calendar";

    int id = 1;
    Seconds time = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("skipped", time);
    }
};

std::chrono::month_day localDate(const Call& call)
{
    using namespace std::chrono;
    const year_month_day date(sys_days(days((call.now + call.utcOffset * minute) / standin::day)));
    return date.month() / date.day();
}

} // namespace

void skipDays(Database& database, int days)
{
    Skipped skipped{.time = skippedTime(database) + days * day};
    database.save(skipped);
}

Seconds skippedTime(Database& database)
{
    return database.find<Skipped>(Skipped().id).value_or(Skipped()).time;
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
