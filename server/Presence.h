#pragma once

#include "server/Account.h"

// Who is there. A person is online for as long as one of his windows listens to his own channel.
namespace standin {

std::string channelOf(int playerId);
bool isOnline(const Call& call, int playerId);
std::vector<Account> peopleOnline(const Call& call);

} // namespace standin
