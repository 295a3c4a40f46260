#include "core/CachedImageView.h"
#include "core/Constants.h"
#include "data/GameData.h"
#include "model/Player.h"
#include "server/Account.h"
#include "tests/ProfileSteps.h"

namespace {

void openSocial(TestGame& game)
{
    if (!game.shows("social"))
        push(game, "openButton");
    push(game, "social");
}

void pushAll(TestGame& game, const std::vector<const char*>& buttons)
{
    for (const char* button : buttons)
        push(game, button);
}

void fillInTheProfile(TestGame& game)
{
    pushAll(game, {"avatar", "set2", "avatar104", "accept", "Mood", "choice5", "accept"});
    movePane(game);
    enterDetail(game, "Real Name", "کیوی سبز");
    enterDetail(game, "Birth Year", "۱۳۹۰");
    enterDetail(game, "Address", "Orchard 3");
    pushAll(game, {"Gender", "choice1", "choice2", "accept", "Phone"});
    fillIn(game, "mobileField", askForCode(game, "09121234567"));
    push(game, "confirmButton");

    // What the cut line has kept back goes out when the screen is left.
    game.transport().setReachable(false);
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

class ProfileJourney : public testing::TestWithParam<const char*> {};

} // namespace

TEST_P(ProfileJourney, WhatIsSetOnOneDeviceShowsOnAnother)
{
    const auto world = std::make_shared<TestWorld>();
    std::string restoreKey;
    {
        TestGame game({.scene = HomeParams::scenePath,
                       .player = TestGame::Who::Fresh,
                       .language = GetParam(),
                       .world = world,
                       .others = standin::Others::Still});
        const std::int64_t gold = mainPlayer.gold;
        openSocial(game);
        fillInTheProfile(game);
        redeem(game, "Invite Button Label", "melon");
        game.setLevel(6);
        game.open(HomeParams::scenePath);
        redeem(game, "Reward Code Title", "welcome");
        EXPECT_EQ(mainPlayer.gold, gold + Constants.Player_InviteeReward + 5000);
        restoreKey = mainPlayer.restoreKey;
    }

    const TemporaryFolder secondDevice;
    TestGame game({.language = GetParam(), .world = world, .documents = secondDevice.path()});
    ASSERT_FALSE(game.load({.restoreKey = restoreKey}));
    game.open(SocialParams::scenePath);
    EXPECT_EQ(game.get<CachedImageView>("avatarPicture").pictureName(), "Avatars/Avatar104.png");
    const std::pair<std::string, std::string> rows[] = {{"Mood", Language["Calm"]},
                                                        {"Real Name", "کیوی سبز"},
                                                        {"Birth Year", Language.adjustNumber(1390)},
                                                        {"Gender", Language["Female"]},
                                                        {"Phone", Language.adjustNumber("09121234567")},
                                                        {"Address", "Orchard 3"}};
    for (const auto& [row, value] : rows)
        EXPECT_EQ(game.text(row + ".value"), value);
}

INSTANTIATE_TEST_SUITE_P(Languages, ProfileJourney, testing::Values("en", "fa"));
