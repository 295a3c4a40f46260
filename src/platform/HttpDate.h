#pragma once

#include "base/Seconds.h"
#include "platform/Transport.h"

#include <optional>

// A time as headers and cookies write it: "Thu, 01 Jan 1970 00:00:00 GMT", or one of the older forms.
std::optional<Seconds> parseHttpDate(const std::string& text);

// When the sender wrote this reply, by its own clock.
std::optional<Seconds> dateOf(const HttpHeaders& headers);
