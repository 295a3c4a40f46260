/*
 * Plays the whole start of the app, from the loading screen to the scene where the player ends up,
 * and checks the alerts, overlays, requests and saved keys on the way. A test first queues what
 * the server is to answer, then calls start() or reload(), and advances the clock until
 * comesHome() or showsAlert() holds. A second TestGame on the same world or folder is a later
 * start on the same device. Settings, scenes and mainPlayer are globals that such a start fills
 * anew, so values to compare are copied beforehand.
 */
#include "app/Launcher.h"
#include "app/SplashParams.h"
#include "core/ClockEvents.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/FileNames.h"
#include "core/Language.h"
#include "core/Network.h"
#include "data/BaseAchievements.h"
#include "data/GameData.h"
#include "features/chat/MessagePipe.h"
#include "features/navigation/AccountScenes.h"
#include "features/tutorial/TutorialManager.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "scene/ProgressView.h"
#include "server/Account.h"
#include "tests/FileSizeLimit.h"
#include "tests/Launch.h"
#include "tests/RealServer.h"
#include "tests/ScriptedPlayer.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/AudioManager.h"

using standin::Fault;
using standin::Refusal;

namespace {

constexpr char music[] = "GV-bg-music.mp3";

// The next load is answered as the server would, but for these fields. A null one is left out.
void amendNextLoad(TestGame& game, const Json& changes)
{
    // Fetches a real reply, changes a copy and queues that. The fetch does happen on the server:
    // without a stored key it makes a player, and the later load receives that player's data.
    Json data;
    const auto key = settings[Setting::restoreKey];
    network.request({.path = API_LoadPath,
                     .body = key.isNull() ? Json::object() : Json{{"restore_key", key}},
                     .onReply = [&data](const Json& reply) { data = reply; }});
    // The reply is written into a local variable, so the function must not return before it has
    // come.
    game.advanceUntil([&] { return !data.isNull(); });
    for (const auto& [name, value] : changes.members())
        data.set(name, value);
    game.answer(API_LoadPath, data);
}

// What the screen of that path was last opened with, when it is made of `Witness`.
Json witnessed;

// Stands in for a real screen and keeps the parameters it was shown with. Parameters of a kind not
// listed leave the earlier record in place, since nothing clears it.
struct Witness final : Scene {
    void show(Phase, const SceneParams& params) override
    {
        note<ExistingPlayerParams>(params);
        note<RestoreGameParams>(params);
        note<MessagesParams>(params);
    }

    template <class Params>
    static void note(const SceneParams& params)
    {
        // The lookup gives null unless the screen was opened with this very type, so at most the
        // matching call writes.
        if (const auto* given = params.find<Params>())
            witnessed = Json::from(*given);
    }
};

// Changes the row from which the scene is made, so call it before the scene is built; one that
// already stands is not replaced. The path must have a row, since the result is dereferenced
// unchecked.
void witness(const std::string& path)
{
    auto& row = const_cast<SceneRow&>(*scenes.row(path));
    row.make = []() -> std::unique_ptr<Scene> { return std::make_unique<Witness>(); };
}

} // namespace

TEST(Loading, BringsANewPlayerHomeAndFindsHimAgainOverRealSockets)
{
    const RealServer server;
    const auto world = std::make_shared<TestWorld>();
    int id = 0;
    {
        TestGame game({.world = world, .realServer = server.settings()});
        game.start();
        ASSERT_TRUE(comesHome(game));
        EXPECT_NE(mainPlayer.name.find("NEWBIE"), std::string::npos);
        EXPECT_TRUE(game.advanceUntil([] { return hub->isConnected(); }));
        id = mainPlayer.id;
    }
    // The same world means the same settings file, so the equal id below shows that the stored key
    // was used.
    TestGame game({.world = world, .realServer = server.settings()});
    game.start();
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.id, id);
}

