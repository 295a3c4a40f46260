#pragma once

#include "server/Routes.h"

// The server's date: that of the machine's clock, and all the days that have been skipped. It never goes back by more
// than a day, whatever happens to that clock, so nothing that the server keeps is ever dated much later than now.
namespace standin {

// For good: the database keeps it, so that it also reaches a server that is running. Later calls have the new time.
void skipDays(Database& database, int days);
// What the machine's clock means to the server.
Seconds dateOf(Database& database, Seconds clock);

// The server's tuning with the season of its date, and this week as the store league's.
Tuning tuningOfTheDay(const Call& call);

} // namespace standin
