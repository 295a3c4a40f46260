#pragma once

#include "server/Account.h"

namespace standin {

// The "coaching" of a reply. Only a trainer's names a chat room.
Json describeCoaching(const Account& account);
// Those whom he is training.
std::vector<Account> traineesOf(const Call& call, const Account& trainer);

} // namespace standin
