#include "app/Client.h"

#include <cstdio>

int main(int argc, char** argv)
{
    const BuildSettings settings = BuildSettings::load();
    const auto options = RunOptions::read(std::vector<std::string>(argv + 1, argv + argc), settings);
    if (!options) {
        std::fprintf(stderr, "usage: grovanta [options]\n\n%s", RunOptions::describe(settings).c_str());
        return 2;
    }
    Client client(*options, settings);
    if (!client.isRunning())
        return 1;
    while (client.isRunning())
        client.turn();
}