TEST(Loading, RestoresTheRicherPlayerOnAnotherDeviceOverRealSockets)
{
    const RealServer server;
    const TemporaryFolder otherDevice;
    PlayerState rich;
    {
        TestGame game({.player = TestGame::Who::Rich, .realServer = server.settings()});
        rich = mainPlayer;
    }
    // Both rounds share one folder. The first starts as a new player and types the key; the second
    // types nothing and must find the richer player by what the first has saved.
    for (const bool restores : {true, false}) {
        TestGame game({.documents = otherDevice.path(), .realServer = server.settings()});
        game.start();
        ASSERT_TRUE(comesHome(game));
        if (restores) {
            // Makes sure that the device really began with somebody poorer, or the restore would
            // prove nothing.
            EXPECT_LT(mainPlayer.level, rich.level);
            playerLoader.restorePlayer(rich.restoreKey);
            ASSERT_TRUE(comesHome(game));
        }
        EXPECT_EQ(mainPlayer.id, rich.id);
        EXPECT_EQ(mainPlayer.gold, rich.gold);
        EXPECT_EQ(mainPlayer.cards.size(), rich.cards.size());
    }
}

TEST(Loading, AFirstStartShowsTheTitleFillsTheBarAndSetsTheGameGoing)
{
    TestGame game;
    witness("Scenes.Cards");
    witness("Scenes.LeagueScene");
    std::vector<double> progress;
    playerLoader.loadingProgress.connect(stage.life, [&](double value) { progress.push_back(value); });
    game.start();
    // After 1150 milliseconds the title is still up: its tip shows, but neither the load nor the
    // music has begun.
    game.advance(1150);
    EXPECT_EQ(game.text("tip"), Language["tipText0"]);
    EXPECT_TRUE(game.requests(API_LoadPath).empty());
    EXPECT_TRUE(game.sounds().empty());

    const auto& bar = game.get<ProgressView>("loadingBar");
    // Stops at the reload button as well, so a failed load is told by the next check and not by
    // running out of time.
    EXPECT_TRUE(game.advanceUntil([&] { return game.shows("reload") || scenes.currentPath() == "Scenes.Home"; }));
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
    EXPECT_EQ(progress, (std::vector{0.2, 0.4, 0.5, 0.65, 0.8, 0.9, 1.0}));
    EXPECT_EQ(bar.progress(), 1);
    EXPECT_EQ(game.requests(API_LoadPath).size(), 1U);
    EXPECT_EQ(std::ranges::count(game.sounds(), music), 1);
    EXPECT_TRUE(game.server().hub().hasSubscribers(concat("user", mainPlayer.id)));
    EXPECT_EQ(settings[Setting::tribeStatus], 1);
    // The cards scene has been built in advance while Home is on screen; the league scene has not.
    EXPECT_TRUE(scenes.getScene("Scenes.Cards"));
    EXPECT_FALSE(scenes.getScene("Scenes.LeagueScene"));

    int seconds = 0;
    clickEvent.connect(stage.life, [&] { ++seconds; });
    // Two and a half seconds must bring at least two ticks.
    game.advance(2500);
    EXPECT_GE(seconds, 2);
}

TEST(Loading, ALaterStartHasATipAndTheMusicThatThePlayerWants)
{
    const auto world = std::make_shared<TestWorld>();
    for (const bool wantsMusic : {true, false}) {
        {
            // This game only leaves the setting behind in the world, and has to be gone before the
            // next one starts.
            TestGame earlier({.world = world});
            settings.saveSetting(Setting::bgMusicEnabled, wantsMusic);
        }
        TestGame game({.world = world});
        game.start();
        game.advance(1000);
        EXPECT_NE(game.text("tip"), Language["tipText0"]);
        // The bool counts as a number: the music is played once when wanted and not at all
        // otherwise.
        EXPECT_EQ(std::ranges::count(game.sounds(), music), wantsMusic);
        EXPECT_EQ(AudioManager.musicEnabled, wantsMusic);
    }
}

TEST(Loading, ADebugBuildLoadsAtOnceAndIsNeverTooOld)
{
    const auto world = std::make_shared<TestWorld>();
    // Has to be set before the game is built from this world.
    world->settings.buildType = "debug";
    TestGame game({.world = world});
    amendNextLoad(game, {{"latest_app_version", "99.0"}});
    game.start();
    // The request is there without any advance of the clock, whereas an ordinary start has sent
    // none after 1150 milliseconds. Version 99.0 would hold such a start at the update alert.
    EXPECT_EQ(game.requests(API_LoadPath).back()["first_time_load"], true);
    EXPECT_TRUE(comesHome(game));
}

