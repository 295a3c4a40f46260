#include "app/Game.h"
#include "app/MainLoop.h"
#include "app/RunOptions.h"
#include "base/Files.h"
#include "platform/SystemTransport.h"
#include "scene/Stage.h"

#include <csignal>
#include <cstdio>
#include <ctime>
#include <random>

int main(int argc, char** argv)
{
    BuildSettings settings = BuildSettings::load();
    auto options = RunOptions::read(std::vector<std::string>(argv + 1, argv + argc), settings);
    if (!options) {
        std::fprintf(stderr, "usage: grovanta [options]\n\n%s", RunOptions::describe(settings).c_str());
        return 2;
    }
    // A closed socket or a full quota is a failed call, not the end of the game.
    std::signal(SIGPIPE, SIG_IGN);
    std::signal(SIGXFSZ, SIG_IGN);

    const TemporaryFolder temporary;
    const Folders folders = Folders::with(options->documents, temporary.path());
    options->window.iconFile = folders.art + "Icon@2x.png"; // not art
    const auto window = Window::open(options->window);
    if (!window)
        return 1;

    Device device = Device::detect(folders.documents, window->pixelSize());
    chooseStore(options->storeType, settings, device);
    Game game({.settings = settings,
               .device = device,
               .folders = folders,
               .transport = makeSystemTransport(settings.standIn),
               .speaker = makeSystemSpeaker(folders.art),
               .desktop = window->makeDesktop(),
               .wallClock = [] { return Seconds(std::time(nullptr)); },
               .random = Random(std::random_device()())});
    window->setContentSize(stage.contentSize());
    options->applyToGame();

    game.start();
    for (MainLoop loop(game, *window); !platform.wantsExit;)
        loop.turn();
}
