#pragma once

#include "server/Routes.h"

namespace standin {

// Makes the computer players and their tribes, the same ones everywhere, unless the database has them already.
void provideWorld(Call& call);

} // namespace standin
