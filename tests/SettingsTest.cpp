/*
 * Plays through the settings overlay as a player would, pressing its buttons in a simulated game,
 * and checks what is shown, stored and sent. The settings store and the test world outlast a
 * single overlay or game, so several tests leave and come back to see what was kept. The account
 * tests also make the server refuse, fail or lose a reply, and then compare the player's name and
 * nectar.
 */
#include "model/Settings.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "features/account/AccountOverlays.h"
#include "features/navigation/AccountScenes.h"
#include "model/Player.h"
#include "platform/Phone.h"
#include "scene/Switch.h"
#include "server/Account.h"
#include "tests/AccountSteps.h"
#include "ui/AudioManager.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr auto overlay = SettingsParams::scenePath;

} // namespace

TEST(Settings, TheMusicSwitchIsHeardAndKept)
{
    TestGame game(overlay);
    push(game, "music");
    EXPECT_FALSE(AudioManager.musicEnabled);
    // Going to another overlay and back builds the switch anew, and loading reads the stored
    // value, so neither check can pass on what was merely in memory.
    push(game, "credits");
    escapeTo(game, overlay);
    settings.loadSettings();
    EXPECT_EQ(settings[Setting::bgMusicEnabled], false);
    EXPECT_FALSE(game.get<Switch>("music").isOn());

    push(game, "music");
    EXPECT_EQ(std::ranges::count(game.sounds(), "GV-bg-music.mp3"), 1);
    escapeTo(game, "");
}

TEST(Settings, TwoWindowsKeepEachOthersChangesAndEveryKey)
{
    TestGame game;
    settings.saveSetting(Setting::restoreKey, "first");
    // Two objects over one store act as two windows, each with its own copy of the values.
    Settings other;
    other.loadSettings();
    // The other window loaded before this, so its copy is out of date when it saves isInvited. Its
    // save must not put back the old value of rated.
    settings.saveSetting(Setting::rated, true);
    settings.saveSetting(Setting::restoreKey, "second");
    other.saveSetting(Setting::isInvited, true);
    EXPECT_EQ(other.restoreKey(), "first") << "its player stays until it loads";
    other.loadSettings();
    EXPECT_EQ(other.restoreKey(), "second");

    // This changes the value in memory only. The other window stores "fourth" before saveSettings
    // writes "third" over it.
    settings.setSettingForKey(Setting::restoreKey, "third");
    other.saveSetting(Setting::restoreKey, "fourth");
    settings.saveSettings();
    other.loadSettings();
    EXPECT_TRUE(other[Setting::rated].boolean() && other[Setting::isInvited].boolean());
    EXPECT_EQ(other.restoreKey(), "third");
    // Each key that was replaced in the store is kept in the order it was replaced. "third" is
    // missing because it is the current one.
    EXPECT_EQ(other[Setting::formerRestoreKeys], Json::array({"first", "second", "fourth"}));
}

TEST(Settings, SupportHearsWhoAsksAndWithoutAChatGetsAMail)
{
    TestGame game(overlay);
    push(game, "support");
    std::vector<Json> requests;
    for (const auto& call : zarnNative.calls())
        if (call.function == "crispSDK")
            requests.push_back(call.request);
    // Stops here on a wrong count, since the lines below index into the list.
    ASSERT_EQ(requests.size(), 3U);
    EXPECT_EQ(requests[0]["operation"], "Init");
    EXPECT_EQ(requests[1]["playerId"], toText(mainPlayer.id));
    EXPECT_EQ(requests[2], (Json{{"operation", "OpenChatBox"}, {"locale", "en"}}));
    EXPECT_EQ(phone.openedURLs, std::vector<std::string>{"mailto:support@grovanta.test"});
}

