/*
 * Drives the whole game through suspend, resume, exit, sleep and lost connections, and checks the
 * reminders, the message hub, the page rewards and above all whether the player is loaded again.
 * The fixture first brings a rich player to the home scene. A test then moves the clock with skip,
 * in seconds, or runs the game with advance, in milliseconds, and looks at the client's global
 * state and the requests sent. One limit recurs: after 300 seconds the game goes on where it was,
 * after 301 it loads.
 */
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "core/ServerTime.h"
#include "features/chat/MessagePipe.h"
#include "features/navigation/LiveBattleScenes.h"
#include "features/payments/PurchaseComponent.h"
#include "features/rewards/RewardEndpoints.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/EffectsManager.h"

using enum SystemEvent::Type;

namespace {

class Away : public testing::Test {
protected:
    Away()
    {
        game.start();
        EXPECT_TRUE(comesHome(game));
    }

    // No frame runs, so the time away is exact.
    void leaveFor(Seconds seconds)
    {
        game.game().handle(SystemEvent{applicationSuspend});
        game.skip(seconds);
        game.send(SystemEvent{applicationResume});
    }

    // The frames run here give the hub time to subscribe or let go before the server is asked.
    bool listensTo(const std::string& channel)
    {
        game.advance(200);
        return game.server().hub().hasSubscribers(channel);
    }

    TestGame game{{.player = TestGame::Who::Rich}};
};

} // namespace

TEST_F(Away, RemindersStandAndTheHubIsClosedOnlyWhileTheGameIsAway)
{
    const Seconds now = platform.wallClock();
    // With the other cards long rested, the card reminder can only come from the tired one.
    for (auto& [id, card] : mainPlayer.cards)
        card.setLastUsageDate(0);
    UserCard& tired = mainPlayer.cards.begin()->second;
    tired.setLastUsageDate(serverNow());
    mainPlayer.nextDailyRewardTime = serverNow() + 5000;

    game.send(SystemEvent{applicationSuspend});
    std::vector<Seconds> delays;
    for (const auto& reminder : phone.notifications.scheduled)
        delays.push_back(reminder.dueAt - now);
    // The order counts too: two fixed reminders after one and seven days, then the tired card,
    // then the daily reward 5000 seconds ahead.
    EXPECT_EQ(delays, (std::vector<Seconds>{day, 7 * day, tired.cooldownRemaining(), 5000}));
    EXPECT_EQ(Language.missingKeys(), std::set<std::string>{});
    EXPECT_FALSE(listensTo(concat("user", mainPlayer.id)));
    EXPECT_EQ(zarnNative.calls().back().function, "onPause");

    game.send(SystemEvent{applicationResume});
    EXPECT_TRUE(phone.notifications.scheduled.empty());
    EXPECT_EQ(game.requests(API_PlayerComeback).size(), 1U);
    EXPECT_TRUE(listensTo(concat("user", mainPlayer.id)));
    EXPECT_TRUE(listensTo(concat("tribe", mainPlayer.tribe->id)));
}

TEST_F(Away, AfterMinutesTheGameGoesOnWhereItWas)
{
    UserCard& tired = mainPlayer.cards.begin()->second;
    tired.setLastUsageDate(serverNow());
    const Seconds readyAt = serverNow() + tired.cooldownRemaining();

    leaveFor(300);
    EXPECT_EQ(scenes.currentPath(), "Scenes.Home");
    EXPECT_FALSE(playerLoader.isLoading());
    game.advance(1100);
    // The card may have recovered meanwhile, so the expected rest is held at 0, with one second
    // allowed for the clock to turn.
    EXPECT_NEAR(tired.cooldownRemaining(), std::max<Seconds>(secondsLeft(readyAt), 0), 1);

    leaveFor(301);
    EXPECT_EQ(scenes.currentPath(), "Scenes.Loading");
}

