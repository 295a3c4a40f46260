/*
 * Drives the overlays for new players, restoring, naming, e-mail and phone numbers through the
 * whole game against a test server. Most tests queue a fault or a refusal for a request, act on
 * the screen as a player would and then check where he ends up and what the account holds. An
 * answer has to be queued before the step that sends its request. Tests that need a second start
 * or a second device share one world between two games.
 */
#include "features/account/AccountOverlays.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "features/account/AccountEndpoints.h"
#include "features/navigation/AccountScenes.h"
#include "features/navigation/TutorialScenes.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "server/Account.h"
#include "tests/AccountSteps.h"
#include "tests/ScriptedPlayer.h"
#include "ui/ActivityIndicatorView.h"

using standin::Fault;
using standin::Refusal;
using Who = TestGame::Who;

namespace {

// The letter is a string because one outside ASCII takes several bytes; the count is one of
// letters.
std::string repeated(const char* letter, int count)
{
    std::string text;
    while (count-- > 0)
        text += letter;
    return text;
}

void startAsNobody(TestGame& game)
{
    // Queued before the start, which sends the load. Later loads get the server's own answer.
    game.answer(API_LoadPath, Refusal{156});
    game.start();
    expectToBeAskedWhoHeIs(game);
}

// Ends back in the form, which still holds the name.
void failToBeginAsPip(TestGame& game, Fault fault)
{
    push(game, "newUser");
    fillIn(game, "name", "Pip");
    game.answer(API_LoadPath, fault);
    game.tap("createAccountButton");
    // A failed assertion leaves just this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE
    // to stop as well.
    ASSERT_TRUE(showsAlert(game, "Select Player Name"));
    escapeTo(game, NewProfileParams::scenePath);
}

} // namespace

TEST(NewInstall, ADeviceThatHasLostItsKeyIsAskedWhoItIs)
{
    // The world outlives both games, so the second one meets the server that knows the first one's
    // account.
    const auto world = std::make_shared<TestWorld>();
    int formerId = 0;
    {
        TestGame game({.player = Who::Fresh, .world = world});
        formerId = mainPlayer.id;
        forgetRestoreKeys();
    }
    TestGame game({.world = world});
    game.start();
    ASSERT_NO_FATAL_FAILURE(expectToBeAskedWhoHeIs(game));
    escapeTo(game, NewInstallParams::scenePath);
    push(game, "existingPlayer");
    escapeTo(game, NewInstallParams::scenePath);

    ASSERT_NO_FATAL_FAILURE(failToBeginAsPip(game, Fault::NoConnection));
    game.tap("createAccountButton");
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(game.account().name, "Pip");
    // The same device has begun a new account and hasn't been given the one whose key it lost.
    EXPECT_NE(mainPlayer.id, formerId);
}

TEST(NewInstall, ANewPlayerWhoseFirstReplyIsLostIsNoStranger)
{
    TestGame game;
    game.answer(API_LoadPath, Fault::Lost);
    game.start();
    ASSERT_TRUE(reloadsFrom(game, "Load Failed"));
    // One load whose reply was lost and one from the reload: nothing else was asked in between.
    EXPECT_EQ(game.requests(API_LoadPath).size(), 2U);
}

TEST(NewInstall, ANewPlayerWhoQuitsAtOnceIsFoundAgainByHisKey)
{
    const auto world = std::make_shared<TestWorld>();
    {
        TestGame game({.world = world});
        game.start();
        // The game is quit in the gap where the key is stored but the player isn't loaded yet.
        ASSERT_TRUE(game.advanceUntil([] { return settings.has(Setting::restoreKey); }));
        EXPECT_FALSE(mainPlayer.isLoaded());
    }
    TestGame game({.world = world});
    game.start();
    ASSERT_TRUE(comesHome(game));
    // The very first load of the second start has to carry the stored key.
    EXPECT_TRUE(game.requests(API_LoadPath).at(0).has("restore_key"));
}

TEST(NewInstall, AChosenNameOutlastsALostReply)
{
    TestGame game;
    startAsNobody(game);
    // The server has taken the name although the reply is lost. The second tap must lead to that
    // account and not to a complaint that the name is taken.
    ASSERT_NO_FATAL_FAILURE(failToBeginAsPip(game, Fault::Lost));
    game.tap("createAccountButton");
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(game.account().name, "Pip");
}

