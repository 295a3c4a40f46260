#pragma once

#include "base/Geometry.h"

// The place of the only button that the film has, and the stage after it.
inline constexpr Rect cornerButton{15, 15, 104, 33};
