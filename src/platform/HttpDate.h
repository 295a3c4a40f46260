#pragma once

#include "base/Seconds.h"

#include <optional>
#include <string>

// A time as headers and cookies write it: "Thu, 01 Jan 1970 00:00:00 GMT", or one of the older forms.
std::optional<Seconds> parseHttpDate(const std::string& text);
