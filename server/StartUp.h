#pragma once

#include "base/Json.h"

namespace standin {

// The "modules_version" of a player load: this server offers every data module as it is built in.
Json modulesVersion();

} // namespace standin
