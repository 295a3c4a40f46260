#pragma once

#include "server/Account.h"

namespace standin {

// Those that are neither free nor the player's: of that set, from 1, or of all sets.
std::vector<int> missingAvatars(const Account& account, std::optional<int> set = {});
// Gives the player up to three of them, and their ids for the reply's "avatars".
std::vector<int> grantAvatars(Call& call, Account& account, std::optional<int> set = {});

// Every week brings one avatar pack for nothing. They don't add up.
int freeAvatarSlots(const Call& call, const Account& account);
Answer useFreeAvatarSlot(Call& call, Account& account);

} // namespace standin
