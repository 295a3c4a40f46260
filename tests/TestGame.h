#pragma once

#include "app/Game.h"
#include "app/PlayerLoader.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "tests/LocalTransport.h"
#include "tests/Touchscreen.h"

namespace standin {
struct Account;
}

// What outlasts one run of the game: the clock, the server and the device's files. Give two TestGames the same one,
// one after the other, for a player who leaves and comes back.
//
// Its new players have had the tutorial, until `server.welcome(standin::Newcomers::Beginners)`.
struct TestWorld {
    TestWorld();
    ~TestWorld();

    // A Monday morning in summer, when the village has its plain look.
    static constexpr Seconds beginning = 1'816'592'400;

    double milliseconds = 0;
    Seconds now() const { return beginning + Seconds(milliseconds / 1000 + 1e-6); }

    BuildSettings settings = BuildSettings::load();
    standin::Server server{{.settings = settings, .clock = [this] { return now(); }}};
    TemporaryFolder documents;
};

// The whole game without a window, a socket or a real clock, played by pressing its buttons.
class TestGame : public Touchscreen {
public:
    // Who is loaded when the game begins: the stand-in server's sample player, one who has just had the tutorial, one
    // who has it before him, or nobody. A device that already has a player loads that one for `Fresh` and `New`.
    enum class Who { Rich, Fresh, New, None };

    struct Options {
        // Opened at once, an overlay above the home screen; without one the stage is empty.
        std::string scene{};
        SceneParams params{};
        // Without a choice, `Rich` if there is a scene and `None` if there isn't.
        std::optional<Who> player{};
        // Empty leaves the choice to the game.
        std::string language = "en";
        Device device{};
        // A store type in place of the build's. Those of Apple make the device an iPhone.
        std::string store{};
        std::shared_ptr<TestWorld> world = std::make_shared<TestWorld>();
        // The computer players and their tribes. Without a choice the world gets none.
        std::optional<standin::Others> others{};
        // Another device's files, in place of the world's.
        std::string documents{};
        // The `settings()` of a RealServer, to reach that over real sockets. Frames then take their real time, and the
        // world's server, `hold`, `answer` and `requests` play no part.
        std::optional<BuildSettings> realServer{};
    };

    // Told of each unhandled error that the test hasn't taken, when the game ends.
    static inline void (*onProblem)(const std::string& problem) = nullptr;

    TestGame();
    explicit TestGame(const char* scene, SceneParams params = {});
    explicit TestGame(Options options);
    ~TestGame();

    // From the very beginning, as the program does.
    void start() { game_->start(); }
    // Loads the device's player as the loading screen does, but shows nothing. Gives the failure, if there is one.
    std::optional<Failure> load(LoadRequest request = {});
    // A screen or an overlay, by its row in the table.
    void open(const std::string& path, SceneParams params = {});

    void advance(double milliseconds) override;
    // Moves the wall clock alone, as if the game had been asleep.
    void skip(Seconds seconds) override { world_->milliseconds += seconds * 1000.0; }

    // The effects and tunes that have been played.
    const std::vector<std::string>& sounds() const { return sounds_; }
    std::vector<std::string> takeErrors() { return std::exchange(errors_, {}); }

    standin::Server& server() { return world_->server; }
    // Changes the server's record of the loaded player. The client knows nothing of it until it asks or loads again.
    void changeAccount(const std::function<void(standin::Call&, standin::Account&)>& change);
    standin::Account account();
    // Puts the player at the start of that level, without what is still locked there, and loads the player afresh.
    void setLevel(int level);
    // Puts the player into another group, by what the load is to say from now on, and loads him afresh:
    // `{{"hero_tutorial_at_first", false}, {"hero_tutorial_at_second_quest", true}}`.
    void setSwitches(const Json& switches);
    standin::LocalTransport& transport() { return *transport_; }
    // Whether no answer is on its way. With a real server that can't be known, and counts as true.
    bool isIdle() const { return !transport_ || transport_->isIdle(); }
    void hold() { transport_->hold(); }
    void release() { transport_->release(); }
    void answer(std::string_view path, standin::Substitute substitute)
    {
        transport_->answer(path, std::move(substitute));
    }
    // The same for a repeatable call, which goes out again after a spoiled answer: it gets that one each time.
    void answerEachTry(std::string_view path, const standin::Substitute& substitute);
    std::vector<Json> requests(std::string_view path) const { return transport_->requests(path); }

    Game& game() { return *game_; }

private:
    void handle(const InputEvent& event) override { game_->handle(event); }

    std::shared_ptr<TestWorld> world_;
    TemporaryFolder temporary_;
    std::vector<std::string> sounds_;
    std::vector<std::string> errors_;
    // When the random banner was last put off.
    Seconds lastNotification_ = 0;
    // Null with a real server.
    standin::LocalTransport* transport_ = nullptr;
    std::optional<Game> game_;
};
