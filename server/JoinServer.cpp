#include "server/JoinServer.h"

#include "base/Files.h"
#include "base/Strings.h"
#include "platform/Folders.h"

#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <stdexcept>
#include <unistd.h>

namespace standin {

namespace {

// The server may outlive this window and its terminal, so it gets a session of its own. If it can't start it says so
// here, for its log may lie on a full disk.
pid_t startServer()
{
    int pipeEnds[2];
    if (pipe2(pipeEnds, O_CLOEXEC) != 0)
        throw std::runtime_error("The stand-in server could not be started.");
    const pid_t server = fork();
    if (server == 0) {
        setsid();
        dup2(pipeEnds[1], STDOUT_FILENO);
        turnInto("grovanta-server", {"--ends-with-windows"});
    }
    close(pipeEnds[1]);
    char firstLetter = 0;
    const bool isReady = read(pipeEnds[0], &firstLetter, 1) == 1;
    close(pipeEnds[0]);
    if (!isReady)
        throw std::runtime_error("The stand-in server did not start.");
    return server;
}

[[noreturn]] void complainAbout(const std::string& folder)
{
    std::error_code reason;
    std::filesystem::create_directories(folder, reason);
    if (!reason && access(folder.c_str(), W_OK) != 0)
        reason = {errno, std::generic_category()};
    throw std::runtime_error(concat("Can't use the folder ", folder, reason ? ": " + reason.message() : ""));
}

} // namespace

void turnInto(const char* program, std::vector<std::string> words)
{
    std::string path = std::filesystem::read_symlink("/proc/self/exe").replace_filename(program);
    std::vector<char*> arguments{path.data()};
    for (std::string& word : words)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);
    execv(path.c_str(), arguments.data());
    std::perror(path.c_str());
    _exit(1);
}

pid_t joinServer(const StandInSettings& standIn, FileLock& windows)
{
    FileLock start = FileLock::ofStart(standIn);
    if (!windows.waitFor(FileLock::Kind::shared) || !start.waitFor(FileLock::Kind::sole))
        complainAbout(standInFolder(standIn));
    const bool isRunning = !FileLock::ofServer(standIn).tryToTake(FileLock::Kind::sole);
    const pid_t server = isRunning ? 0 : startServer();
    // A server of an earlier version, which an open window keeps running, has the usual ports and leaves no settings.
    if (const std::string found = settingsOfWindows(standIn); fileExists(found))
        setenv("GROVANTA_SETTINGS", found.c_str(), true);
    return server;
}

} // namespace standin
