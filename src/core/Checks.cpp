/*
 * Lets a condition that holds pass through, and turns one that fails into an exception in debug
 * mode, otherwise into a log line and an analytics event.
 */
#include "core/Checks.h"

#include "base/Log.h"
#include "core/Analytics.h"

#include <stdexcept>

bool checkAssert(bool condition, std::string_view message, std::string_view tag)
{
    if (condition)
        return true;
    if (Log::_debugMode)
        throw std::logic_error(concat(message, " , ", tag));
    log("error", message, tag);
    Analytics::logEvent(concat("Fail ", tag), {{"message", message}});
    return false;
}
