/*
 * Checks how command line words change the start of a game, and how a store, a foreign documents
 * folder and setLevel are dealt with. startWith reads the words against the settings of the
 * platform, applies them and only then starts the game, so a TestGame has to exist before it is
 * called. What came of it is read from the scenes, the recorded load request or the account.
 */
#include "app/RunOptions.h"
#include "core/Build.h"
#include "core/Endpoints.h"
#include "core/FileNames.h"
#include "model/Player.h"
#include "server/Account.h"
#include "tests/Launch.h"

namespace {

void startWith(TestGame& game, const std::vector<std::string>& words)
{
    // value() has no result to give for words that were refused, so this is only for valid ones.
    // Applying comes before start so that the first load already goes by the options.
    RunOptions::read(words, platform.settings).value().applyToGame();
    game.start();
}

} // namespace

TEST(RunOptions, ASceneOpensOnceAfterTheLoad)
{
    // A name works with or without its "Scenes." prefix, and an overlay opens above the home
    // screen.
    for (const auto& [name, screen, overlay] :
         {std::tuple{"Cards", "Scenes.Cards", ""}, {"Scenes.CardOverlay", "Scenes.Home", "Scenes.CardOverlay"}}) {
        TestGame game;
        startWith(game, {"--scene", name});
        EXPECT_TRUE(
            game.advanceUntil([&] { return scenes.currentPath() == screen && scenes.overlayPath() == overlay; }));

        // The wish for a scene is used up by the first load, so a second one must end at home with
        // no overlay.
        launcher.reload();
        ASSERT_TRUE(comesHome(game));
        game.advance(500);
        EXPECT_EQ(scenes.currentPath() + scenes.overlayPath(), "Scenes.Home");
    }
}

TEST(RunOptions, TheSamplePlayerLeavesADeviceItsOwnPlayer)
{
    const auto world = std::make_shared<TestWorld>();
    // This game is a temporary that ends with the statement. Its player stays behind in the
    // world's folder for the next game to find.
    const int owner = TestGame({.player = TestGame::Who::Fresh, .world = world}).account().id;
    TestGame game({.world = world});
    startWith(game, {"--rich", "--documents", world->documents.path()});
    ASSERT_TRUE(comesHome(game));
    // The words ask for the rich sample player, but the folder already has a player and that one
    // is kept.
    EXPECT_EQ(mainPlayer.id, owner);
}

TEST(RunOptions, AStoreComesWithItsKindOfDevice)
{
    constexpr int apple = 1;
    constexpr int android = 2;
    for (const auto& [store, system] :
         {std::pair{"appstore", apple}, {"sibche", apple}, {"google", android}, {"test", android}}) {
        TestGame game({.store = store});
        game.start();
        ASSERT_TRUE(comesHome(game));
        const Json load = game.requests(API_LoadPath).at(0);
        EXPECT_EQ(load["store_type"].text(), store);
        EXPECT_EQ(load["os_type"].integer(), system);
        EXPECT_EQ(platform.device.isIOS(), system == apple);
    }
    // An unknown store makes the whole reading fail rather than fall back to a default.
    EXPECT_FALSE(RunOptions::read(std::vector<std::string>{"--store", "market"}, BuildSettings::load()));
}

TEST(RunOptions, NobodyIsToldToTakeOverSomebodyElsesFolder)
{
    constexpr uid_t user = 1234;
    // Tries the change of owner on a folder of its own first, because the test needs that right
    // and is skipped without it.
    if (const TemporaryFolder folder; chown(folder.path().c_str(), user, 0) != 0)
        GTEST_SKIP() << "Only root can become somebody else.";

    for (const bool isHisHome : {true, false}) {
        const TemporaryFolder home;
        const std::string documents = home.path() + "share/grovanta/";
        ASSERT_TRUE(writeFile(documents + Path_SettingsFile, "{}"));
        // Changes the owner of the outer folder only; "share" inside it still belongs to root. The
        // advice to take it over may be given only if the home is the user's own.
        ASSERT_EQ(chown(home.path().c_str(), isHisHome ? user : 0, 0), 0);
        const std::string end = isHisHome ? "sudo chown -R $USER \"" + home.path() + "share\"" : "without it.";
        const auto readAsUser = [&] {
            // Giving up root cannot be undone, so this runs in the child process of EXPECT_EXIT.
            // _exit hands over the verdict without running the clean-up inherited from the parent.
            const bool isUser = setuid(user) == 0;
            _exit(isUser && complaintAbout(documents).ends_with(end) ? 0 : 1);
        };
        EXPECT_EXIT(readAsUser(), testing::ExitedWithCode(0), "") << end;
    }
}

TEST(SetLevel, MineAndBankComeBackWithTheirLevel)
{
    TestGame game({.player = TestGame::Who::Rich});
    game.setLevel(1);
    // Going down to level 1 takes the mine away, which is what makes its return at level 100 worth
    // checking.
    EXPECT_EQ(game.account().mine.level, 0);
    game.setLevel(100);
    EXPECT_EQ(mainPlayer.level, 100);
    EXPECT_EQ(game.account().mine.level, 1);
    EXPECT_EQ(game.account().bank.level, 1);
}
