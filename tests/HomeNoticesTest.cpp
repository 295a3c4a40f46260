/*
 * Checks which banners the home screen posts, how often and to whom. A number that is normally
 * drawn picks the banner, and the tests pass it to HomeNotices::post directly so that chance plays
 * no part. Whether a banner appears then depends on the player's level, gold and settings.
 */
#include "features/home/HomeNotices.h"
#include "core/Language.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "tests/Home.h"
#include "ui/NotificationView.h"

namespace {

bool postsBanner(TestGame& game, int draw)
{
    // Without this a banner from the case before would be taken for a new one.
    notifications.removeCurrentNotification(Pace::AtOnce);
    HomeNotices::post(draw);
    game.advance(1000);
    return game.tree().find("NotificationView") != std::string::npos;
}

} // namespace

TEST_F(Home, DrawsABannerAtMostEveryFourHours)
{
    const auto drawsAfter = [&](Seconds pause) {
        settings.setSettingForKey(Setting::lastNotification, platform.wallClock() - pause);
        comeHome();
        // Reading the settings back shows whether the new time was really saved. The 1 stored at
        // the start can never equal the clock.
        settings.loadSettings();
        return settings[Setting::lastNotification].int64() == platform.wallClock();
    };
    settings.saveSetting(Setting::lastNotification, 1);
    // Exactly four hours are still too few; one second more is enough.
    EXPECT_FALSE(drawsAfter(4 * hour));
    EXPECT_TRUE(drawsAfter(4 * hour + 1));
}

TEST_F(Home, BannersSuitThePlayer)
{
    // Draw, level, whether an email is known, and whether a banner is due.
    const std::tuple<int, int, bool, bool> cases[] = {
        {6, 7, false, true},  {9, 6, false, false},  {9, 7, true, false},  {10, 7, false, false},
        {11, 4, false, true}, {19, 3, false, false}, {19, 4, true, false}, {20, 7, false, false}};
    for (const auto& [draw, level, hasEmail, isPosted] : cases) {
        mainPlayer.level = level;
        settings.setSettingForKey(Setting::hasEmail, hasEmail);
        EXPECT_EQ(postsBanner(game, draw), isPosted) << draw << " at level " << level;
    }

    ASSERT_TRUE(postsBanner(game, 3));
    game.tap("Facebook");
    EXPECT_TRUE(settings[Setting::perFormFB].boolean());
    EXPECT_EQ(phone.openedURLs, std::vector<std::string>{Constants.APP_FacebookPage});
}

TEST_F(Home, SuggestsTheDearestPackThatThePlayerCanAfford)
{
    // The price has to be exceeded: 15,000 gold still brings the Red Pack, one coin more the
    // Silver Pack.
    const std::pair<std::int64_t, const char*> cases[] = {
        {6'500, nullptr}, {15'000, "Red Pack"}, {15'001, "Silver Pack"}, {900'000'000, "Black Pack"}};
    for (const auto& [gold, pack] : cases) {
        mainPlayer.gold = gold;
        EXPECT_EQ(postsBanner(game, 1), pack != nullptr) << gold;
        if (pack) {
            EXPECT_TRUE(game.shows(Language.localizedString("You can buy item", {{"name", Language[pack]}}))) << gold;
        }
    }
}

TEST(HomeNotices, InviteToGoogleOnlyWhereItCanBringAVillageBack)
{
    TestGame game({.scene = HomeParams::scenePath, .store = "appstore"});
    mainPlayer.canUseVitrin = false;
    EXPECT_FALSE(postsBanner(game, 11));
    mainPlayer.canUseVitrin = true;
    EXPECT_TRUE(postsBanner(game, 11));
}
