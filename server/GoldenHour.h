#pragma once

#include "server/Routes.h"

namespace standin {

// The seconds that are left of the golden hour; 0 outside it. Its times are those of the server's time zone.
Seconds goldenHourLeft(const Call& call);

} // namespace standin
