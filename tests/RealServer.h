#pragma once

#include "base/BuildSettings.h"
#include "base/Files.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <functional>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

// The grovanta-server program, on ports and in a folder of its own. It runs from the start, and ends with this object.
class RealServer {
public:
    // Port 0 takes any that is free.
    explicit RealServer(int port = 0, int hubPort = 0) : port_(port), hubPort_(hubPort) { start(); }
    ~RealServer() { stop(); }

    // Starts it again, on the same ports and with the same data. Says whether it has become ready.
    bool start()
    {
        const std::string port = std::to_string(port_);
        const std::string hubPort = std::to_string(hubPort_);
        int pipeEnds[2];
        if (process_ != 0 || pipe2(pipeEnds, O_CLOEXEC) != 0)
            return false;
        process_ = fork();
        if (process_ == 0) {
            // A test that crashes leaves no server behind.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            dup2(pipeEnds[1], STDOUT_FILENO);
            dup2(pipeEnds[1], STDERR_FILENO);
            execl(GROVANTA_SERVER, GROVANTA_SERVER, "--data", folder_.path().c_str(), "--port", port.c_str(),
                  "--hub-port", hubPort.c_str(), nullptr);
            _exit(127);
        }
        close(pipeEnds[1]);
        output_ = pipeEnds[0];
        firstLine_.clear();
        for (char c; read(output_, &c, 1) == 1 && c != '\n';)
            firstLine_ += c;
        return std::sscanf(firstLine_.c_str(), "ready: https %d, hub %d", &port_, &hubPort_) == 2;
    }

    // Says whether it has ended cleanly. What else it has printed goes to the test's output.
    bool stop(int signal = SIGTERM)
    {
        if (process_ <= 0)
            return false;
        kill(process_, signal);
        for (char c; read(output_, &c, 1) == 1;)
            std::putchar(c);
        close(output_);
        int status = 0;
        waitpid(std::exchange(process_, 0), &status, 0);
        return WIFEXITED(status) && WEXITSTATUS(status) == 0;
    }

    // What a client needs to find this server and to trust it: directly, or through other ports that lead to it.
    BuildSettings settings() const { return settings(port_, hubPort_); }
    BuildSettings settings(int port, int hubPort) const
    {
        BuildSettings settings = BuildSettings::load();
        settings.standIn.folder = folder_.path();
        for (auto& [type, addresses] : settings.servers) {
            addresses.apiPort = port;
            addresses.hubPort = hubPort;
        }
        return settings;
    }

    int port() const { return port_; }
    int hubPort() const { return hubPort_; }
    const std::string& firstLine() const { return firstLine_; }

private:
    TemporaryFolder folder_;
    int port_;
    int hubPort_;
    pid_t process_ = 0;
    int output_ = -1;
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
