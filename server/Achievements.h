#pragma once

#include "server/Account.h"

namespace standin {

// With its gold, if it has any. A player who has it already gets nothing.
void grantAchievement(const Call& call, Account& account, int id);

} // namespace standin
