#include "app/Game.h"
#include "app/MainLoop.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "core/Language.h"
#include "model/Player.h"
#include "model/Setting.h"
#include "platform/SystemTransport.h"
#include "platform/Window.h"
#include "scene/Stage.h"

#include <csignal>
#include <cstdio>
#include <ctime>
#include <random>
#include <span>

namespace {

constexpr const char* usage =
    R"(usage: grovanta [--lang fa|en] [--size 1136x640] [--fullscreen] [--documents FOLDER] [--rich]

  --lang        the language, from now on
  --documents   where this device keeps its files; another folder is another device
  --rich        plays the stand-in server's sample player, on a device of its own

F11 switches to full screen and back. Escape is the back key.
)";

struct Arguments {
    Window::Options window;
    std::string language;
    std::string documents;
    bool isRich = false;
};

std::optional<Arguments> readArguments(std::span<char*> words)
{
    Arguments arguments;
    for (auto word = words.begin(); word != words.end(); ++word) {
        const std::string_view option = *word;
        const bool hasValue = word + 1 != words.end();
        if (option == "--fullscreen")
            arguments.window.isFullScreen = true;
        else if (option == "--rich")
            arguments.isRich = true;
        else if (option == "--lang" && hasValue)
            arguments.language = *++word;
        else if (option == "--documents" && hasValue)
            arguments.documents = *++word;
        else if (option == "--size" && hasValue)
            arguments.window.size = Size::parse(*++word);
        else
            return {};
    }
    if (arguments.documents.empty())
        arguments.documents = Folders::usualDocuments() + (arguments.isRich ? "sample-player/" : "");
    return arguments;
}

// A device that already has a player keeps it: its restore key may be written down nowhere else.
void becomeSamplePlayer()
{
    mainPlayer.loadSettings();
    if (!mainPlayer.settings.has(Setting::restoreKey))
        mainPlayer.saveSetting(Setting::restoreKey, platform.settings.key("samplePlayer"));
}

} // namespace

int main(int argc, char** argv)
{
    auto arguments = readArguments({argv + 1, argv + argc});
    if (!arguments) {
        std::fputs(usage, stderr);
        return 2;
    }
    // A closed socket or a full quota is a failed call, not the end of the game.
    std::signal(SIGPIPE, SIG_IGN);
    std::signal(SIGXFSZ, SIG_IGN);

    const TemporaryFolder temporary;
    const Folders folders = Folders::with(arguments->documents, temporary.path());
    arguments->window.iconFile = folders.art + "Icon@2x.png"; // not art
    const auto window = Window::open(arguments->window);
    if (!window)
        return 1;

    const BuildSettings settings = BuildSettings::load();
    Game game({.settings = settings,
               .device = Device::detect(folders.documents, window->pixelSize()),
               .folders = folders,
               .transport = makeSystemTransport(settings.standIn),
               .speaker = makeSystemSpeaker(folders.art),
               .desktop = window->makeDesktop(),
               .wallClock = [] { return Seconds(std::time(nullptr)); },
               .random = Random(std::random_device()())});
    window->setContentSize(stage.contentSize());
    if (!arguments->language.empty())
        Language.setLanguagePrefrence(arguments->language);
    if (arguments->isRich)
        becomeSamplePlayer();

    game.start();
    for (MainLoop loop(game, *window); !platform.wantsExit;)
        loop.turn();
}