TEST_F(Away, AfterMinutesWithoutALineTheGameLoadsOnceThePlayerIsFree)
{
    // Cuts the line, gives the game two seconds to notice, lets the outage pass and tells whether
    // a load begins within 20 seconds of the line's return.
    const auto loadsAfter = [this](Seconds outage) {
        game.transport().setReachable(false);
        game.advance(2000);
        game.skip(outage);
        game.transport().setReachable(true);
        return game.advanceUntil([] { return playerLoader.isLoading(); }, 20'000);
    };
    EXPECT_FALSE(loadsAfter(200));
    scenes.showOverlay("Scenes.SettingsOverlay");
    // The open overlay holds the load back. It is put off, not dropped, as it begins once the
    // overlay is gone.
    EXPECT_FALSE(loadsAfter(301));
    scenes.hideOverlay();
    EXPECT_TRUE(game.advanceUntil([] { return playerLoader.isLoading(); }, 5000));
    ASSERT_TRUE(comesHome(game));
    EXPECT_FALSE(game.advanceUntil([] { return playerLoader.isLoading(); }, 20'000));
}

TEST_F(Away, AWindowThatStaysOpenLoadsOnceForEachDailyRewardWhenThePlayerIsFree)
{
    // Counts the load requests of a day spent in front of the game. Each round is 199 seconds
    // skipped and 1000 milliseconds run, so 432 rounds make 86,400 seconds, and no single gap
    // comes near the 300 seconds that would load for another reason.
    const auto loadsInADay = [this] {
        const auto before = game.requests(API_LoadPath).size();
        for (Seconds time = 0; time < day; time += 200) {
            game.skip(199);
            game.advance(1000);
        }
        return game.requests(API_LoadPath).size() - before;
    };
    scenes.gotoScene("Scenes.LeagueScene");
    EXPECT_EQ(loadsInADay(), 0U);
    scenes.gotoScene("Scenes.Home");
    scenes.showOverlay("Scenes.SettingsOverlay");
    EXPECT_EQ(loadsInADay(), 0U);
    scenes.hideOverlay();
    const std::int64_t gold = mainPlayer.gold;
    ASSERT_TRUE(game.advanceUntil([] { return playerLoader.isLoading(); }, 5000));
    ASSERT_TRUE(comesHome(game));
    EXPECT_GT(mainPlayer.gold, gold);

    // A server may go on naming a time that has come.
    game.transport().tamper = [](const std::string& path, Json& data) {
        if (path == API_LoadPath)
            data.set("daily_reward", {{"next_reward_at", data["now"]}});
    };
    // The reward named by the last unaltered reply falls due once in this day. The load for it is
    // told a time already come, and must not answer that with load after load.
    EXPECT_EQ(loadsInADay(), 1U);
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(loadsInADay(), 0U);

    // The reply was written before the reward was due, and the load ends after that.
    game.transport().tamper = [](const std::string& path, Json& data) {
        if (path == API_LoadPath)
            data.set("daily_reward", {{"next_reward_at", data["now"].int64() + 1}});
    };
    // The time named lies one second ahead when the reply is written and behind when the load
    // ends, so a load is due from the start of the next count.
    gameLoad.reload();
    ASSERT_TRUE(comesHome(game));
    const std::string otherKey = platform.settings.key("secondSamplePlayer");
    Settings().saveSetting(Setting::restoreKey, otherKey);
    EXPECT_EQ(loadsInADay(), 0U) << "it would bring another window's player";
    Settings().saveSetting(Setting::restoreKey, mainPlayer.restoreKey);
    EXPECT_TRUE(game.advanceUntil([] { return playerLoader.isLoading(); }, 5000));
}

// On whatever screen: it shows what was.
TEST_F(Away, AfterASleepWithTheGameInFrontItLoads)
{
    scenes.gotoScene("Scenes.TribeManager");
    for (const Seconds sleep : {200, 301}) {
        game.skip(sleep);
        game.game().wake(sleep);
        EXPECT_EQ(playerLoader.isLoading(), sleep > 300);
    }
    EXPECT_TRUE(comesHome(game));
}

TEST_F(Away, AfterDaysThePlayerIsAsTheServerHasHimNow)
{
    const std::string formerTribe = concat("tribe", mainPlayer.tribe->id);
    scenes.gotoScene("Scenes.Gallery");
    scenes.showOverlay("Scenes.SettingsOverlay");
    const auto busy = activityIndicator.hold();
    game.changeAccount([](standin::Call& call, standin::Account& account) {
        account.gold = 77;
        account.tribeId = 0;
        account.position = TribePosition::None;
        for (auto& [id, card] : account.cards)
            card.lastUsedAt = call.now;
    });

    leaveFor(9 * day);
    EXPECT_FALSE(activityIndicator.isShowing());
    ASSERT_TRUE(comesHome(game));
    EXPECT_FALSE(scenes.overlay());
    // Nine days away bring the base gold of one reward, not of nine.
    EXPECT_EQ(mainPlayer.gold, 77 + mainPlayer.dailyRewardBaseGold);
    EXPECT_FALSE(UserCard::calculateMaximumCooldownTime());
    EXPECT_FALSE(listensTo(formerTribe));
    EXPECT_TRUE(listensTo(concat("user", mainPlayer.id)));
}

TEST_F(Away, WithoutAConnectionTheReloadWaitsForThePlayer)
{
    EffectsManager.disableTouch();
    game.transport().setReachable(false);
    leaveFor(day);
    ASSERT_TRUE(showsAlert(game, "Load Failed"));
    game.transport().setReachable(true);
    // Closing the alert tries again, so the line has to be back before it.
    closeAlert(game);
    EXPECT_TRUE(comesHome(game));
    EXPECT_TRUE(listensTo(concat("user", mainPlayer.id)));
}

TEST_F(Away, NeitherAPaymentNorTheStoryIsBrokenOff)
{
    // While this hold lives, no load may begin, however long the absence.
    auto payment = SKComponent.holdNotLoading();
    const auto busy = activityIndicator.hold();
    leaveFor(day);
    EXPECT_FALSE(activityIndicator.isShowing());
    EXPECT_FALSE(playerLoader.isLoading());

    // The reminders of the first absence still stand, and must not come twice.
    const auto reminders = phone.notifications.scheduled.size();
    leaveFor(0);
    EXPECT_LE(phone.notifications.scheduled.size(), reminders);

    // What was put off for the payment's sake follows it.
    payment.reset();
    EXPECT_TRUE(game.advanceUntil([] { return playerLoader.isLoading(); }, 20'000));
    ASSERT_TRUE(comesHome(game));
    // The story holds a load back even after a day away, whereas the settings overlay is closed
    // for it on a return.
    scenes.showOverlay("Scenes.StoryScene");
    leaveFor(day);
    EXPECT_FALSE(playerLoader.isLoading());
}

TEST_F(Away, OnePageRewardIsClaimedAtEachReturnAndNoneIsLost)
{
    settings.saveSetting(Setting::perFormInstagram, true);
    settings.saveSetting(Setting::perFormFB, true);
    const std::int64_t gold = mainPlayer.gold;

    // A claim lost to the connection keeps its flag, so the same reward is tried again at the next
    // return.
    game.answer(API_ClaimInstagramReward, standin::Fault::NoConnection);
    leaveFor(600);
    EXPECT_FALSE(game.shows("reload"));
    ASSERT_TRUE(comesHome(game));
    EXPECT_EQ(mainPlayer.gold, gold);

    // Instagram goes first, and one return claims one reward, so Facebook has to wait for the next
    // absence.
    for (const char* title : {"Instagram Reward", "Facebook Reward"}) {
        leaveFor(600);
        ASSERT_TRUE(showsAlert(game, title));
        closeAlert(game);
        ASSERT_TRUE(comesHome(game));
    }
    EXPECT_EQ(mainPlayer.gold, gold + Constants.Player_InstagramLikeBonus + Constants.Player_FacebookLikeBonus);
    leaveFor(600);
    EXPECT_TRUE(playerLoader.isLoading());
}

TEST_F(Away, APageRewardThatIsRefusedDoesNotStandInTheWayOfTheNext)
{
    settings.saveSetting(Setting::perFormInstagram, true);
    settings.saveSetting(Setting::perFormFB, true);
    // A refusal, unlike a missing connection, settles the claim; otherwise this reward would be
    // tried at each return and the other never reached.
    game.answer(API_ClaimInstagramReward, standin::Refusal{ErrorCode::AlreadyCollected});
    leaveFor(day);
    ASSERT_TRUE(comesHome(game));

    leaveFor(day);
    EXPECT_TRUE(showsAlert(game, "Facebook Reward"));
}

TEST_F(Away, WhoQuitsAtTheEndOfALiveBattleSaysGoodbye)
{
    MessagePipe.subscribeForBattleChat(7);
    // Leaving from the home scene says nothing, though the chat is subscribed. Only the exit from
    // the outcome scene does, hence one line below and not two.
    game.send(SystemEvent{applicationExit});
    scenes.gotoScene(LiveBattleOutcomeParams{.battleId = 7});
    game.send(SystemEvent{applicationExit});
    game.advance(200);
    const auto& heard = MessagePipe.battleMessages.lines();
    ASSERT_EQ(heard.size(), 1U);
    EXPECT_EQ(heard[0].text, "Player \"" + mainPlayer.name + "\" left the chat");
}

TEST(AwayAtTheStart, NobodyIsReportedBackAndTheLoadRunsOnce)
{
    TestGame game;
    game.start();
    game.send(SystemEvent{applicationSuspend});
    // No player is loaded yet, so there is no card or daily reward to remind of: two reminders
    // against the four of a loaded player.
    EXPECT_EQ(phone.notifications.scheduled.size(), 2U);
    game.skip(day);
    game.send(SystemEvent{applicationResume});
    EXPECT_FALSE(hub);
    ASSERT_TRUE(comesHome(game));
    EXPECT_TRUE(game.requests(API_PlayerComeback).empty());
    // The load begun before the absence is carried on, where a day away would otherwise start a
    // second.
    EXPECT_EQ(game.requests(API_LoadPath).size(), 1U);
}
