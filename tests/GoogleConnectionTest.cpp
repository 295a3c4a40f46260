#include "features/account/GoogleConnection.h"
#include "core/Constants.h"
#include "model/Player.h"
#include "model/Setting.h"
#include "platform/Phone.h"
#include "server/Account.h"
#include "tests/Launch.h"

namespace {

constexpr char settings[] = "Scenes.SettingsOverlay";
constexpr char kiwi[] = R"({"playerName": "Kiwi", "playerGoogleID": "42", "playerEmail": "Kiwi@grove.test"})";
constexpr char errorTitle[] = "Google Plus Connection Error Title";

// Plays an Android phone on which somebody signs in.
void signIn(bool isRestore, const std::string& information)
{
    phone.answers.isMuted = true;
    zarnNative.hasPlayServices = true;
    GoogleConnection.startConnection(isRestore, settings);
    zarnNative.getUserInformationCallback.emit(information);
}

} // namespace

TEST(GoogleConnection, ALinkedAccountRestoresItsPlayerAndNoOther)
{
    const auto world = std::make_shared<TestWorld>();
    int linkedId = 0;
    {
        TestGame game({.scene = "Scenes.Home", .world = world});
        signIn(false, kiwi);
        ASSERT_TRUE(showsAlert(game, "Google Plus Connection successfull title"));
        EXPECT_TRUE(mainPlayer.hasVerifiedEmail);
        EXPECT_EQ(mainPlayer.settings[Setting::hasEmail], true);
        linkedId = mainPlayer.id;
    }
    const TemporaryFolder otherDevice;
    TestGame game(
        {.scene = "Scenes.Home", .player = TestGame::Who::Fresh, .world = world, .documents = otherDevice.path()});
    signIn(false, kiwi);
    ASSERT_TRUE(showsAlert(game, errorTitle));
    closeAlert(game);
    EXPECT_EQ(scenes.overlayPath(), settings);
    EXPECT_FALSE(mainPlayer.hasVerifiedEmail);

    signIn(true, kiwi);
    EXPECT_TRUE(activityIndicator.isShowing());
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.id, linkedId);
    EXPECT_FALSE(activityIndicator.isShowing());
}

TEST(GoogleConnection, ASignInWithoutAnAddressNeitherUnlinksNorRestores)
{
    TestGame game("Scenes.Home");
    for (const bool isRestore : {false, true}) {
        for (const char* information : {"garbage", R"({"playerName": "Kiwi"})"}) {
            signIn(isRestore, information);
            EXPECT_TRUE(showsAlert(game, errorTitle));
            EXPECT_FALSE(activityIndicator.isShowing());
            EXPECT_FALSE(playerLoader.restoreMode);
            scenes.hideOverlay();
        }
    }
    EXPECT_TRUE(game.requests(API_PROFILE_SET_PLAYER_INFO).empty());
}

TEST(GoogleConnection, APhoneWithoutTheServiceSaysSoAndACancelLeavesNoIndicator)
{
    TestGame game("Scenes.Home");
    GoogleConnection.startConnection(false, settings);
    ASSERT_TRUE(showsAlert(game, "Google Play Service Error Title"));
    closeAlert(game);
    EXPECT_EQ(scenes.overlayPath(), settings);

    zarnNative.hasPlayServices = true;
    GoogleConnection.startConnection(false, settings);
    EXPECT_TRUE(activityIndicator.isShowing());
    game.advance(100);
    EXPECT_FALSE(activityIndicator.isShowing());
}

TEST(GoogleConnection, OnAnAppleDeviceOnlyASignOutThatWorkedUnlinks)
{
    TestGame game({.scene = "Scenes.Home", .device = {.platformName = "iPhone OS", .model = "iPhone"}});
    game.changeAccount([](standin::Call&, standin::Account& account) { account.linkedEmail = "kiwi@grove.test"; });
    game.load();

    GoogleConnection.startConnection(false, settings);
    ASSERT_TRUE(showsAlert(game, errorTitle));
    EXPECT_TRUE(mainPlayer.hasVerifiedEmail);
    EXPECT_NE(game.account().linkedEmail, "");

    zarnNative.googleAnswer = R"({"status": 1, "playerEmail": "kiwi@grove.test"})";
    GoogleConnection.startConnection(false, settings);
    ASSERT_TRUE(showsAlert(game, "Google Plus Disconnecting Title"));
    EXPECT_FALSE(mainPlayer.hasVerifiedEmail);
    EXPECT_EQ(game.account().linkedEmail, "");

    GoogleConnection.startConnection(false, settings);
    ASSERT_TRUE(showsAlert(game, "Google Plus Connection successfull title"));
    EXPECT_EQ(game.account().linkedEmail, "kiwi@grove.test");
}
