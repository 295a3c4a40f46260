#include "tests/TestGame.h"

#include "app/RunOptions.h"
#include "app/Scenes.h"
#include "base/Strings.h"
#include "core/Constants.h"
#include "core/Language.h"
#include "model/GameClock.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Digest.h"
#include "platform/SystemTransport.h"
#include "server/NewAccounts.h"
#include "tests/ScriptedPlayer.h"

#include <stdexcept>
#include <thread>

namespace {

// Writes into the list of the `TestGame`, which is declared before `game_` and therefore outlives
// the speaker.
class NotingSpeaker final : public Speaker {
public:
    explicit NotingSpeaker(std::vector<std::string>& sounds) : sounds_(sounds) {}

    Channel play(const std::string& name) override
    {
        sounds_.push_back(name);
        return 0;
    }
    // Tunes go into the same list as effects, in the order of playing.
    void playMusic(const std::string& name, bool, int) override { play(name); }

private:
    std::vector<std::string>& sounds_;
};

} // namespace

TestWorld::TestWorld()
{
    server.welcome(standin::Newcomers::Graduates);
}

TestWorld::~TestWorld() = default;

TestGame::TestGame() : TestGame(Options{}) {}

TestGame::TestGame(const char* scene, SceneParams params) : TestGame({.scene = scene, .params = std::move(params)}) {}

TestGame::TestGame(Options options) : world_(options.world)
{
    if (options.others && !server().populate(*options.others))
        throw std::runtime_error("the computer players could not be made");
    // This changes the world's server, so a later game on the same world meets it too.
    if (options.player == Who::New)
        server().welcome(standin::Newcomers::Beginners);
    // The platform takes over the transport. `transport_` is a plain pointer to it, good for as
    // long as `game_` keeps it.
    std::unique_ptr<Transport> transport;
    if (options.realServer)
        transport = makeSystemTransport(options.realServer->standIn);
    else
        transport.reset(transport_ = new standin::LocalTransport(server(), [this] { return world_->milliseconds; }));
    // The device's id is a hash of this path, so two games on one world count as the same device
    // and the second finds its player again.
    const std::string documents = options.documents.empty() ? world_->documents.path() : options.documents;
    // As in the program, another folder is another device.
    options.device.id = sha512Hex(documents).substr(0, 32);
    // A copy, so that a store chosen for this game leaves the world's settings as they were.
    BuildSettings build = options.realServer.value_or(world_->settings);
    chooseStore(options.store, build, options.device);
    // The documents belong to the world and outlast this game, while the temporary folder goes
    // with it.
    game_.emplace(Platform{.settings = build,
                           .device = options.device,
                           .folders = Folders::with(documents, temporary_.path()),
                           .transport = std::move(transport),
                           .speaker = std::make_unique<NotingSpeaker>(sounds_),
                           .wallClock = [this] { return world_->now(); }});
    stage.unhandledError.connect(stage.life, [this](const std::string& error) { errors_.push_back(error); });
    if (!options.language.empty())
        Language.setLanguagePrefrence(options.language);

    const Who player = options.player.value_or(options.scene.empty() ? Who::None : Who::Rich);
    if (player != Who::None) {
        // `Fresh` and `New` both load with an empty key; what sets them apart is the welcome
        // chosen on the server above.
        if (const auto failure = load({.restoreKey = player == Who::Rich ? platform.settings.key("samplePlayer") : ""}))
            throw std::runtime_error("the player could not be loaded: " + failure->text);
        // As if the game had come up.
        settings.isFirstOppening = false;
    }
    if (!options.scene.empty())
        open(options.scene, std::move(options.params));
}

TestGame::~TestGame()
{
    // Errors that a test has taken are no longer in these lists. Without `onProblem` the rest are
    // dropped silently.
    for (const auto& errors : {takeErrors(), takeUnhandledErrors()})
        for (const std::string& error : errors)
            if (onProblem)
                onProblem("unhandled error: " + error);
}

std::optional<Failure> TestGame::load(LoadRequest request)
{
    // Starts as a failure, so a load that calls neither function back is reported as well. It is
    // shared because the callbacks may outlive this call.
    const auto outcome = std::make_shared<std::optional<Failure>>(Failure{"the load did not end"});
    request.delegate = {.didFinishLoading = [outcome] { outcome->reset(); },
                        .failedToLoad = [outcome](const Failure& failure) { *outcome = failure; }};
    playerLoader.loadPlayer(std::move(request));
    // Waits for the answers still on their way too, so that the test begins with nothing pending.
    advanceUntil([this] { return !playerLoader.isLoading() && isIdle(); });
    if (!*outcome)
        gameClock.startCooldownTimer();
    return *outcome;
}

void TestGame::changeAccount(const std::function<void(standin::Call&, standin::Account&)>& change)
{
    standin::changeAccount(server(), mainPlayer.id, change);
}

void TestGame::setLevel(int level)
{
    changeAccount([level](standin::Call& call, standin::Account& account) { standin::setLevel(call, account, level); });
    // By its key, for a plain load would keep the buildings.
    load({.restoreKey = mainPlayer.restoreKey});
}

void TestGame::answerEachTry(std::string_view path, const standin::Substitute& substitute)
{
    // The first try comes on top of the retries, hence `<=`: with 3 retries, 4 answers are laid
    // ready.
    for (int tries = 0; tries <= Constants.API_RetryCount; ++tries)
        answer(path, substitute);
}

void TestGame::setSwitches(const Json& switches)
{
    // Switches that aren't named keep their values.
    changeAccount([&switches](standin::Call&, standin::Account& account) {
        for (const auto& [name, value] : switches.members())
            account.switches.set(name, value);
    });
    // The game keeps some of them until it has another player.
    load({.restoreKey = mainPlayer.restoreKey});
}

standin::Account TestGame::account()
{
    return server().database().find<standin::Account>(mainPlayer.id).value();
}

// The banner is put off only while the setting still holds what was last written here, or 0 at
// first. A test that saves another time keeps it.
void TestGame::open(const std::string& path, SceneParams params)
{
    // The home screen's random banner would lie over whatever is being tested. A test that wants it has its own time.
    if (mainPlayer.isLoaded() && settings[Setting::lastNotification].int64() == lastNotification_)
        settings.saveSetting(Setting::lastNotification, lastNotification_ = platform.wallClock());
    const SceneRow* row = scenes.row(path);
    if (!row)
        throw std::runtime_error("there is no scene " + path);
    // An overlay needs a screen beneath it, but one that is already open stays.
    if (row->kind == SceneRow::Kind::Overlay && !scenes.current())
        scenes.gotoScene("Scenes.Home");
    openScene(*row, std::move(params));
    // An overlay takes no touches before it has begun to pop in.
    advance(Stage::frameTime);
}

void TestGame::advance(double milliseconds)
{
    // Rounds up to whole frames: if a frame took 20 ms, 50 ms would run 3. The small subtraction
    // keeps a rounding error in the division from adding a frame to an exact multiple.
    for (long frames = std::lround(std::ceil(milliseconds / Stage::frameTime - 1e-6)); frames > 0; --frames) {
        // The clock moves first, so the step already sees the new time.
        world_->milliseconds += Stage::frameTime;
        // A real server answers in real time, so the frames must not run ahead of it.
        if (!transport_)
            std::this_thread::sleep_for(std::chrono::duration<double, std::milli>(Stage::frameTime));
        game_->step();
    }
}
