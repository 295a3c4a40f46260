#pragma once

#include "server/Account.h"

namespace standin {

// The trainers' and trainees' chat. Rooms that are no tribe have ids below 0.
inline constexpr int schoolRoom = -1;

// The "coaching" of a reply. Only a trainer's names a chat room.
Json describeCoaching(const Account& account);
// Whether clients show him the school in place of his chief's messages. The load tells them, and whatever changes his
// tribe.
bool seesSchool(const Account& account);
// Those whom he is training.
std::vector<Account> traineesOf(const Call& call, const Account& trainer);

} // namespace standin
