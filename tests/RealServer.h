#pragma once

#include "base/Files.h"
#include "server/DataFolder.h"
#include "tests/Program.h"

#include <chrono>
#include <cstdio>
#include <functional>
#include <list>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>

// Keeps the system from handing a port to another test, while nobody listens on it. A server that names it still can.
class ReservedPort {
public:
    explicit ReservedPort(int port)
    {
        const int yes = 1;
        setsockopt(descriptor_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        const sockaddr_in address{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}};
        bind(descriptor_, reinterpret_cast<const sockaddr*>(&address), sizeof address);
    }
    ~ReservedPort() { close(descriptor_); }
    ReservedPort(const ReservedPort&) = delete;
    ReservedPort& operator=(const ReservedPort&) = delete;

private:
    int descriptor_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

// The grovanta-server program, on ports and in a folder of its own. It runs from the start, and ends with this object.
// It has no computer players, and new ones have had the tutorial.
class RealServer {
public:
    // Port 0 takes any that is free.
    explicit RealServer(int port = 0, int hubPort = 0) : port_(port), hubPort_(hubPort) { start(); }

    // Starts it again, on the same ports and with the same data. Says whether it has become ready.
    bool start()
    {
        if (program_)
            return false;
        program_.emplace(std::vector<std::string>{ownProgram("grovanta-server"), "--data", folder(), "--port",
                                                  std::to_string(port_), "--hub-port", std::to_string(hubPort_),
                                                  "--no-others", "--no-tutorial"});
        firstLine_ = program_->readLine();
        return std::sscanf(firstLine_.c_str(), "ready: https %d, hub %d", &port_, &hubPort_) == 2;
    }

    // Says whether it has ended cleanly. What else it has printed goes to the test's output.
    bool stop(int signal = SIGTERM)
    {
        const bool hasEndedCleanly = program_ && program_->stop(signal);
        program_.reset();
        reserved_.emplace_back(port_);
        reserved_.emplace_back(hubPort_);
        return hasEndedCleanly;
    }

    // What a client needs to find this server and to trust it: directly, or through other ports that lead to it.
    BuildSettings settings() const { return settings(port_, hubPort_); }
    BuildSettings settings(int port, int hubPort) const
    {
        BuildSettings settings = standin::withPorts(BuildSettings::load(), port, hubPort);
        settings.standIn.folder = folder_.path();
        return settings;
    }

    const std::string& folder() const { return folder_.path(); }
    int port() const { return port_; }
    int hubPort() const { return hubPort_; }
    const std::string& firstLine() const { return firstLine_; }

private:
    TemporaryFolder folder_;
    int port_;
    int hubPort_;
    std::list<ReservedPort> reserved_;
    std::optional<Program> program_;
    std::string firstLine_;
};

// Repeats `step` in real time until it returns true. Gives up, and says so, only after far longer than anything takes.
inline bool eventually(const std::function<bool()>& step)
{
    using namespace std::chrono;
    const auto deadline = steady_clock::now() + 60s;
    while (!step()) {
        if (steady_clock::now() > deadline)
            return false;
        std::this_thread::sleep_for(2ms);
    }
    return true;
}
