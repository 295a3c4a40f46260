#pragma once

#include "server/DataFolder.h"

#include <string>
#include <sys/types.h>
#include <vector>

// How a window comes to its server.
namespace standin {

// This process becomes another of our programs, which lies beside this one.
[[noreturn]] void turnInto(const char* program, std::vector<std::string> words);

// Takes the window's lock and sees that the server is running. That then runs for as long as any window's lock is held.
// Gives its process if this call has started it, and else 0. Throws if there is no server to be had. From here on
// BuildSettings::load() leads to it, in this process and in what it turns into.
pid_t joinServer(const StandInSettings& standIn, FileLock& windows);

} // namespace standin
