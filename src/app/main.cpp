#include "app/Client.h"

#include <csignal>
#include <cstdio>

int main(int argc, char** argv)
{
    const BuildSettings settings = BuildSettings::load();
    const auto options = RunOptions::read(std::vector<std::string>(argv + 1, argv + argc), settings);
    if (!options) {
        std::fprintf(stderr, "usage: grovanta [options]\n\n%s", RunOptions::describe(settings).c_str());
        return 2;
    }
    if (const std::string complaint = complaintAbout(options->documents); !complaint.empty()) {
        std::fprintf(stderr, "%s\n", complaint.c_str());
        return 1;
    }
    // When its terminal closes the game ends as by any other wish to end it, unless it runs under nohup.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN);
    Client client(*options, settings);
    if (!client.isRunning())
        return 1;
    while (client.isRunning())
        client.turn();
}
