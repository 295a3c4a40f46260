/*
 * Follows a player who links a Google account, gets the linked player back on another device, or
 * fails in one of several ways. A test world shared by two games keeps the accounts between them,
 * while a separate documents folder makes the second game a different device. The connection is
 * started directly or by a button; then the test signs in, cancels or sends an answer itself, and
 * checks the alert, the activity indicator and the player. Starting it directly takes whether to
 * restore and the overlay to return to.
 */
#include "features/account/GoogleConnection.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "features/navigation/AccountScenes.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "server/Account.h"
#include "tests/AccountSteps.h"
#include "ui/ZNButtonView.h"

namespace {

// Handed to startConnection as the overlay to come back to, and expected again once an alert is
// closed.
constexpr char overlay[] = "Scenes.SettingsOverlay";
constexpr char errorTitle[] = "Google Plus Connection Error Title";
constexpr char linkedTitle[] = "Google Plus Connection successfull title";

// Comes home every four hours, until the banner invites him.
void acceptTheInvitation(TestGame& game)
{
    const std::string link = Language["Connect To Google Notification Button"];
    // Stops after 20 visits, so a banner that never comes makes the tap below fail and not the
    // loop run forever.
    for (int visits = 0; visits < 20 && !game.shows(link); ++visits) {
        game.game().handle(SystemEvent{SystemEvent::Type::applicationSuspend});
        // Five hours pass between suspend and resume, so the game finds on its return that it has
        // been away.
        game.skip(5 * 3600);
        game.send(SystemEvent{SystemEvent::Type::applicationResume});
        // A fatal failure returns from this helper only; the test that called it goes on.
        ASSERT_TRUE(comesHome(game));
        game.advance(1000);
    }
    game.tap(link);
    push(game, "Allow");
}

} // namespace

TEST(GoogleConnection, ALinkedAccountRestoresItsPlayerAndNoOther)
{
    const auto world = std::make_shared<TestWorld>();
    // Declared outside the block because the first game must be gone before the second starts, and
    // the id is needed to compare the players.
    int linkedId = 0;
    {
        TestGame game({.language = "fa", .world = world});
        game.start();
        ASSERT_TRUE(comesHome(game));
        acceptTheInvitation(game);
        // Written with a capital here and without one below: the address must be recognised either
        // way.
        signInAs(game, "Kiwi@grove.test");
        ASSERT_TRUE(showsAlert(game, linkedTitle));
        EXPECT_TRUE(mainPlayer.hasVerifiedEmail);
        EXPECT_EQ(settings[Setting::hasEmail], true);
        linkedId = mainPlayer.id;
    }
    const TemporaryFolder otherDevice;
    TestGame game(
        {.scene = "Scenes.Home", .player = TestGame::Who::Fresh, .world = world, .documents = otherDevice.path()});
    // This asks to link, not to restore. The address already belongs to the first player, so the
    // fresh one must be turned away, stay unverified and be brought back to the overlay.
    GoogleConnection.startConnection(false, overlay);
    signInAs(game, "kiwi@grove.test");
    ASSERT_TRUE(showsAlert(game, errorTitle));
    closeAlert(game);
    EXPECT_EQ(scenes.overlayPath(), overlay);
    EXPECT_FALSE(mainPlayer.hasVerifiedEmail);

    // The same address now goes through the restore screen and must bring back the first player.
    game.open(ExistingPlayerParams::scenePath);
    game.advance(400);
    game.tap("byGoogle");
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("Allow"); }));
    game.tap("Allow");
    signInAs(game, "kiwi@grove.test");
    // The indicator has to stay up from the sign-in until home appears, and then be gone.
    EXPECT_TRUE(activityIndicator.isShowing());
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.id, linkedId);
    EXPECT_FALSE(activityIndicator.isShowing());
}

TEST(GoogleConnection, ANewAppleDeviceGetsTheLinkedPlayerBackUnasked)
{
    const auto world = std::make_shared<TestWorld>();
    int linkedId = 0;
    {
        TestGame game({.player = TestGame::Who::Fresh, .store = "appstore", .world = world});
        // Writes the link straight into the account, which spares this test the whole sign-in on
        // the first device.
        game.changeAccount([](standin::Call&, standin::Account& account) { account.linkedEmail = "kiwi@grove.test"; });
        linkedId = mainPlayer.id;
    }
    const TemporaryFolder otherDevice;
    TestGame game({.scene = ExistingPlayerParams::scenePath,
                   .device = phoneAtHome,
                   .store = "appstore",
                   .world = world,
                   .documents = otherDevice.path()});
    // Goes from the button to the sign-in with no "Allow" in between, unlike the test above.
    push(game, "byGoogle");
    signInAs(game, "kiwi@grove.test");
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.id, linkedId);
}

