#pragma once

#include "server/Account.h"

namespace standin {

// Whom a load with that restore key would find. A sample player is made when he is first asked for.
std::optional<Account> accountOfRestoreKey(Call& call, const std::string& key);

} // namespace standin
