/*
 * Keeps the messages of caught exceptions in one list per thread, which noting appends to and
 * taking empties, so a thread collects only its own.
 */
#include "base/Shield.h"

#include <exception>
#include <utility>

namespace {

std::vector<std::string>& unhandledErrors()
{
    thread_local std::vector<std::string> errors;
    return errors;
}

} // namespace

void noteUnhandledError()
{
    try {
        // Rethrows the exception being handled to learn its type. With none being handled, this
        // would end the program.
        throw;
    } catch (const std::exception& error) {
        unhandledErrors().emplace_back(error.what());
    } catch (...) {
        unhandledErrors().emplace_back("unknown error");
    }
}

std::vector<std::string> takeUnhandledErrors()
{
    return std::exchange(unhandledErrors(), {});
}
