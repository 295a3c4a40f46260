#include "base/Log.h"
#include "tests/TestGame.h"

#include <csignal>
#include <cstdlib>
#include <gtest/gtest.h>

// Fontconfig keeps its data behind offsets in place of pointers, which the leak checker can't follow.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig";
}

extern "C" const char* __lsan_default_options()
{
    return "print_suppressions=0";
}

// Freed memory stays unused until that many megabytes more have been freed. The usual 256 halve the speed.
extern "C" const char* __asan_default_options()
{
    return "quarantine_size_mb=16";
}

int main(int argc, char** argv)
{
    // Tests that run in the background ignore them, and the programs that they start and interrupt would do so too.
    for (const int signal : {SIGINT, SIGHUP})
        std::signal(signal, SIG_DFL);
    testing::InitGoogleTest(&argc, argv);
    Log::printsToConsole = std::getenv("GROVANTA_LOG") != nullptr;
    TestGame::onProblem = [](const std::string& problem) { ADD_FAILURE() << problem; };
    return RUN_ALL_TESTS();
}
