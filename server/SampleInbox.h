#pragma once

#include "server/Account.h"

namespace standin {

// Leaves the sample player one message of each kind. The people in them are real if the world has any.
void fillSampleInbox(Call& call, const Account& account);

} // namespace standin
