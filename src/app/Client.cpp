#include "app/Client.h"

#include "base/Files.h"
#include "platform/SystemTransport.h"
#include "scene/Stage.h"

#include <csignal>
#include <random>

namespace {

// Static, so that it also goes when the window system ends the program, as it does when the player logs out.
const std::string& temporaryFolder()
{
    static const TemporaryFolder folder;
    return folder.path();
}

std::unique_ptr<Window> openWindow(Window::Options options, const Folders& folders)
{
    options.iconFile = folders.art + "Icon@2x.png"; // not art
    return Window::open(options);
}

} // namespace

Client::Client(const RunOptions& options, BuildSettings settings)
    : folders_(Folders::with(options.documents, temporaryFolder())), window_(openWindow(options.window, folders_))
{
    if (!window_)
        return;
    // A closed socket or a full quota is a failed call, not the end of the game.
    std::signal(SIGPIPE, SIG_IGN);
    std::signal(SIGXFSZ, SIG_IGN);

    Device device = Device::detect(folders_.documents, window_->pixelSize());
    chooseStore(options.storeType, settings, device);
    game_.emplace(Platform{.settings = settings,
                           .device = device,
                           .folders = folders_,
                           .transport = makeSystemTransport(settings.standIn),
                           .speaker = makeSystemSpeaker(folders_.art),
                           .desktop = window_->makeDesktop(),
                           .wallClock = steadyTime,
                           .random = Random(std::random_device()())});
    window_->setContentSize(stage.contentSize());
    options.applyToGame();
    game_->start();
    loop_.emplace(*game_, *window_);
}
