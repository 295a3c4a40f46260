/*
 * Settles where a server keeps its database and which clock it goes by, and puts its ports into
 * the build settings. The locks use files in the same folder: the constructor opens one without
 * locking it, and both ways to take it end in the same call.
 */
#include "server/DataFolder.h"

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Url.h"
#include "platform/Device.h"
#include "platform/Folders.h"

#include <fcntl.h>
#include <random>
#include <unistd.h>

namespace standin {

Server::Options optionsForThisMachine(const BuildSettings& settings)
{
    return {.settings = settings,
            .clock = steadyTime,
            .random = Random(std::random_device()()),
            .databasePath = standInFolder(settings.standIn) + "server.sqlite",
            .utcOffset = minutesEastOfUtc()};
}

BuildSettings withPorts(BuildSettings settings, int port, int hubPort)
{
    for (auto& [type, addresses] : settings.servers) {
        addresses.apiPort = port;
        addresses.hubPort = hubPort;
    }
    std::string& sibche = settings.services["sibcheBaseUrl"];
    sibche = concat("https://", Url::parse(sibche).host, ':', port, '/');
    return settings;
}

std::string settingsOfWindows(const StandInSettings& standIn)
{
    return standInFolder(standIn) + "build-settings.json";
}

FileLock::FileLock(const StandInSettings& standIn, const char* name)
{
    const std::string folder = standInFolder(standIn);
    makeFolder(folder);
    // Without O_CLOEXEC, since the descriptor has to outlast an `exec`.
    descriptor_ = open((folder + name).c_str(), O_RDWR | O_CREAT, S_IRUSR | S_IWUSR);
}

FileLock::~FileLock()
{
    if (descriptor_ >= 0)
        close(descriptor_);
}

bool FileLock::tryToTake(Kind kind)
{
    return take(kind, F_SETLK);
}

bool FileLock::waitFor(Kind kind)
{
    return take(kind, F_SETLKW);
}

bool FileLock::take(Kind kind, int command)
{
    // Zero for start and length means the whole file, however long. F_SETLK gives up at once if
    // another process is in the way, and F_SETLKW waits.
    struct flock wholeFile {};
    wholeFile.l_type = kind == Kind::shared ? F_RDLCK : F_WRLCK;
    return fcntl(descriptor_, command, &wholeFile) == 0;
}

} // namespace standin
