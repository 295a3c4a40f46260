#pragma once

#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <string>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>
#include <vector>

// One of the game's own programs, which lie where the tests do. Nothing here names a folder when it is compiled, so
// that all checkouts share one compiler cache.
inline std::string ownProgram(const char* name)
{
    return std::filesystem::read_symlink("/proc/self/exe").replace_filename(name);
}

// Another program, running beside the test. It ends with this object.
class Program {
public:
    // The program's name and its arguments.
    explicit Program(std::vector<std::string> words)
    {
        std::vector<char*> arguments;
        for (std::string& word : words)
            arguments.push_back(word.data());
        arguments.push_back(nullptr);

        int pipeEnds[2];
        if (pipe2(pipeEnds, O_CLOEXEC) != 0)
            return;
        process_ = fork();
        if (process_ == 0) {
            // A test that crashes leaves nothing behind.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            dup2(pipeEnds[1], STDOUT_FILENO);
            dup2(pipeEnds[1], STDERR_FILENO);
            execvp(arguments[0], arguments.data());
            _exit(127);
        }
        close(pipeEnds[1]);
        output_ = pipeEnds[0];
    }
    ~Program() { stop(); }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    // Waits for the next line that it prints.
    std::string readLine() const
    {
        std::string line;
        for (char c; read(output_, &c, 1) == 1 && c != '\n';)
            line += c;
        return line;
    }

    // Says whether it has ended cleanly. What else it has printed goes to the test's output.
    bool stop(int signal = SIGTERM)
    {
        if (process_ <= 0)
            return false;
        kill(process_, signal);
        for (char c; read(output_, &c, 1) == 1;)
            lastWords_ += c;
        std::fputs(lastWords_.c_str(), stdout);
        close(output_);
        int status = 0;
        waitpid(std::exchange(process_, 0), &status, 0);
        return WIFEXITED(status) && WEXITSTATUS(status) == 0;
    }

    const std::string& lastWords() const { return lastWords_; }

private:
    pid_t process_ = 0;
    int output_ = -1;
    std::string lastWords_;
};
