/*
 * A profile is filled in on one device and must come back whole on two others, once by restore key
 * and once by Google account. The three games run one after the other and share one TestWorld,
 * while each has a documents folder of its own, so the profile can pass between them only through
 * that world. The helpers each take one step of the way and expect the screen that the step before
 * has left. The whole journey is run once for each language.
 */
#include "core/CachedImageView.h"
#include "core/Constants.h"
#include "features/account/AccountOverlays.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "server/Account.h"
#include "tests/ProfileSteps.h"

namespace {

constexpr char googleAddress[] = "kiwi@grove.test";

void openSocial(TestGame& game)
{
    // The button may be hidden behind the one that opens the menu, so this works whether or not
    // the menu is open.
    if (!game.shows("social"))
        push(game, "openButton");
    push(game, "social");
}

void pushAll(TestGame& game, const std::vector<const char*>& buttons)
{
    for (const char* button : buttons)
        push(game, button);
}

// Somebody has played on this device, and the game has been installed anew since.
void startWithoutAccount(TestGame& game)
{
    // The order matters: the settings are loaded first, then both the key and the former ones are
    // cleared. Otherwise the start would find an account and not ask who he is.
    game.load();
    settings.saveSetting(Setting::restoreKey, {});
    settings.saveSetting(Setting::formerRestoreKeys, {});
    mainPlayer.reset();
    game.start();
    expectToBeAskedWhoHeIs(game);
}

// No random banner comes between the finger and the home screen's buttons.
void expectHome(TestGame& game)
{
    settings.saveSetting(Setting::lastNotification, platform.wallClock());
    ASSERT_TRUE(comesHome(game));
}

void pickAName(TestGame& game)
{
    push(game, "newUser");
    fillIn(game, "name", "Mother Melon");
    // The first tap creates no account yet but brings up other names to choose from. The second
    // one uses the name picked.
    game.tap("createAccountButton");
    ASSERT_TRUE(game.advanceUntil([&] { return game.canReach("offeredName2"); }));
    push(game, "offeredName2");
    // Read before the tap, because the offers go away with their screen.
    const std::string offered = game.text("offeredName2");
    game.tap("createAccountButton");
    expectHome(game);
    EXPECT_EQ(mainPlayer.name, offered);
}

void fillInTheProfile(TestGame& game)
{
    pushAll(game, {"avatar", "set2", "avatar104", "accept", "Mood", "choice5", "accept"});
    movePane(game);
    enterDetail(game, "Real Name", "کیوی سبز");
    // Typed in Persian digits, and expected later as the number 1390.
    enterDetail(game, "Birth Year", "۱۳۹۰");
    enterDetail(game, "Address", "Orchard 3");
    // Two choices before accepting: the second one counts, so the profile must say Female.
    pushAll(game, {"Gender", "choice1", "choice2", "accept", "Phone"});
    const std::string code = askForCode(game, "09121234567");
    // A wrong code first. It must be refused without using up the right one.
    fillIn(game, "mobileField", "1");
    push(game, "confirmButton");
    ASSERT_TRUE(showsAlert(game, "Verification"));
    escapeTo(game, PhoneNumberVerificationParams::scenePath);
    fillIn(game, "mobileField", code);
    push(game, "confirmButton");

    // What the cut line has kept back goes out when the screen is left.
    game.transport().setReachable(false);
    // Leaving the details tries to send them and fails. They must be kept, so that going back, now
    // with a connection, can send them.
    movePane(game);
    ASSERT_TRUE(showsAlert(game, "Profile setInfo ERROR :"));
    game.transport().setReachable(true);
    escapeTo(game, "");
    push(game, "back");
}

void redeem(TestGame& game, const char* box, const char* code)
{
    openSocial(game);
    pushAll(game, {"tab2", box});
    enterCode(game, code);
    escapeTo(game, "");
}

void useGoogle(TestGame& game, const char* button)
{
    pushAll(game, {button, "Allow"});
    signInAs(game, googleAddress);
}

void expectTheProfile(TestGame& game, const std::string& name)
{
    expectHome(game);
    EXPECT_EQ(mainPlayer.name, name);
    // The rows are on the social screen, so it is opened before any of them is read.
    openSocial(game);
    EXPECT_EQ(game.get<CachedImageView>("avatarPicture").pictureName(), "Avatars/Avatar104.png");
    // Numbers are expected in the digits of the current language, names and address just as they
    // were typed.
    const std::pair<std::string, std::string> rows[] = {{"Mood", Language["Calm"]},
                                                        {"Real Name", "کیوی سبز"},
                                                        {"Birth Year", Language.adjustNumber(1390)},
                                                        {"Gender", Language["Female"]},
                                                        {"Phone", Language.adjustNumber("09121234567")},
                                                        {"Address", "Orchard 3"}};
    for (const auto& [row, value] : rows)
        EXPECT_EQ(game.text(row + ".value"), value);
}

class ProfileJourney : public testing::TestWithParam<const char*> {
protected:
    TestGame::Options device(const TemporaryFolder& files) const
    {
        // The parameter is the language. The folder belongs to one device, the world to all three.
        return {.language = GetParam(), .device = phoneAtHome, .world = world, .documents = files.path()};
    }

    const std::shared_ptr<TestWorld> world = std::make_shared<TestWorld>();
};

} // namespace

TEST_P(ProfileJourney, WhatIsSetOnOneDeviceIsRestoredOnTwoOthers)
{
    // The folders are declared outside the blocks, so that each outlasts the game that writes into
    // it.
    const TemporaryFolder first, second, third;
    std::string name;
    std::string restoreKey;
    {
        // The block ends this game before the next one starts, as both use the same global player
        // and settings.
        TestGame game(device(first));
        game.server().populate(standin::Others::Still);
        startWithoutAccount(game);
        pickAName(game);
        // Counted after the account is made, so that the later sum holds just the two rewards.
        const std::int64_t gold = mainPlayer.gold;
        openSocial(game);
        fillInTheProfile(game);
        redeem(game, "Invite Button Label", "melon");
        game.setLevel(6);
        game.open(HomeParams::scenePath);
        redeem(game, "Reward Code Title", "welcome");
        EXPECT_EQ(mainPlayer.gold, gold + Constants.Player_InviteeReward + 5000);

        push(game, "back");
        openSettings(game);
        // Both are copied, because the next device begins with another player.
        name = mainPlayer.name;
        restoreKey = game.get<TextField>("linkCode").text();
        useGoogle(game, "google");
        ASSERT_TRUE(showsAlert(game, "Google Plus Connection successfull title"));
        escapeTo(game, "");
    }
    {
        TestGame game(device(second));
        // This device gets a new account without being asked and then changes to the old one,
        // while the third is asked at the start.
        game.start();
        expectHome(game);
        openSettings(game);
        push(game, "changeAccount");
        fillIn(game, "restoreKey", restoreKey);
        game.tap("restore");
        expectTheProfile(game, name);
    }
    TestGame game(device(third));
    startWithoutAccount(game);
    push(game, "existingPlayer");
    // An unknown key must only bring an alert, from which he can go back and take the other way.
    fillIn(game, "restoreKey", "forgotten");
    game.tap("restore");
    ASSERT_TRUE(showsAlert(game, "Profile Restore"));
    escapeTo(game, RestoreGameParams::scenePath);
    escapeTo(game, ExistingPlayerParams::scenePath);
    useGoogle(game, "byGoogle");
    expectTheProfile(game, name);
}

INSTANTIATE_TEST_SUITE_P(Languages, ProfileJourney, testing::Values("en", "fa"));