TEST(NewInstall, WhoseNameIsTakenIsOfferedOthers)
{
    TestGame game;
    // Another player takes the name first, straight at the server and past the game.
    standin::ScriptedPlayer(game.server()).post(API_LoadPath, {{"name", "Pip"}});
    startAsNobody(game);
    push(game, "newUser");
    fillIn(game, "name", "Pip");
    game.tap("createAccountButton");
    ASSERT_TRUE(game.advanceUntil([&] { return game.canReach("offeredName1"); }));
    push(game, "offeredName1");
    game.tap("createAccountButton");
    ASSERT_TRUE(comesHome(game));
    // Which names are offered is up to the server, so just the beginning is compared.
    EXPECT_TRUE(game.account().name.starts_with("Pip"));
}

TEST(NewInstall, APlayerWhoIsTurnedAwayAtAReloadCanBeginAnew)
{
    TestGame game("Scenes.Home");
    // The reference doesn't keep the scene alive; that it is empty at the end shows that the
    // former home is gone.
    const Ref<Scene> formerHome = *scenes.current();
    forgetRestoreKeys();
    launcher.reload();
    ASSERT_NO_FATAL_FAILURE(expectToBeAskedWhoHeIs(game));
    push(game, "newUser");
    fillIn(game, "name", "Pip");
    game.tap("createAccountButton");
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.name, "Pip");
    EXPECT_FALSE(formerHome);
}

TEST(RestoreGame, KeepsItsWayBackAcrossAComplaint)
{
    // Each case gives the parameters, then the scene and the overlay where going back must end.
    // With a previous scene that one is opened and no overlay, even if an overlay is named too.
    const std::tuple<RestoreGameParams, const char*, const char*> cases[] = {
        {{}, "Scenes.Home", NewInstallParams::scenePath},
        {{.previousOverlay = SettingsParams::scenePath}, "Scenes.Home", SettingsParams::scenePath},
        {{.previousScene = "Scenes.Cards", .previousOverlay = SettingsParams::scenePath}, "Scenes.Cards", ""}};
    TestGame game("Scenes.Home");
    for (const auto& [params, scene, overlay] : cases) {
        game.open(RestoreGameParams::scenePath, params);
        push(game, "restore");
        ASSERT_TRUE(showsAlert(game, "Restore"));
        escapeTo(game, RestoreGameParams::scenePath);
        escapeTo(game, overlay);
        EXPECT_EQ(scenes.currentPath(), scene);
    }
    // That one load is from the start of the game: an empty key draws the complaint without a
    // request.
    EXPECT_EQ(game.requests(API_LoadPath).size(), 1U);
}

TEST(RestoreGame, AFailureOnTheLineLeavesAWayOnForSomebodyWithoutAnAccount)
{
    TestGame game;
    startAsNobody(game);
    push(game, "existingPlayer");
    fillIn(game, "restoreKey", " a key ");
    game.answer(API_LoadPath, Fault::NoConnection);
    game.tap("restore");
    EXPECT_TRUE(activityIndicator.isShowing());
    ASSERT_TRUE(showsAlert(game, "Profile Restore"));
    // The key is sent as it was typed, with its spaces.
    EXPECT_EQ(game.requests(API_LoadPath).back()["restore_key"], " a key ");
    // Without an account there is no scene to go back to, so the way on is the reload button that
    // is left once the overlays are closed.
    escapeTo(game, "");
    game.tap("reload");
    EXPECT_TRUE(comesHome(game));
}

TEST(RestoreGame, AMistypedKeyOnlyHasToBeMended)
{
    TestGame game({.scene = RestoreGameParams::scenePath, .player = Who::Fresh});
    fillIn(game, "restoreKey", "a typo");
    game.answer(API_LoadPath, standin::Refusal{ErrorCode::UnknownRestoreKey});
    game.tap("restore");
    ASSERT_TRUE(showsAlert(game, "Profile Restore"));
    escapeTo(game, RestoreGameParams::scenePath);
    // What was typed is still there, so that a single letter can be put right.
    EXPECT_EQ(game.get<TextField>("restoreKey").text(), "a typo");
}

