#pragma once

#include "server/Account.h"

// Who is there. A person is online for as long as one of his windows listens to his own channel.
namespace standin {

std::string channelOf(int playerId);
bool isOnline(const Call& call, int playerId);
std::vector<Account> peopleOnline(const Call& call);

// What his tribe sees of him: online, unless he is invisible.
PlayerStatus statusForMates(const Call& call, const Account& account);
// Pushes it to them, after a change.
void tellMates(Call& call, const Account& account);
std::string channelOfTribe(int tribeId);

} // namespace standin
