/*
 * Answers the stage's system events and, outside debug builds, passes them on to the native layer.
 * A suspension drops the cached opponents and the hub, schedules reminders and notes the time; a
 * return opens the hub again for a loaded player and measures the absence from that time. An
 * absence beyond Launcher::longestAbsence can end in a reload by the launcher, after at most one
 * page reward has been claimed.
 */
#include "app/AppLifecycle.h"

#include "app/Launcher.h"
#include "base/Log.h"
#include "core/CommonScenes.h"
#include "core/Dialogs.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Network.h"
#include "core/ServerTime.h"
#include "features/battle/Opponents.h"
#include "features/chat/ChatMessage.h"
#include "features/chat/MessagePipe.h"
#include "features/navigation/LiveBattleScenes.h"
#include "features/navigation/TutorialScenes.h"
#include "features/payments/PurchaseComponent.h"
#include "features/rewards/RewardCalls.h"
#include "features/shop/PackScenes.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/EffectsManager.h"
#include "ui/Screen.h"

namespace {

// Gold for a visit to one of the game's pages, which is claimed when the player comes back from it.
struct PageReward {
    const char* setting;
    void (*claim)(Action, FailureCallback);
    const char* title;
    const char* text;
};

// The search takes the first entry whose setting is true. With both set, Instagram is claimed and
// Facebook waits for the next reload after an absence.
constexpr PageReward pageRewards[] = {{Setting::perFormInstagram, claimInstagramReward, "Instagram Reward",
                                       "You've successfully received a bonus for visiting Grovanta's Instagram page!"},
                                      {Setting::perFormFB, claimFBReward, "Facebook Reward",
                                       "You've successfully received a bonus for visiting Grovanta's Facebook page!"}};

void tellNativeLayer(SystemEvent::Type type)
{
    using enum SystemEvent::Type;
    // These are separate tests because a start needs two calls, onStart and then onResume.
    if (type == applicationStart)
        zarnNative.onStart();
    if (type == applicationStart || type == applicationResume)
        zarnNative.onResume();
    if (type == applicationSuspend)
        zarnNative.onPause();
    if (type == applicationExit)
        zarnNative.onExit();
}

void scheduleReminders()
{
    constexpr int greetingCount = 4;
    const auto remind = [](Seconds delay, const std::string& key) {
        // A missing cooldown arrives as 0 and an overdue reward as 0 or less, say -30, and neither
        // gets a reminder.
        if (delay > 0)
            phone.notifications.schedule(delay, Language[key]);
    };
    // A return in the middle of a purchase has left the last ones standing.
    phone.notifications.cancelAll();
    for (const Seconds delay : {day, 7 * day})
        remind(delay, concat("notification Message", dice.between(1, greetingCount)));
    remind(UserCard::calculateMaximumCooldownTime().value_or(0), "Cooldown Notification");
    if (mainPlayer.nextDailyRewardTime)
        remind(secondsLeft(*mainPlayer.nextDailyRewardTime), "Daily Reward Notification");
}

void leaveBattleChat()
{
    if (hub && scenes.currentPath() == LiveBattleOutcomeParams::scenePath)
        hub->publish(Json::from(ChatMessage::systemLine("left chat")));
}

} // namespace

AppLifecycle::AppLifecycle()
{
    stage.systemEvent.connect(life_, [this](const SystemEvent& event) { handle(event); });
}

void AppLifecycle::handle(const SystemEvent& event)
{
    // It may hold a receipt, so it stays out of the log.
    if (!event.url.empty())
        SKComponent.webPurchaseCallback(event.url);
    // A link is dealt with above whatever the event's type, which is why applicationOpen has
    // nothing left to do below.
    if (!Build::isDebug())
        tellNativeLayer(event.type);

    switch (event.type) {
    case SystemEvent::Type::applicationStart: return phone.notifications.cancelAll();
    case SystemEvent::Type::applicationSuspend: return suspend();
    case SystemEvent::Type::applicationResume: return resume();
    case SystemEvent::Type::applicationExit: return leaveBattleChat();
    case SystemEvent::Type::applicationOpen: return;
    }
}

void AppLifecycle::suspend()
{
    opponents.clearCachedBattleOpponents();
    scheduleReminders();
    MessagePipe.removeHub();
    // AppLifecycle::addSleep moves this time back, so it has to be set before that call.
    suspendTime_ = platform.wallClock();
}

void AppLifecycle::resume()
{
    if (mainPlayer.isLoaded()) {
        network.request({.path = API_PlayerComeback});
        MessagePipe.createHub();
        MessagePipe.initHub();
    }
    // The player comes back from paying, and a reload would lose the purchase.
    if (notLoading) {
        // Leaving here skips both the cancelling of reminders and the check of the absence.
        SKComponent.didComeBack();
        return activityIndicator.hideAll();
    }

    phone.notifications.cancelAll();
    // With a suspension at 5000 and a return at 5900, the player was away for 900.
    const Seconds away = platform.wallClock() - suspendTime_;
    if (away > Launcher::longestAbsence && scenes.currentPath() != LoadingParams::scenePath &&
        scenes.overlayPath() != StoryParams::scenePath && !SKComponent.isSendingReceipt())
        reloadAfterAbsence();
}

void AppLifecycle::reloadAfterAbsence()
{
    // The screen that is broken off won't take these down.
    activityIndicator.hideAll();
    EffectsManager.enableTouch();
    screenEvents.removeMoreView.emit();
    // The loading scene comes up now, while the load itself waits for the claim. The later reload
    // finds the scene already there.
    launcher.showScreen();
    scenes.removeScene(ReceivedParams::scenePath);

    const auto* reward =
        std::ranges::find_if(pageRewards, [](const PageReward& page) { return settings[page.setting].boolean(); });
    if (reward == std::end(pageRewards))
        return launcher.reload();

    // The setting stays until the server has said yes or no, so that a claim that gets lost is made again.
    const auto busy = activityIndicator.hold();
    // The callback carries the hold on the indicator, so it stays up while the claim may still be
    // answered.
    const auto thank = [this, reward, busy] {
        settings.saveSetting(reward->setting, false);
        showDialogThen(life_, {.title = reward->title, .text = reward->text}, [] { launcher.reload(); });
    };
    // A failure with a code counts as the server's no and clears the setting; one without a code
    // leaves it true. The reload follows in both cases.
    reward->claim(thank, [reward](const Failure& failure) {
        log("Failed to submit", reward->title, failure.text);
        if (failure.code)
            settings.saveSetting(reward->setting, false);
        launcher.reload();
    });
}
