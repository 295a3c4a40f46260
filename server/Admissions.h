#pragma once

#include "server/Account.h"

// Who gets into a tribe, and out of it.
namespace standin {

// All who enter or leave a tribe do it by these two. They save the player, free his cards that work in a military
// building, be it the newcomers' room's, and tell his mates. If it isn't he who asks for it, but an elder, he is told
// too.

// Out of any other tribe first.
void enterTribe(Call& call, Account& player, const TribeRecord& tribe, TribePosition position);
// A chief's place goes to the elder with the most experience, or else to such a member. An empty tribe ends.
void leaveTribe(Call& call, Account& player);

// Requests to join his tribe are no longer his to decide.
void takeRequestsFrom(const Call& call, const Account& player);

// These wait for an answer. They are refused if the same has waited for less than a day.
Answer askForAdmission(Call& call, const Account& player, const TribeRecord& tribe);
Answer inviteInto(Call& call, const TribeRecord& tribe, const Account& elder, const Account& player);

} // namespace standin