TEST(Loading, AFailedLoadOffersToReloadAsOftenAsItFails)
{
    TestGame game;
    game.start();
    const std::pair<standin::Substitute, const char*> failures[] = {{Fault::NoConnection, "Network error"},
                                                                    {Fault::Garbage, "Network error"},
                                                                    {Refusal{155}, nullptr},
                                                                    {Refusal{159}, nullptr},
                                                                    {Refusal{117}, nullptr},
                                                                    // There is no key to give up.
                                                                    {Refusal{154}, nullptr},
                                                                    {Refusal{.text = "Closed"}, "Closed"}};
    // All seven are queued before any time passes, and each reload uses up the next. With the
    // queue empty, the last reload reaches the real answer.
    for (const auto& [failure, text] : failures)
        game.answer(API_LoadPath, failure);
    for (const auto& [failure, text] : failures) {
        ASSERT_TRUE(showsAlert(game, "Load Failed"));
        if (text) {
            EXPECT_EQ(game.text("alertText"), Language.textOrKey(text));
        }
        // Done before the alert is closed, because closing it loads again and that load must find
        // no key.
        becomeUnknownDevice();
        closeAlert(game);
    }
    EXPECT_TRUE(comesHome(game));
}

TEST(Loading, AKeyThatTheServerDoesNotKnowIsGivenUpForANewPlayer)
{
    TestGame game;
    settings.saveSetting(Setting::restoreKey, "forgotten");
    settings.saveSetting("liveBattleTutorialFinished", true);
    game.start();
    ASSERT_TRUE(comesHome(game));
    EXPECT_FALSE(settings["liveBattleTutorialFinished"].boolean()) << "the new player has yet to learn that";
    // The first load carries the forgotten key and is refused; the second goes without one and
    // makes the new player.
    const auto loads = game.requests(API_LoadPath);
    ASSERT_EQ(loads.size(), 2U);
    EXPECT_FALSE(loads[1].has("restore_key"));
    // Reads the file again, so that the check below is of what was saved.
    settings.loadSettings();
    EXPECT_EQ(settings[Setting::formerRestoreKeys], Json::array({"forgotten"}));
}

