/*
 * Works out which sale a player sees from the clock alone, plus one stored row for an hour of his
 * own. weeklySale picks the week's products, sets the common times, and then lets a running hour
 * move them.
 */
#include "server/WeeklySale.h"

namespace standin {

namespace {

constexpr Seconds saleLength = 3 * day;

// The last that a player was given. It has his id.
struct SaleHour {
    static constexpr Sql table = "sale_hours";

    int id = 0;
    Seconds startTime = 0;

    void fields(auto& f)
    {
        f("id", id);
        f("start_time", startTime);
    }
};

// The clock counts from a Thursday.
Seconds sinceFirstMonday(const Call& call)
{
    // The first of January 1970 was a Thursday, three days after a Monday, so at second 0 without
    // an offset this gives three days.
    return call.now + call.utcOffset * minute + 3 * day;
}

} // namespace

int WeeklySale::percentFor(int itemId, Seconds now) const
{
    return includes(itemId) && now >= startTime && now < endTime ? percent : 0;
}

int shopWeek(const Call& call)
{
    return int(sinceFirstMonday(call) / week);
}

Seconds endOfShopWeek(const Call& call)
{
    // At Monday midnight the remainder is 0, and the end is a full week ahead.
    return call.now + week - sinceFirstMonday(call) % week;
}

WeeklySale weeklySale(const Call& call)
{
    // Two gold packs and a nectar pack each.
    const WeeklySale turns[] = {{.percent = 20, .products = {11, 13, 33}},
                                {.percent = 30, .products = {12, 14, 34}},
                                {.percent = 25, .products = {10, 15, 31}},
                                {.percent = 50, .products = {13, 17, 35}}};
    WeeklySale sale = turns[shopWeek(call) % std::ssize(turns)];
    sale.endTime = endOfShopWeek(call);
    sale.startTime = sale.endTime - saleLength;

    const auto own = call.database.find<SaleHour>(call.playerId);
    // An hour from Thursday 23:30 reaches into Friday's sale, so it keeps the common end. One from
    // Tuesday 10:00 ends at 11:00.
    if (own && call.now >= own->startTime && call.now < own->startTime + hour && own->startTime < sale.startTime) {
        // It may run on into everybody's.
        if (own->startTime + hour < sale.startTime)
            sale.endTime = own->startTime + hour;
        sale.startTime = own->startTime;
    }
    return sale;
}

void grantSaleHour(Call& call)
{
    SaleHour own{.id = call.playerId, .startTime = call.now};
    call.database.save(own);
}

} // namespace standin
