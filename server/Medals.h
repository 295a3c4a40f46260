#pragma once

#include "server/Account.h"

namespace standin {

// Gives the player the medals that are due for fights, leagues and the collection. Answers with the new counts, by
// medal.
std::map<int, int> awardMedals(const Call& call, Account& account);

} // namespace standin
