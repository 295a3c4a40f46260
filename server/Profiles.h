#pragma once

#include "server/Account.h"

namespace standin {

// So many of each set's first avatars are everybody's, from set 1 on.
inline const std::vector<int> freeAvatars{10, 10, 5, 3, 2, 2};

// All changes of the profile but that of the name. The body's fields say which is meant.
Answer changeProfile(Call& call, Account& account);

} // namespace standin
