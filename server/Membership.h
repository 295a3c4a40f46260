#pragma once

#include "server/Account.h"

// The special membership, whose members may open the chance box every day. It lasts until it is cancelled.
namespace standin {

bool isMember(const Call& call, int playerId);
void admitMember(Call& call, int playerId);
// Those who are no members may open it every third day.
Seconds nextChanceBox(const Call& call, const Account& account);

} // namespace standin