TEST(RestoreGame, TheDailyRewardOfARestoreByGoogleOutlastsAFailedSecondLoad)
{
    const auto world = std::make_shared<TestWorld>();
    {
        TestGame game({.player = Who::Fresh, .world = world});
        game.changeAccount([](standin::Call&, standin::Account& account) { account.linkedEmail = "kiwi@grove.test"; });
    }
    // A folder of its own makes this a device without the first one's key.
    const TemporaryFolder otherDevice;
    TestGame game({.world = world, .documents = otherDevice.path()});
    // A day later, so that the reward is due.
    game.skip(24 * 3600);
    startAsNobody(game);
    scenes.showOverlay(ExistingPlayerParams{});
    push(game, "byGoogle");
    push(game, "Allow");
    signInAs(game, "kiwi@grove.test");
    // The failure may be queued only after the first load has succeeded, or it would hit that one
    // in place of the second.
    ASSERT_TRUE(game.advanceUntil([] { return mainPlayer.isLoaded(); }));
    game.answer(API_LoadPath, Fault::NoConnection);
    ASSERT_TRUE(showsAlert(game, "Load Failed"));
    game.pressBack();
    // The reward came with the first load and must still be shown after the second has failed.
    EXPECT_TRUE(game.advanceUntil([] { return scenes.overlayPath() == "Scenes.DailyRewardsOverlay"; }));
}

TEST(RestoreGame, TheOpeningGoesOnOnceWhenTheLastOverlayHasClosed)
{
    TestGame game({.player = Who::Fresh});
    game.open(TutorialStartParams::scenePath);
    int checks = 0;
    // Connected after the scene has opened, so that the count begins at 0 with the overlays.
    tutorialHosts.hostShown.connect(
        stage.life, [&](const std::string& path, DisplayObject&) { checks += path == TutorialStartParams::scenePath; });
    game.open(ExistingPlayerParams::scenePath);
    push(game, "byKey");
    escapeTo(game, ExistingPlayerParams::scenePath);
    push(game, "byKey");
    fillIn(game, "restoreKey", "key");
    game.answer(API_LoadPath, Fault::NoConnection);
    game.tap("restore");
    ASSERT_TRUE(showsAlert(game, "Profile Restore"));
    // Passing from one overlay to the next, or to an alert, doesn't count as coming back to the
    // scene.
    EXPECT_EQ(checks, 0);
    escapeTo(game, "");
    EXPECT_EQ(checks, 1);

    game.open(ExistingPlayerParams::scenePath);
    push(game, "close");
    // The close button has the same effect as going back, and again just once.
    EXPECT_EQ(checks, 2);
}

TEST(RestoreGame, AnotherAccountMayBuyAvatarsAgain)
{
    TestGame game({.scene = RestoreGameParams::scenePath, .player = Who::Fresh});
    // Stands for what the former account has left behind.
    Constants.Can_Open_Avatar_Pack = false;
    // A server that has no word on it, at either load.
    for (int loads = 0; loads < 2; ++loads)
        game.answer(API_Constants, Json::object());
    fillIn(game, "restoreKey", platform.settings.key("samplePlayer"));
    game.tap("restore");
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.name, "Captain Kiwi");
    // Neither reply mentions the flag, so the game itself must have reset it when the account
    // changed.
    EXPECT_TRUE(Constants.Can_Open_Avatar_Pack);
}

TEST(NewProfile, ChecksTheLengthInLettersAndOffersAtMostFourNames)
{
    int completions = 0;
    TestGame game({.scene = NewProfileParams::scenePath,
                   .params = NewProfileParams{[&] { ++completions; }},
                   .player = Who::Fresh});
    Constants.Player_MaxPlayerNameLength = 12;
    push(game, "createAccountButton");
    EXPECT_EQ(game.text("helpLabel"), Language["The name you choose must be at least one character"]);
    // Thirteen letters are one too many. Each takes two bytes, so twelve of them, 24 bytes, pass
    // below only if letters are counted.
    fillIn(game, "name", repeated("س", 13));
    push(game, "createAccountButton");
    EXPECT_NE(game.text("helpLabel").find("12"), std::string::npos);
    // Both complaints so far were made without asking the server.
    EXPECT_TRUE(game.requests(API_PROFILE_SET_PLAYER_INFO).empty());

    fillIn(game, "name", repeated("س", 12));
    // An empty list still asks for another name but offers none; of six names four are shown. The
    // inner loop goes to 5 to catch one too many.
    for (const auto& [names, shown] : {std::pair{Json::array(), 0}, {Json::array({"A", "B", "C", "D", "E", "F"}), 4}}) {
        game.answer(API_PROFILE_SET_PLAYER_INFO, Json{{"name_changed", false}, {"available_names", names}});
        push(game, "createAccountButton");
        EXPECT_TRUE(game.shows(Language["Select Another Name"]));
        for (int number = 1; number <= 5; ++number)
            EXPECT_EQ(game.shows(concat("offeredName", number)), number <= shown);
    }
    EXPECT_NEAR(game.get("form").contentBounds().centre().y, stage.centre().y, 3) << "it is still lifted";
    push(game, "offeredName3");
    // Choosing the third name, "C", fills it in; it takes another tap to send it.
    EXPECT_EQ(completions, 0);
    push(game, "createAccountButton");
    EXPECT_EQ(std::pair(mainPlayer.name, mainPlayer.isNameTemp), std::pair(std::string("C"), false));
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(scenes.overlay());

    game.open(NewProfileParams::scenePath, NewProfileParams{[&] { ++completions; }});
    // The name is no longer a temporary one, so the overlay completes at once and doesn't stay
    // open.
    EXPECT_EQ(completions, 2);
    EXPECT_FALSE(scenes.overlay());
}

