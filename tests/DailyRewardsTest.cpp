/*
 * Follows the daily reward from the server's reckoning to the strip of days on screen. The first
 * tests set the player's day directly and read the strip as one line of text. The next ones run
 * the launch with a restored account or a lost reply, and ask whether the strip shows. The last
 * one speaks to the server alone, moving the clock and comparing the day named and the gold paid.
 */
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "features/navigation/RewardScenes.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/Image.h"
#include "tests/Launch.h"
#include "tests/ScriptedPlayer.h"
#include "ui/Theme.h"

namespace {

// "4x+500 5o+600": each day that shows, whether it is ticked or open, and its gold.
std::string strip(const TestGame& game)
{
    std::string rows;
    // Goes three days beyond either end of the longest series below, 1 to 40, so a day shown
    // outside the series turns up in the text.
    for (int number = -3; number <= 43; ++number) {
        if (const std::string row = concat("day", number); game.shows(row)) {
            const bool isTicked = game.get<Image>(row + ".box").pictureName().starts_with("Rewards/GV-Signed");
            rows += concat(rows.empty() ? "" : " ", number, isTicked ? "x" : "o", game.text(row + ".gold"));
        }
    }
    return rows;
}

} // namespace

TEST(DailyRewards, TheStripShowsFourDaysOfTheSeriesAroundToday)
{
    TestGame game({.player = TestGame::Who::Rich});
    // The strip begins a day before today but is held between day 1 and three days before the
    // last. For 29 of 30 it would begin at 28, which leaves too few days, so it begins at 27. Past
    // the last day nothing shows.
    const struct {
        int today, lastDay;
        const char* rows;
    } cases[] = {{1, 30, "1o+10 2o+20 3o+30 4o+50"},
                 {5, 30, "4x+50 5o+60 6o+70 7o+80"},
                 {29, 30, "27x+330 28x+350 29o+360 30o+370"},
                 {30, 30, "27x+330 28x+350 29x+360 30o+370"},
                 {30, 40, "29x+360 30o+370 31o+380 32o+400"},
                 {2, 2, "1x+10 2o+20"},
                 {31, 30, ""}};
    mainPlayer.dailyRewardBaseGold = 10;
    for (const auto& each : cases) {
        mainPlayer.currentDayNumber = each.today;
        Constants.DAILY_REWARD_MAX_DAY = each.lastDay;
        game.open(DailyRewardsParams::scenePath);
        EXPECT_EQ(strip(game), each.rows);
        // The next round must open a new strip, not find the old one.
        scenes.hideOverlay();
    }
}

TEST(DailyRewards, ItTicksTodayAndLetsGoOnlyAfterItsCelebration)
{
    TestGame game(DailyRewardsParams::scenePath);
    game.advance(4000);
    EXPECT_TRUE(strip(game).starts_with("1o"));
    // After 6.8 seconds in all today is ticked, with one sound.
    game.advance(2800);
    EXPECT_TRUE(strip(game).starts_with("1x"));
    EXPECT_EQ(std::ranges::count(game.sounds(), Theme::checkBoxSound), 1);

    // Back does nothing during the celebration; once the close button can be reached, it closes
    // the strip.
    game.pressBack();
    EXPECT_FALSE(game.shows("close"));
    game.advance(800);
    EXPECT_TRUE(game.canReach("close"));
    game.pressBack();
    game.advance(500);
    EXPECT_EQ(scenes.overlay(), nullptr);
}

TEST(DailyRewards, ARestoreThatLoadsTwiceStillShowsIt)
{
    TestGame game;
    // A second account on the same server. Its restore key lets the game change over to it later.
    standin::ScriptedPlayer other(game.server());
    const std::string key = other.load()["restore_key"].text();
    game.start();
    ASSERT_TRUE(comesHome(game));

    game.skip(day);
    gameLoad.restorePlayer(key, "");
    ASSERT_TRUE(game.advanceUntil([] { return scenes.overlayPath() == DailyRewardsParams::scenePath; }));
    // The other account's first load was its day 1, so a day later it is on day 2.
    EXPECT_EQ(mainPlayer.currentDayNumber, 2);
}

