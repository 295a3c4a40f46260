#pragma once

#include "server/Account.h"

namespace standin {

bool isAtStartOfTutorial(const Account& account);
// Adds to a load's reply where the tutorial goes on.
void describeTutorial(const Account& account, Json& data);

} // namespace standin