TEST(Settings, OnlyTheHomeCountryChoosesALanguageWhichTakesANewStart)
{
    // Shared by the three games, so a later one finds what an earlier one kept. The inner blocks
    // end each game before the next begins.
    const auto world = std::make_shared<TestWorld>();
    {
        TestGame game({.scene = overlay, .world = world});
        EXPECT_FALSE(game.shows("fa") || game.shows("google"));
    }
    {
        TestGame game({.scene = overlay, .language = "fa", .device = phoneAtHome, .world = world});
        push(game, "en");
        ASSERT_TRUE(showsAlert(game, "Language"));
        // Leaving the alert without an answer must not end the program. Only Quit does.
        escapeTo(game, "");
        EXPECT_FALSE(platform.wantsExit);
        openSettings(game);
        push(game, "en");
        game.tap("Quit");
        EXPECT_TRUE(platform.wantsExit);
    }
    // No language is given here, so English can only come from the choice made in the game before.
    TestGame game({.language = "", .device = phoneAtHome, .world = world});
    EXPECT_EQ(Language.lang, "en");
}

TEST(Settings, OnlyAnAppleDeviceUnlinksGoogle)
{
    for (const bool isApple : {false, true}) {
        TestGame game({.scene = overlay, .device = phoneAtHome, .store = isApple ? "sibche" : "myket"});
        push(game, "google");
        // Without an Apple device, a question comes before the sign-in and has to be allowed
        // first.
        if (!isApple)
            push(game, "Allow");
        signInAs(game, "kiwi@grove.test");
        ASSERT_TRUE(showsAlert(game, "Google Plus Connection successfull title"));
        closeAlert(game);

        openSettings(game);
        EXPECT_EQ(game.text("google"), Language[isApple ? "Disconnect Google" : "Connect to Google"]);
        push(game, "google");
        // On an Apple device the second push clears the address and leaves the overlay. Elsewhere
        // the address stays, and so does the overlay.
        EXPECT_EQ(game.account().linkedEmail.empty(), isApple);
        EXPECT_EQ(scenes.overlayPath() == overlay, !isApple);
    }
}

TEST(Settings, ANewNameTakesTheLevelAndTheNectar)
{
    TestGame game({.scene = overlay, .others = standin::Others::Still});
    // The level is still too low, so the press leads nowhere.
    push(game, "changeName");
    EXPECT_EQ(scenes.overlayPath(), overlay);

    // Sets the nectar on the server and the lowest level that allows a new name, then opens the
    // overlay afresh so that it shows both.
    const auto tryWithNectar = [&](std::int64_t nectar) {
        game.changeAccount([=](standin::Call&, standin::Account& account) { account.nectar = nectar; });
        game.setLevel(Constants.MinPlayerLevelForChangingName);
        game.open(overlay);
        push(game, "changeName");
    };
    const std::int64_t price = Constants.PlayerChangeNameCostNectar;
    tryWithNectar(price - 1);
    EXPECT_EQ(scenes.overlayPath(), "Scenes.AlertOverlay");
    tryWithNectar(price + 7);
    escapeTo(game, ChangeNameParams::scenePath);

    // The name of a computer player is sure to be taken already.
    fillIn(game, "name", game.server().database().findBy<standin::Account>("is_computer", true)->name);
    push(game, "change name");
    EXPECT_EQ(game.text("helpLabel"), Language["Somebody Chosen This Name Before You"]);
    fillIn(game, "name", "Admiral Kiwi");
    game.answer(API_PROFILE_SET_PLAYER_INFO, standin::Fault::NoConnection);
    game.tap("change name");
    ASSERT_TRUE(showsAlert(game, "Select Player Name"));
    escapeTo(game, ChangeNameParams::scenePath);
    // The request never arrived, so nothing was paid.
    EXPECT_EQ(mainPlayer.nectar, price + 7);

    fillIn(game, "name", "Admiral Kiwi");
    push(game, "change name");
    EXPECT_FALSE(scenes.overlay());
    EXPECT_EQ(std::tuple(mainPlayer.name, mainPlayer.nectar), std::tuple(std::string("Admiral Kiwi"), 7L));

    tryWithNectar(price);
    fillIn(game, "name", "General Kiwi");
    // The server carries out the change, but its reply is lost. After the reload the new name is
    // there, and the price was taken once, leaving 0.
    game.answer(API_PROFILE_SET_PLAYER_INFO, standin::Fault::Lost);
    push(game, "change name");
    game.tap("Reload");
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(std::tuple(mainPlayer.name, mainPlayer.nectar), std::tuple(std::string("General Kiwi"), 0L));
}
