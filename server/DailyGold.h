#pragma once

#include "server/Account.h"

// The gold that every day brings: for coming back, and for watching adverts. Days begin at midnight, Greenwich time.
namespace standin {

// For the load, before it notes its time. Gives the "daily_reward", which names a day only if this load has paid it,
// or if an earlier one has and its reply may have been lost.
Json payDailyReward(Call& call, Account& account);
// Whoever makes this call has had the reply to his load.
void noteLoadWasRead(Call& call);

// The load's fields that say which networks the player may watch.
Json describeAdverts(const Account& account);

} // namespace standin
