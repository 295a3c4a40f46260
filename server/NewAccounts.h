#pragma once

#include "server/Account.h"

// Both save the account that they give.
namespace standin {

// What every temporary name holds. The client asks for a real one as long as it sees it.
inline constexpr char temporaryNameMark[] = "NEWBIE";

// Somebody who begins now, under a temporary name.
Account makeNewPlayer(Call& call);
// Somebody who has played for a while and has some of everything, for looking at all the screens.
Account makeSamplePlayer(Call& call);

} // namespace standin