TEST(ExistingPlayer, OffersGoogleOnlyWhereItCanHelp)
{
    struct Case {
        const char* store;
        const char* mode;
        const char* description;
        bool showsGoogle;
        bool takesGoogle;
    };
    // Whether the button is shown and whether it can be pressed are separate. After a failure,
    // "myket" still shows it but disabled, while "appstore" does not show it at all.
    for (const Case& test : {Case{"myket", "", "Existing Player Desc", true, true},
                             {"myket", "failure", "Existing Player Desc 2", true, false},
                             {"appstore", "failure", "Existing Player Desc 3", false, false}}) {
        TestGame game(
            {.scene = ExistingPlayerParams::scenePath, .params = ExistingPlayerParams{test.mode}, .store = test.store});
        game.advance(400);
        EXPECT_TRUE(game.shows(Language[test.description]));
        EXPECT_EQ(game.shows("byGoogle"), test.showsGoogle);
        // The button is looked up only in the cases that show one.
        EXPECT_EQ(test.showsGoogle && game.get<ZNButtonView>("byGoogle").isEnabled(), test.takesGoogle);
        game.pressBack();
        game.advance(400);
        // Tapped after the back key, so the screen has to be still there at this point.
        game.tap("close");
        game.advance(400);
        EXPECT_EQ(settings[Setting::showingRestoreButton], true);
    }
}

TEST(GoogleConnection, ASignInWithoutAnAddressNeitherUnlinksNorRestores)
{
    TestGame game("Scenes.Home");
    // Keeps the phone from answering, so the only reply is the one the test emits below.
    phone.answers.isMuted = true;
    for (const bool isRestore : {false, true}) {
        // One text is no JSON at all, and the other is valid but has no address. Each is tried for
        // linking and for restoring, four rounds in all.
        for (const char* information : {"garbage", R"({"playerName": "Kiwi"})"}) {
            GoogleConnection.startConnection(isRestore, overlay);
            zarnNative.getUserInformationCallback.emit(information);
            EXPECT_TRUE(showsAlert(game, errorTitle));
            EXPECT_FALSE(activityIndicator.isShowing());
            EXPECT_FALSE(playerLoader.restoreMode);
            // Clears the alert away, so the next round cannot pass by finding the old one.
            scenes.hideOverlay();
        }
    }
    // Checked after all the rounds: none may have sent the player's information to the server,
    // where an empty address could undo a link.
    EXPECT_TRUE(game.requests(API_PROFILE_SET_PLAYER_INFO).empty());
}

TEST(GoogleConnection, APhoneWithoutTheServiceSaysSo)
{
    const auto world = std::make_shared<TestWorld>();
    // Emptied before the game is made, so the connection finds no service to sign in with.
    world->settings.standIn = {};
    TestGame game({.scene = "Scenes.Home", .world = world});
    GoogleConnection.startConnection(false, overlay);
    ASSERT_TRUE(showsAlert(game, "Google Play Service Error Title"));
    closeAlert(game);
    EXPECT_EQ(scenes.overlayPath(), overlay);
}

TEST(GoogleConnection, ACancelLeavesNoIndicator)
{
    TestGame game("Scenes.Home");
    GoogleConnection.startConnection(false, overlay);
    game.advance(100);
    EXPECT_TRUE(activityIndicator.isShowing());
    game.tap("Cancel");
    // A cancel here brings up no alert and does not reopen the overlay either.
    EXPECT_FALSE(activityIndicator.isShowing() || scenes.overlay());
}

TEST(GoogleConnection, OnAnAppleDeviceOnlyASignOutThatWorkedUnlinks)
{
    const TestGame::Options iPhone{.scene = "Scenes.Home", .device = {.platformName = "iPhone OS", .model = "iPhone"}};
    // The options are const, but the world they point to is not, so its settings can be taken out
    // here and put back for the second game.
    const StandInSettings standIn = std::exchange(iPhone.world->settings.standIn, {});
    {
        TestGame game(iPhone);
        game.changeAccount([](standin::Call&, standin::Account& account) { account.linkedEmail = "kiwi@grove.test"; });
        // The change was made in the account alone; loading brings it to the player, who then
        // counts as linked.
        game.load();
        // For a linked player on this device, the call signs out. That cannot succeed without the
        // settings, so both player and account must keep the link.
        GoogleConnection.startConnection(false, overlay);
        ASSERT_TRUE(showsAlert(game, errorTitle));
        EXPECT_TRUE(mainPlayer.hasVerifiedEmail);
        EXPECT_NE(game.account().linkedEmail, "");
    }
    iPhone.world->settings.standIn = standIn;
    // Uses the same world, where the account is still linked, so this time the sign-out has
    // something to undo.
    TestGame game(iPhone);
    GoogleConnection.startConnection(false, overlay);
    ASSERT_TRUE(showsAlert(game, "Google Plus Disconnecting Title"));
    EXPECT_FALSE(mainPlayer.hasVerifiedEmail);
    EXPECT_EQ(game.account().linkedEmail, "");

    // With the link gone, the same call starts a sign-in. Here a cancel ends in the error alert,
    // unlike in the test above.
    GoogleConnection.startConnection(false, overlay);
    game.advance(50);
    game.tap("Cancel");
    ASSERT_TRUE(showsAlert(game, errorTitle));
    EXPECT_FALSE(activityIndicator.isShowing());

    // The failed attempt must not stand in the way of another, which links the account again.
    GoogleConnection.startConnection(false, overlay);
    signInAs(game, "kiwi@grove.test");
    ASSERT_TRUE(showsAlert(game, linkedTitle));
    EXPECT_EQ(game.account().linkedEmail, "kiwi@grove.test");
}
