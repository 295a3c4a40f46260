#pragma once

#include "server/Routes.h"

// The special membership, whose members may open the chance box every day. It lasts until it is cancelled.
namespace standin {

bool isMember(const Call& call, int playerId);
void admitMember(Call& call, int playerId);

} // namespace standin
