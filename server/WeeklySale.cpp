#include "server/WeeklySale.h"

namespace standin {

namespace {

constexpr Seconds minute = 60;
constexpr Seconds day = 86'400;
constexpr Seconds week = 7 * day;
constexpr Seconds saleLength = 3 * day;

// The clock counts from a Thursday.
Seconds sinceFirstMonday(const Call& call)
{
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
    return sale;
}

} // namespace standin
