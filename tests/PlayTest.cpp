/*
 * Runs the play program as separate processes and checks how its windows start, share and outlive
 * a server. The fixture takes ports and a folder from a RealServer, stops that server, and gives
 * its settings to each window through a file named in the environment. The tests read a window's
 * output until the words they wait for come, and some join the same server with a TestGame in this
 * process to look at the player. A file lock tells whether a server runs, and each test ends by
 * waiting until that lock is free.
 */
#include "core/ServerTime.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "tests/FileSizeLimit.h"
#include "tests/RealServer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// The program behind ./play, with real windows that have no display.

namespace {

using standin::FileLock;
using Words = std::vector<std::string>;

class Play : public testing::Test {
protected:
    // Its ports and its folder are for the server that the windows start.
    Play() { place.stop(); }
    // Runs after the test body, whose window handles are destroyed by then, and before the members
    // go, so the settings that name the lock still exist.
    ~Play() override { EXPECT_TRUE(serverEnds()); }

    // Writes the file anew at each call, so a test that changes settings first reaches the windows
    // that it starts afterwards.
    std::string chooseSettings() const
    {
        const std::string path = home.path() + "build-settings.json";
        writeFile(path, Json::from(settings).dump());
        return "GROVANTA_SETTINGS=" + path;
    }

    // env sets the variables for the child alone. Without --documents a window keeps its files
    // under home, through XDG_DATA_HOME.
    std::unique_ptr<Program> play(const Words& options)
    {
        Words words{"env",
                    chooseSettings(),
                    "XDG_DATA_HOME=" + home.path(),
                    "SDL_VIDEODRIVER=offscreen",
                    "SDL_AUDIODRIVER=dummy",
                    "ASAN_OPTIONS=detect_leaks=0",
                    ownProgram("play"),
                    "--size",
                    "284x160"};
        words.insert(words.end(), options.begin(), options.end());
        return std::make_unique<Program>(words);
    }

    // An empty line ends the search with false. Lines passed over go to standard output, so a
    // failed test shows what the window said. What was read is gone, so two waits on one window
    // must follow the order of its output.
    static bool prints(const Program& window, const char* words)
    {
        for (std::string line; !(line = window.readLine()).empty(); std::puts(line.c_str()))
            if (line.find(words) != std::string::npos)
                return true;
        return false;
    }

    static bool starts(const Program& window) { return prints(window, "The game has started"); }

    // The sole lock can't be had while another holds it, so a failed try means that a server is
    // running.
    bool isServerRunning() const { return !FileLock::ofServer(settings.standIn).tryToTake(FileLock::Kind::sole); }
    bool serverEnds() const
    {
        return eventually([this] { return !isServerRunning(); });
    }

    RealServer place;
    BuildSettings settings = place.settings();
    TemporaryFolder home;
    const std::string otherDevice = home.path() + "other/";
};

} // namespace

TEST_F(Play, WindowsThatStartTogetherShareAServerThatEndsWithTheLast)
{
    auto first = play({});
    auto second = play({"--documents", otherDevice});
    ASSERT_TRUE(starts(*first) && starts(*second));
    EXPECT_TRUE(second->stop());

    // This one has surely not started the server.
    auto third = play({"--documents", otherDevice});
    ASSERT_TRUE(starts(*third));
    // SIGKILL can't be caught, so the window runs no code on its way out. The server must still be
    // there for the third, as the visitor shows.
    first->stop(SIGKILL);
    {
        TestGame visitor({.player = TestGame::Who::Fresh, .realServer = settings});
        EXPECT_TRUE(mainPlayer.isLoaded());
    }

    // One that comes while the server is ending gets the next.
    third->stop(SIGKILL);
    auto fourth = play({});
    ASSERT_TRUE(starts(*fourth));
    fourth->stop(SIGKILL);
}

TEST_F(Play, TwoFirstStartsOfOneDeviceMakeOnePlayer)
{
    const auto first = play({"--documents", otherDevice});
    const auto second = play({"--documents", otherDevice});
    ASSERT_TRUE(starts(*first) && starts(*second));
    TestGame game({.documents = otherDevice, .realServer = settings});
    EXPECT_FALSE(game.load());
    // A former restore key would be the trace of a second player. The :: picks the game's
    // settings, which the fixture's member of the same name hides.
    EXPECT_FALSE(::settings.has(Setting::formerRestoreKeys));
}

