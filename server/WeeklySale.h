#pragma once

#include "server/Routes.h"

// The shop's week begins on Monday at midnight, by the server's clock. Its last three days have a sale, on other
// products each week.
namespace standin {

struct WeeklySale {
    Seconds startTime = 0;
    Seconds endTime = 0;
    // So much more than usual for the same price.
    int percent = 0;
    // The ids of their shop items.
    std::vector<int> products{};

    bool includes(int itemId) const { return std::ranges::count(products, itemId) > 0; }
    // 0 for another product, and at another time.
    int percentFor(int itemId, Seconds now) const;
    // As the load and the price list write it.
    Json toRow() const { return Json::Array{startTime, endTime, percent}; }
};

// Counts up by one every week.
int shopWeek(const Call& call);
Seconds endOfShopWeek(const Call& call);
// This week's, which may not have begun yet, as the player who asks has it.
WeeklySale weeklySale(const Call& call);
// Gives that player an hour of this week's sale from now on, whatever the day.
void grantSaleHour(Call& call);

} // namespace standin