TEST(Loading, WhateverSpoilsTheKeyThePlayerComesHomeToHisOwnVillage)
{
    // Edits the settings file behind the running game's back; the damage meets the next start.
    const auto changeFile = [](const std::function<void(std::string & contents)>& change) {
        const std::string path = platform.folders.documents + Path_SettingsFile;
        std::string contents = readFile(path).value();
        change(contents);
        writeFile(path, contents);
    };
    // The load itself succeeds, but its reply names a key that does not open this player.
    const auto replyWithKey = [](TestGame& game, const std::string& key) {
        amendNextLoad(game, {{"restore_key", key}});
        EXPECT_FALSE(game.load());
    };
    const std::pair<const char*, std::function<void(TestGame&)>> cases[] = {
        {"a reply with a wrong key", [&](TestGame& game) { replyWithKey(game, "wrong"); }},
        {"a reply with an endless key", [&](TestGame& game) { replyWithKey(game, std::string(100'000, 'x')); }},
        {"an empty key", [](TestGame&) { settings.saveSetting(Setting::restoreKey, ""); }},
        {"half a file", [&](TestGame&) { changeFile([](auto& contents) { contents.resize(contents.size() / 2); }); }},
        {"an unreadable file",
         [&](TestGame&) { changeFile([](auto& contents) { contents = std::string(99, '\0'); }); }},
    };
    // The first game fixes who the player is and spoils his key, the second starts from what is
    // left. A new player in his place would have another id.
    for (const auto& [name, spoil] : cases) {
        SCOPED_TRACE(name);
        const auto world = std::make_shared<TestWorld>();
        int id = 0;
        {
            TestGame game({.player = TestGame::Who::Fresh, .world = world});
            id = mainPlayer.id;
            spoil(game);
        }
        TestGame game({.world = world});
        game.start();
        ASSERT_TRUE(comesHome(game));
        EXPECT_EQ(mainPlayer.id, id);
    }
}

TEST(Loading, AFailureAmongTheFormerKeysIsNoReasonToGiveThemUp)
{
    TestGame game("Scenes.Home");
    const int id = mainPlayer.id;
    for (const standin::Substitute& failure : {standin::Substitute(Fault::NoConnection), {Refusal{155}}}) {
        settings.saveSetting(Setting::restoreKey, "wrong");
        // The first refusal rejects the current key and sends the loader to the former ones; the
        // second answer then meets one of those. Were it taken for a rejection too, a new player
        // would be made and the id would change.
        game.answer(API_LoadPath, Refusal{154});
        game.answer(API_LoadPath, failure);
        launcher.reload();
        ASSERT_TRUE(reloadsFrom(game, "Load Failed"));
        EXPECT_EQ(mainPlayer.id, id);
    }
}

TEST(Loading, AFirstStartWaitsForAnotherWindowAndPlaysThePlayerWhomThatHasMade)
{
    TestGame game;
    // Holds the claim until reset() lets go of it, as another window does while it makes a player.
    auto otherWindow = claimFile(platform.folders.documents + Path_NewPlayerClaim);
    game.start();
    game.advance(5000);
    EXPECT_TRUE(game.requests(API_LoadPath).empty());

    const Json made = standin::ScriptedPlayer(game.server()).load();
    // The key must be in the file before the claim is released, or the waiting start would find
    // none and make a player of its own.
    Settings().saveSetting(Setting::restoreKey, made["restore_key"]);
    otherWindow.reset();
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.id, made["id"].integer());
}

TEST(Loading, AFullDiskLeavesANewPlayerHisKeyOnTheScreen)
{
    TestGame game;
    game.start();
    {
        // While this lives the settings file cannot be written, so the new key exists in memory
        // alone.
        const FileSizeLimit limit(10);
        ASSERT_TRUE(showsAlert(game, "warning"));
    }
    // The alert has to spell out the key, since the device has not kept it.
    EXPECT_NE(game.text("alertText").find(mainPlayer.restoreKey), std::string::npos);
    closeAlert(game);
    EXPECT_TRUE(comesHome(game));

    // There is room again.
    launcher.reload();
    EXPECT_TRUE(comesHome(game));
    EXPECT_TRUE(settings.isRestoreKeySaved());
}

TEST(Loading, WhoNeedsAProfileIsAskedAndCanGoOnWithoutAnswering)
{
    TestGame game;
    game.answer(API_LoadPath, Refusal{156});
    game.start();
    ASSERT_TRUE(showsAlert(game, "Profile Needed"));
    closeAlert(game);
    EXPECT_EQ(scenes.overlayPath(), "Scenes.NewInstallOverlay");
    EXPECT_FALSE(game.shows("reload"));

    // Closing the overlay unanswered brings back the reload button, which was hidden while it was
    // open.
    scenes.hideOverlay();
    game.advance(100);
    game.tap("reload");
    EXPECT_TRUE(comesHome(game));
}

TEST(Loading, AFailedRestoreLeadsByItsCodeAndCostsThePlayerNothing)
{
    struct Case {
        standin::Substitute answer;
        int level;
        std::string overlay;
        Json params;
    };
    // The refusals 154 and 155 lead to the same overlay but name different ones to return to, 159
    // leads to another, and the last two open none.
    const Case cases[] = {
        {Refusal{154}, 1, "Scenes.RestoreGameOverlay", {{"previousOverlay", "Scenes.ExistingPlayerOverlay"}}},
        {Refusal{155}, 2, "Scenes.RestoreGameOverlay", {{"previousOverlay", "Scenes.SettingsOverlay"}}},
        {Refusal{159}, 2, "Scenes.ExistingPlayerOverlay", {{"mode", "failure"}}},
        {Refusal{156}, 2, "", {}},
        {Fault::NoConnection, 2, "", {}}};

    TestGame game("Scenes.Home");
    witness("Scenes.RestoreGameOverlay");
    witness("Scenes.ExistingPlayerOverlay");
    const std::string key = mainPlayer.restoreKey;
    for (const Case& test : cases) {
        // Set by hand, as the level has a part in where the player is led.
        mainPlayer.level = test.level;
        const auto busy = activityIndicator.hold();
        game.answer(API_LoadPath, test.answer);
        playerLoader.restorePlayer("typed");
        ASSERT_TRUE(showsAlert(game, "Profile Restore"));
        closeAlert(game);
        EXPECT_EQ(scenes.overlayPath(), test.overlay);
        // Cases without an overlay have no parameters, so nothing is compared for them and an
        // older record does no harm.
        for (const auto& [name, value] : test.params.members())
            EXPECT_EQ(witnessed[name], value);
        EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
        EXPECT_FALSE(playerLoader.restoreMode);
        EXPECT_EQ(settings[Setting::restoreKey], key);
    }
}

TEST(Loading, ARestoreLeavesNothingOfTheEarlierPlayer)
{
    TestGame game;
    game.start();
    ASSERT_TRUE(comesHome(game));
    const int earlierId = mainPlayer.id;
    // Turns false once that scene is gone, which shows that Home was built anew for the restored
    // player.
    const Ref<Scene> earlierHome = *scenes.current();
    settings.saveSetting("shopTutorialFinished", true);
    settings.saveSetting(Setting::purchaseMobileNumber, "09121234567");
    settings.saveSetting(Setting::tribeStatus, int(Player_Status_Invisible));

    const auto busy = activityIndicator.hold();
    playerLoader.restorePlayer(platform.settings.key("samplePlayer"));
    ASSERT_TRUE(comesHome(game));
    // One load for the first start and two for the restore, which is followed by a start of its
    // own.
    EXPECT_EQ(game.requests(API_LoadPath).size(), 3U);
    EXPECT_FALSE(earlierHome);
    // The hold above is still alive here, so the new start has to clear the indicator in spite of
    // it.
    EXPECT_FALSE(activityIndicator.isShowing());
    EXPECT_FALSE(game.server().hub().hasSubscribers(concat("user", earlierId)));
    EXPECT_TRUE(game.server().hub().hasSubscribers(concat("tribe", mainPlayer.tribe->id)));
    // The shop lesson was the earlier player's and is forgotten; the tribe lesson counts as done
    // for the sample player, who is in a tribe.
    EXPECT_FALSE(TutorialManager::isFinished("shop"));
    EXPECT_TRUE(TutorialManager::isFinished("tribe"));
    EXPECT_GE(settings[Setting::messageTimeStamp].int64(), TestWorld::beginning);
    EXPECT_FALSE(settings.has(Setting::purchaseMobileNumber));
    EXPECT_EQ(settings[Setting::tribeStatus], int(Player_Status_Online));
}

TEST(Loading, ATypedKeyBringsItsPlayerAndCostsNoOtherWhateverHasBecomeOfTheFile)
{
    const auto path = [] { return platform.folders.documents + Path_SettingsFile; };
    const auto otherKey = [] { return platform.settings.key("secondSamplePlayer"); };
    // The last value tells which key is typed. When it is true, the game's own key is typed while
    // the file names another; otherwise the other is typed and the game's own must be kept.
    const std::tuple<const char*, std::function<void()>, bool> cases[] = {
        {"another window's village", [&] { Settings().saveSetting(Setting::restoreKey, otherKey()); }, true},
        {"no file", [&] { removeFile(path()); }, false},
        {"half a file", [&] { writeFile(path(), readFile(path())->substr(9)); }, false}};
    for (const auto& [name, change, typesOwn] : cases) {
        SCOPED_TRACE(name);
        TestGame game("Scenes.Home");
        std::string typed = mainPlayer.restoreKey, kept = otherKey();
        if (!typesOwn)
            std::swap(typed, kept);
        // Only the file changes, so the running game still has its own key in memory.
        change();
        playerLoader.restorePlayer(typed);
        ASSERT_TRUE(comesHome(game));
        EXPECT_EQ(mainPlayer.restoreKey, typed);
        const Json stored = readJsonFile(path());
        EXPECT_EQ(stored[Setting::restoreKey], typed);
        // Exactly once: the key left behind is neither lost nor listed twice.
        EXPECT_EQ(std::ranges::count(stored[Setting::formerRestoreKeys].items(), Json(kept)), 1);
    }
}

TEST(Loading, AnAppThatIsTooOldGetsNoFurtherThanTheStore)
{
    TestGame game({.player = TestGame::Who::Fresh});
    amendNextLoad(game, {{"latest_app_version", "99.0"}, {"update_message", "Now with kiwis."}});
    game.start();
    ASSERT_TRUE(showsAlert(game, "Update app title"));
    // The key is shown along with the server's message, so that a player who has to install anew
    // can write it down.
    for (const std::string& piece : {mainPlayer.restoreKey, std::string("Now with kiwis.")})
        EXPECT_NE(game.text("alertText").find(piece), std::string::npos);
    game.advance(5000);
    // Without a hub the start has gone no further, and five more seconds after Close must not
    // change the scene either.
    EXPECT_FALSE(hub);
    game.tap("Update");
    game.advance(500);
    EXPECT_EQ(phone.openedURLs, std::vector{Constants.Path_AppLinkInStore});
    game.tap("Close");
    game.advance(5000);
    EXPECT_EQ(scenes.currentPath(), "Scenes.Loading");

    // A server that names no version demands none.
    amendNextLoad(game, {{"latest_app_version", {}}});
    game.tap("reload");
    EXPECT_TRUE(comesHome(game));
}

TEST(Loading, ANoticeHoldsTheStartHoweverItIsClosed)
{
    TestGame game;
    amendNextLoad(game, {{"emergency_message", "Frost tonight"}});
    game.start();
    ASSERT_TRUE(showsAlert(game, "Notice"));
    // Three seconds pass without the notice giving way by itself.
    game.advance(3000);
    EXPECT_EQ(game.text("alertText"), "Frost tonight");
    EXPECT_FALSE(hub);
    // Hides the overlay without pressing its button, which must let the start go on just the same.
    scenes.hideOverlay();
    EXPECT_TRUE(comesHome(game));
}

TEST(Loading, TheStoryAndTheDailyRewardComeBeforeHome)
{
    struct Case {
        Json changes;
        const char* overlay;
        const char* next;
    };
    // A new player at tutorial 0 and level 1 sees the story and goes on to the tutorial; a daily
    // reward is shown first and leads Home.
    const Case cases[] = {{{{"is_existing_player", false}, {"tutorial_id", 0}, {"level", 1}},
                           "Scenes.StoryScene",
                           "Scenes.TutorialStartScene"},
                          {{{"daily_reward", {{"day_index", 1}}}}, "Scenes.DailyRewardsOverlay", "Scenes.Home"}};
    for (const auto& [changes, overlay, next] : cases) {
        TestGame game;
        amendNextLoad(game, changes);
        game.start();
        game.advanceUntil([] { return scenes.overlay(); });
        EXPECT_EQ(scenes.overlayPath(), overlay);
        // The overlay lies over the loading scene, and the next scene comes only after it is
        // hidden.
        EXPECT_EQ(scenes.currentPath(), "Scenes.Loading");
        scenes.hideOverlay();
        game.advance(50);
        EXPECT_EQ(scenes.currentPath(), next);
    }
}

TEST(Loading, AFirstStartLeavesThePlayerWhereHisLessonLeadsHim)
{
    TestGame game;
    amendNextLoad(game, {{"is_existing_player", false}, {"tutorial_id", 75}, {"tutorial_index", 2}, {"level", 1}});
    game.start();
    EXPECT_TRUE(game.advanceUntil([] { return scenes.currentPath() == "Scenes.TutorialStartScene"; }));
    // One more second, to see that nothing left of the start takes him Home after all.
    game.advance(1000);
    EXPECT_EQ(scenes.currentPath(), "Scenes.TutorialStartScene");
}

TEST(Loading, APlayerFromBeforeTheTutorialIsTaughtWhatHeHasNotOutgrown)
{
    TestGame game;
    // The null values remove both tutorial fields, as in the reply for a player who has never had
    // any.
    amendNextLoad(game, {{"tutorial_id", {}}, {"tutorial_index", {}}, {"level", 15}});
    game.start();
    ASSERT_TRUE(comesHome(game));
    game.advance(1000);
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
    const auto& steps = gameData.tutorialData().steps;
    // The account on the server now stands at a step for level 15, the player's own. It must be a
    // step that exists, since the result of the search is dereferenced.
    EXPECT_EQ(std::ranges::find(steps, game.account().tutorialId, &TutorialStep::id)->level, 15);
}

TEST(Loading, WhoeverComesThroughTheSplashSceneHasTheLayoutThatTheServerChooses)
{
    struct Case {
        std::optional<standin::Substitute> answer;
        bool wasNew;
        bool isNew;
    };
    // With no substitute the server chooses the new layout. An answer without the field means the
    // new one too, while a refusal or a lost reply falls back to the old one even if the new was
    // set before.
    for (const auto& [answer, wasNew, isNew] : {Case{{}, false, true},
                                                {Json{{"better_splash_screen", false}}, true, false},
                                                {Json::object(), true, true},
                                                {Refusal{117}, true, false},
                                                {Fault::Lost, true, false}}) {
        TestGame game;
        launcher.newSplash = wasNew;
        if (answer)
            game.answer(API_SET_SPLASH, *answer);
        scenes.gotoScene(SplashParams{});
        ASSERT_TRUE(game.advanceUntil([] { return scenes.currentPath() == LoadingParams::scenePath; }));
        // The new layout is known by its bar, which begins left of the middle of the stage.
        EXPECT_EQ(game.get("loadingBar").localToContent().x < stage.centre().x, isNew);
    }
}

TEST(Loading, UnreadMessagesAreAnnouncedFromLevelFour)
{
    TestGame game("Scenes.Home");
    witness("Scenes.MessagesScene");
    const std::string banner = Language.localizedString("New Messages", {{"count", 3}});
    // At level 3 the three messages stay counted and no banner appears; at level 4 the banner
    // shows and the count returns to 0.
    for (const int level : {3, 4}) {
        amendNextLoad(game, {{"new_messages", 3}, {"level", level}});
        launcher.reload();
        ASSERT_TRUE(comesHome(game));
        game.advance(1000);
        EXPECT_EQ(game.shows(banner), level == 4);
        EXPECT_EQ(mainPlayer.newMessageNumber, level == 4 ? 0 : 3);
    }
    // Taps the banner that the last round, at level 4, has left on the screen.
    game.tap(Language["Read Messages"]);
    game.advance(500);
    EXPECT_EQ(scenes.currentPath(), "Scenes.MessagesScene");
    EXPECT_EQ(witnessed["selectedTab"], 2);
}

TEST(Loading, LiveBattlesAndLessonsFollowLevelAndAchievements)
{
    struct Case {
        int level;
        std::vector<int> achievements;
        bool isOn;
        bool hasHadLessons;
    };
    // Level 8 alone is too low and level 10 is enough. The three achievements switch live battles
    // on at level 8 as well, and mark the lessons as already had.
    for (const Case& test : {Case{8, {}, false, false}, {10, {}, true, false}, {8, {150, 151, 152}, true, true}}) {
        TestGame game({.player = TestGame::Who::Fresh});
        // Changed on the server before the start, so the values reach the game by way of its load.
        game.changeAccount([&](standin::Call&, standin::Account& account) {
            account.level = test.level;
            account.achievements = test.achievements;
        });
        game.start();
        ASSERT_TRUE(comesHome(game));
        EXPECT_EQ(settings[Setting::liveBattleIsOn], test.isOn);
        for (const char* lesson : {"liveBattle", "profile", "boosts"})
            EXPECT_EQ(TutorialManager::isFinished(lesson), test.hasHadLessons) << lesson;
    }
}
