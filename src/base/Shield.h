#pragma once

#include <string>
#include <vector>

// Notes the exception that is being handled. Call it only inside a catch block.
void noteUnhandledError();

// The messages noted since the last call. The stage collects them at the end of each frame.
std::vector<std::string> takeUnhandledErrors();

// Runs a handler so that what it throws ends neither the loop nor the handlers that come after it.
template <class Handler>
void shield(Handler&& handler)
{
    try {
        handler();
    } catch (...) {
        noteUnhandledError();
    }
}