TEST(CaptureEmail, ARefusedAddressCanBeCorrected)
{
    TestGame game("Scenes.Cards");
    game.open(CaptureEmailParams::scenePath);
    escapeTo(game, "");
    EXPECT_EQ(scenes.currentPath(), "Scenes.Cards");

    game.open(CaptureEmailParams::scenePath);
    fillIn(game, "email", "kiwi");
    game.tap("validate");
    ASSERT_TRUE(showsAlert(game, "Capture Email"));
    escapeTo(game, CaptureEmailParams::scenePath);
    game.tap("email");
    game.type("@grove.test");
    game.tap("validate");
    // Success has the same title as the complaint, so the account is checked below to tell them
    // apart.
    ASSERT_TRUE(showsAlert(game, "Capture Email"));
    escapeTo(game, "");
    EXPECT_EQ(game.account().contactEmail, "kiwi@grove.test");
    EXPECT_EQ(settings[Setting::showCaptureEmailOverlay], false);
    // Giving up left the player among his cards, but after success he is taken home.
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
}

TEST(PhoneNumber, OnlyTheRightCodeEndsTheChain)
{
    int completions = 0;
    TestGame game(GetPhoneNumberParams::scenePath, GetPhoneNumberParams{[&] { ++completions; }});
    const auto expectComplaint = [&](const std::string& typed, const char* title, const char* text) {
        // Noted before the tap, since closing the complaint must lead back to this same step.
        const std::string step = scenes.overlayPath();
        fillIn(game, "mobileField", typed);
        game.tap("confirmButton");
        ASSERT_TRUE(showsAlert(game, title));
        EXPECT_EQ(game.text("alertText"), Language[text]);
        escapeTo(game, step);
    };
    // Nine digits are one too few and the twelve below one too many; neither number reaches the
    // server.
    expectComplaint("091234567", "Mobile Number", "The phone number must be at least 10 digit");
    expectComplaint("091234567890", "Mobile Number",
                    "The phone number is too long. You can enter a number up to 11 digit");
    EXPECT_TRUE(game.requests(API_SET_MOBILE_NUMBER).empty());

    // Ten digits without the leading zero are accepted, and going back from the code leads to the
    // number again.
    askForCode(game, "9123456789");
    escapeTo(game, GetPhoneNumberParams::scenePath);
    const std::string code = askForCode(game, "۰۹۱۲۳۴۵۶۷۸۹");
    // Persian digits are turned into Latin ones.
    EXPECT_NE(game.text("instruction").find("09123456789"), std::string::npos);
    expectComplaint("", "Verification", "The Verification number must be at least one digit");
    expectComplaint("1", "Verification", "Wrong verification code");
    EXPECT_EQ(completions, 0);
    EXPECT_FALSE(mainPlayer.mobileNumberVerified);

    // The code is still good after an empty and a wrong attempt.
    fillIn(game, "mobileField", code);
    push(game, "confirmButton");
    EXPECT_EQ(completions, 1);
    EXPECT_TRUE(mainPlayer.mobileNumberVerified);
    EXPECT_EQ(mainPlayer.phone, "09123456789");
    EXPECT_FALSE(scenes.overlay());
}

TEST(PhoneNumber, ACodeWhoseAnswerIsLostHasVerifiedItAllTheSame)
{
    TestGame game(GetPhoneNumberParams::scenePath);
    const std::string code = askForCode(game, "09123456789");
    game.answer(API_VERIFY_MOBILE_NUMBER, Fault::Lost);
    fillIn(game, "mobileField", code);
    game.tap("confirmButton");
    ASSERT_TRUE(reloadsFrom(game, "Verification"));
    // The number comes with the reload, which shows that the server had accepted the code before
    // its reply was lost.
    EXPECT_EQ(mainPlayer.phone, "09123456789");
}
