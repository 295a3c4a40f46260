#include "app/Client.h"
#include "features/battle/FightScenes.h"
#include "server/JoinServer.h"
#include "tests/Learner.h"

#include <SDL.h>
#include <csignal>
#include <stdexcept>
#include <sys/wait.h>
#include <thread>

// A new player's first fight, in the program that players get and on the server that ./play starts. All that he clicks
// and types goes through the window. What he does stands in the game's log, which is all that this prints.

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr auto longestPlay = 4min;
constexpr auto longestFarewell = 30s;
constexpr double speed = 3;
// A point is a pixel, so that places need not be converted.
constexpr const char* windowSize = "568x320";

class MouseAndKeyboard final : public Touchscreen {
public:
    explicit MouseAndKeyboard(Client& client) : client_(client)
    {
        stage.unhandledError.connect(life_, [this](const std::string& error) { error_ = error; });
    }

    void advance(double milliseconds) override
    {
        for (const double end = stage.now() + milliseconds; stage.now() < end;) {
            if (!client_.isRunning() || !error_.empty())
                throw std::runtime_error("The game has ended, or should have: " + error_);
            if (Clock::now() > deadline_)
                throw std::runtime_error("The time is up. This is what he sees:\n" + tree());
            const double start = stage.now();
            client_.turn();
            // The stage runs ahead of the clock, or most of the time would go by with watching.
            for (const double goal = start + speed * (stage.now() - start); stage.now() < goal;)
                stage.step();
        }
    }

    // No lesson of the first fight takes longer than he needs to look again.
    void skip(Seconds) override {}

private:
    void handle(const InputEvent& event) override
    {
        SDL_Event input{};
        if (const auto* touch = std::get_if<Touch>(&event)) {
            const bool isDown = touch->phase == TouchPhase::Began;
            input.type = isDown ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
            input.button.button = SDL_BUTTON_LEFT;
            input.button.state = isDown ? SDL_PRESSED : SDL_RELEASED;
            input.button.x = int(touch->position.x);
            input.button.y = int(touch->position.y);
        } else if (const auto* text = std::get_if<TypedText>(&event)) {
            input.type = SDL_TEXTINPUT;
            SDL_strlcpy(input.text.text, text->text.c_str(), sizeof input.text.text);
        } else if (const auto* key = std::get_if<Key>(&event)) {
            input.type = key->isDown ? SDL_KEYDOWN : SDL_KEYUP;
            input.key.state = key->isDown ? SDL_PRESSED : SDL_RELEASED;
            input.key.keysym.sym = SDL_GetKeyFromName(key->name == "back" ? "Escape" : key->name.c_str());
        }
        SDL_PushEvent(&input);
    }

    Client& client_;
    Life life_;
    std::string error_;
    const Clock::time_point deadline_ = Clock::now() + longestPlay;
};

// Ends once nobody holds a window's lock, and no later than this object.
struct ServerProcess {
    ~ServerProcess()
    {
        for (const auto deadline = Clock::now() + longestFarewell; id > 0; std::this_thread::sleep_for(10ms)) {
            if (waitpid(id, nullptr, WNOHANG) != 0)
                return;
            if (Clock::now() > deadline)
                kill(id, SIGKILL);
        }
    }

    pid_t id = 0;
};

void play(const BuildSettings& settings)
{
    Client client(RunOptions::read(std::vector<std::string>{"--size", windowSize}, settings).value(), settings);
    if (!client.isRunning())
        throw std::runtime_error("The game does not start.");
    MouseAndKeyboard screen(client);
    Learner learner(screen);
    const auto hasWon = [] {
        return mainPlayer.totalQuests > 1 && scenes.previousPath() == BattleAnimationParams::scenePath;
    };
    if (!learner.playUntil(hasWon))
        throw std::runtime_error("The player stands still.");
}

} // namespace

int main()
try {
    const StandInSettings standIn = BuildSettings::load().standIn;
    ServerProcess server;
    standin::FileLock windows = standin::FileLock::ofWindows(standIn);
    server.id = standin::joinServer(standIn, windows);
    play(BuildSettings::load());
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
