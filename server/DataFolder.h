#pragma once

#include "server/Server.h"

// What the programs that meet in the stand-in's folder agree on: the server, and each ./play that shares it.
namespace standin {

// A server on that folder's database, by this machine's clock. Several processes may each have one.
Server::Options optionsForThisMachine(const BuildSettings& settings);

// The build settings with the ports that a server has got, and the file in which it leaves them for its windows.
BuildSettings withPorts(BuildSettings settings, int port, int hubPort);
std::string settingsOfWindows(const StandInSettings& standIn);

// A lock on a file, which belongs to the process. It stays through an `exec`, no child inherits it, and it goes with
// the process however that ends.
class FileLock {
public:
    enum class Kind { shared, sole };

    // Held by the server while it runs.
    static FileLock ofServer(const StandInSettings& standIn) { return {standIn, "server.lock"}; }
    // Shared by the open windows. A server that can have it to itself is no longer needed, and holds it until it has
    // ended: a window that comes just then waits, and starts the next.
    static FileLock ofWindows(const StandInSettings& standIn) { return {standIn, "windows.lock"}; }
    // Held by the window that looks for the server, until that is ready.
    static FileLock ofStart(const StandInSettings& standIn) { return {standIn, "start.lock"}; }

    ~FileLock();
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;

    // Both say whether the lock is now held.
    [[nodiscard]] bool tryToTake(Kind kind);
    [[nodiscard]] bool waitFor(Kind kind);

private:
    FileLock(const StandInSettings& standIn, const char* name);

    bool take(Kind kind, int command);

    int descriptor_ = -1;
};

} // namespace standin