TEST_F(Play, DaysAndLevelReachAServerThatIsRunning)
{
    const auto first = play({"--skip-days", "30"});
    ASSERT_TRUE(starts(*first));
    // A scene that doesn't exist, and a level without --rich, are refused with the usage. Their 7
    // days must not reach the server, or the sum below would be off.
    EXPECT_TRUE(prints(*play({"--skip-days", "7", "--scene", "Nowhere"}), "usage"));
    EXPECT_TRUE(prints(*play({"--skip-days", "7", "--level", "50"}), "usage"));
    ASSERT_TRUE(starts(*play({"--skip-days", "60", "--rich", "--level", "50", "--documents", otherDevice})));

    TestGame game({.documents = otherDevice, .realServer = settings});
    ASSERT_FALSE(game.load());
    // The days add up over the windows: 30 from the first and 60 from the last make 90. The 600
    // seconds are leeway for the run itself.
    EXPECT_NEAR(serverNow(), std::time(nullptr) + 90 * 86'400, 600);
    EXPECT_EQ(mainPlayer.restoreKey, settings.key("secondSamplePlayer"));
    EXPECT_EQ(mainPlayer.level, 50);
    // The other sample player keeps level 12, so --level didn't touch it.
    ASSERT_FALSE(game.load({.restoreKey = settings.key("samplePlayer")}));
    EXPECT_EQ(mainPlayer.level, 12);
}

TEST_F(Play, ABuildForRealServersGetsNoServerAndNoneOfItsOptions)
{
    settings.standIn.domain.clear();
    for (auto& [type, addresses] : settings.servers)
        addresses.apiHost = "127.0.0.1";
    for (const Words& options : {Words{"--skip-days", "1"}, {"--rich"}, {"--store", "bazar"}, {"--scene", "Cards"}})
        EXPECT_TRUE(prints(*play(options), "usage")) << options[0];

    const auto window = play({"--documents", otherDevice});
    // Waiting for the settings file makes sure that the window has got somewhere before the next
    // line looks for a server. Asked at once, it would find none in any case.
    EXPECT_TRUE(eventually([this] { return fileExists(otherDevice + "settings.txt"); }));
    EXPECT_FALSE(isServerRunning());
}

TEST_F(Play, TakesOtherPortsIfSomebodyElseHasTheUsual)
{
    // Holds both usual ports while the windows start, so their server has to find others.
    const RealServer stranger(place.port(), place.hubPort());
    const auto first = play({});
    const auto second = play({"--documents", otherDevice});
    ASSERT_TRUE(starts(*first) && starts(*second));
    const auto hasPlayer = [](const std::string& folder) {
        return eventually([&] { return !readJsonFile(folder + "settings.txt")[Setting::restoreKey].text().empty(); });
    };
    EXPECT_TRUE(hasPlayer(home.path() + "grovanta/") && hasPlayer(otherDevice));
}

TEST_F(Play, AServerIsWhereTheLastOneWasForTheWindowsThatAreStillOpen)
{
    // Gives the first line of a server that runs without windows. It is then killed, so it can't
    // note its place on a tidy exit.
    const auto runServer = [this] {
        Program server({"env", chooseSettings(), ownProgram("grovanta-server"), "--no-others"});
        const std::string place = server.readLine();
        server.stop(SIGKILL);
        return place;
    };
    std::string first;
    {
        const RealServer stranger(place.port(), place.hubPort());
        first = runServer();
    }
    EXPECT_TRUE(first.starts_with("ready"));
    // The stranger has gone and the usual ports are free again, yet the same line must come back:
    // the last place goes before the usual one.
    EXPECT_EQ(runServer(), first);
}

TEST_F(Play, JoinsAServerOfAnEarlierVersionThatLeavesNoSettings)
{
    const auto first = play({});
    ASSERT_TRUE(starts(*first));
    // Removed while the first window keeps the server alive, so the second finds a server but not
    // this file.
    removeFile(standin::settingsOfWindows(settings.standIn));
    EXPECT_TRUE(starts(*play({"--documents", otherDevice})));
}

// Its log would lie on that disk.
TEST_F(Play, SaysWhyTheServerDoesNotStartOnAFullDisk)
{
    // The limit must be in force before the window starts, so that it holds for the server's files
    // too.
    const FileSizeLimit full(8192);
    EXPECT_TRUE(prints(*play({}), "can't use the database"));
}

// Even root can read neither a folder nor a link to nothing.
TEST_F(Play, EndsBeforeAFileThatItCannotReadIsTakenForMissing)
{
    namespace fs = std::filesystem;
    const std::string traceOfServer = standin::settingsOfWindows(settings.standIn);
    // Cleared first, so that its absence after each round shows that no server was started.
    removeFile(traceOfServer);
    for (const auto& [name, isLink] :
         {std::pair{"settings.txt", false}, {"settings.txt", true}, {"payments.txt", false}}) {
        const std::string path = otherDevice + name;
        removeFile(otherDevice);
        makeFolder(isLink ? otherDevice : path);
        if (isLink)
            fs::create_symlink("/nowhere/settings.txt", path);
        const auto window = play({"--documents", otherDevice, "--skip-days", "1"});
        EXPECT_TRUE(window->readLine().starts_with("Can't read " + path));
        EXPECT_FALSE(window->stop());
        // Still the one entry made above: the window has written nothing beside it.
        EXPECT_EQ(std::distance(fs::directory_iterator(otherDevice), {}), 1);
        EXPECT_FALSE(fileExists(traceOfServer));
    }
}

TEST_F(Play, LeavesNothingBehindHoweverItEnds)
{
    // Children inherit this, so their temporary files land in home, where the loop below can see
    // them. It is unset again because it would reach the programs of later tests.
    setenv("TMPDIR", home.path().c_str(), true);
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
        const auto window = play({});
        EXPECT_TRUE(starts(*window) && window->stop(signal)) << signal;
    }
    unsetenv("TMPDIR");
    for (const auto& entry : std::filesystem::directory_iterator(home.path()))
        EXPECT_FALSE(entry.path().filename().string().starts_with("grovanta-")) << entry.path();
}
