#pragma once

// How a control takes a new value. `Pace(isAnimated)` makes one of a flag.
enum class Pace : bool { AtOnce, Animated };