TEST(DailyRewards, OneThatWasNeverShownIsNotCelebratedForAnotherAccount)
{
    TestGame game;
    standin::ScriptedPlayer other(game.server());
    const std::string key = other.load()["restore_key"].text();
    game.start();
    ASSERT_TRUE(comesHome(game));

    // As for a new player, who is led into the story instead.
    mainPlayer.hasDailyReward = true;
    gameLoad.restorePlayer(key, "");
    ASSERT_TRUE(game.advanceUntil([] { return !launcher.isAtWork(); }));
    game.advance(500);
    // The key is compared as well, because an empty overlay would also be seen if the restore
    // hadn't happened.
    EXPECT_EQ(std::pair(mainPlayer.restoreKey, scenes.overlayPath()), std::pair(key, std::string()));
}

TEST(DailyRewards, ALostReplyDoesNotKeepTheStripFromShowing)
{
    // Outlives the games below, so each start finds the server as the one before left it.
    auto world = std::make_shared<TestWorld>();
    const auto startAnew = [&](std::optional<standin::Fault> fault) {
        TestGame game({.player = TestGame::Who::None, .world = world});
        if (fault)
            game.answer(API_LoadPath, *fault);
        game.start();
        game.advanceUntil([] { return !launcher.isAtWork(); });
        const bool hasStrip = scenes.overlayPath() == DailyRewardsParams::scenePath;
        EXPECT_TRUE(comesHome(game));
        return hasStrip;
    };
    EXPECT_FALSE(startAnew({}));
    world->milliseconds += day * 1000;
    // The server has paid but its reply is lost. The repeated request must still bring the news of
    // the reward, and the start after that, on the same day, must not.
    EXPECT_TRUE(startAnew(standin::Fault::Lost));
    EXPECT_FALSE(startAnew({}));
}

TEST(DailyRewards, TheServerPaysOnceADayAndBeginsAnewAfterAGapOrTheLastDay)
{
    TestGame game;
    standin::ScriptedPlayer player(game.server());
    const Json first = player.load();
    const std::int64_t base = first["daily_reward"]["base_gold"].int64();
    const Seconds midnight = first["daily_reward"]["next_reward_at"].int64();
    // Whole days so far plus one: from a beginning a day and a half in, the next midnight is at
    // two days.
    EXPECT_EQ(midnight, (TestWorld::beginning / day + 1) * day);

    // The day that the load names, and the gold that it has paid, in base amounts.
    const auto comeBackAfter = [&](Seconds pause) {
        const std::int64_t gold = player.account().gold;
        game.skip(pause);
        const Json data = player.load(first["restore_key"].text());
        player.post(API_Constants);
        EXPECT_GT(data["daily_reward"]["next_reward_at"].int64(), data["now"].int64());
        // Gold is counted in base amounts, so the expected numbers hold whatever the server's base
        // is.
        return std::pair(data["daily_reward"]["day_index"].integer(), int((data["gold"].int64() - gold) / base));
    };
    // One second short of midnight nothing is due; the next second brings day 2 and two base
    // amounts.
    EXPECT_EQ(comeBackAfter(midnight - TestWorld::beginning - 1), std::pair(0, 0));
    EXPECT_EQ(comeBackAfter(1), std::pair(2, 2));
    EXPECT_EQ(comeBackAfter(day - 1), std::pair(0, 0));
    // From a second before one midnight to the midnight after it: a whole day has gone by without
    // a visit, so the series begins again at 1.
    EXPECT_EQ(comeBackAfter(day + 1), std::pair(1, 1));
    for (int number = 2; number < 30; ++number)
        comeBackAfter(day);
    // The loop has led from day 2 to day 29. Day 30 pays 37 base amounts, and the visit after it
    // starts over.
    EXPECT_EQ(comeBackAfter(day), std::pair(30, 37));
    EXPECT_EQ(comeBackAfter(day), std::pair(1, 1));

    player.changeAccount([](standin::Call&, standin::Account& account) { account.level = 2; });
    // At level 2 nothing is named or paid, though a day has passed since day 1.
    EXPECT_EQ(comeBackAfter(day), std::pair(0, 0));
}
