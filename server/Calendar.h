#pragma once

#include "server/Routes.h"

// The server's date: that of its clock, and all the days that have been skipped.
namespace standin {

// For good: the database keeps it, so that it also reaches a server that is running. Later calls have the new time.
void skipDays(Database& database, int days);
Seconds skippedTime(Database& database);

// The server's tuning with the season of its date, and this week as the store league's.
Tuning tuningOfTheDay(const Call& call);

} // namespace standin
