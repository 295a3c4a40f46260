/*
 * Takes the game from the title to the home scene and starts it over when needed. begin reads the
 * settings and asks playerLoader for the player, whose delegate answers with didFinishLoading or
 * failedToLoad. After a success the steps run in a chain: player data, the warning about an
 * unsaved key, the hub, the scenes, the start. Their timers and the overlays they wait for hang on
 * steps_, so renewing it breaks off a launch. Once connected, watchHub looks at each clickEvent
 * for a reason to reload.
 */
#include "app/Launcher.h"

#include "app/PlayerLoader.h"
#include "base/Files.h"
#include "base/Log.h"
#include "core/Analytics.h"
#include "core/BackKey.h"
#include "core/ClockEvents.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/ErrorCode.h"
#include "core/FileNames.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "core/Toolbox.h"
#include "data/BaseAchievements.h"
#include "features/battle/FightScenes.h"
#include "features/battle/Opponents.h"
#include "features/battle/QuestManager.h"
#include "features/chat/MessagePipe.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/navigation/AccountScenes.h"
#include "features/navigation/CardScenes.h"
#include "features/navigation/RankingScenes.h"
#include "features/navigation/RewardScenes.h"
#include "features/payments/PurchaseComponent.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialManager2.h"
#include "features/tutorial/ZNTaskOverlay.h"
#include "model/AchievementManager.h"
#include "model/GameClock.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "platform/Platform.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/NotificationView.h"
#include "ui/Wallet.h"

namespace {

// The title has the screen to itself for a moment; later the bar gets one before each step.
constexpr double titlePause = 1200;
constexpr double stepPause = 100;

constexpr double loadedProgress = 0.8;
constexpr double connectedProgress = 0.9;

void startMusic()
{
    if (!Build::isDebug())
        AudioManager.playMusic("GV-bg-music.mp3");
}

bool isAppTooOld()
{
    const std::string installed = Toolbox::getAppVersion();
    // An unknown version on either side counts as new enough, so a missing value never locks the
    // player out.
    return !Build::isDebug() && !installed.empty() && !mainPlayer.latestAppVersion.empty() &&
           !Toolbox::checkVersionIsCorrect(mainPlayer.latestAppVersion, installed);
}

// Not through `showSimpleDialog`, which would log the restore key.
void demandUpdate()
{
    const std::string text = concat(Language["You must update app"], ' ', mainPlayer.updateMessage, '\n',
                                    Language.localizedString("Your Restore Code", {{"code", mainPlayer.restoreKey}}));
    // No step is scheduled after this overlay, so the launch ends here.
    scenes.showOverlay(AlertParams{.title = "Update app title",
                                   .text = text,
                                   .buttonText = "Update",
                                   .action = [] { phone.openURL(Constants.Path_AppLinkInStore); },
                                   .onBack = [] {},
                                   .bgWidth = 320});
}

void announceMessages()
{
    constexpr int lowestLevel = 4;
    // Below the lowest level the count is kept. With 3 messages at level 3 nothing happens; at
    // level 4 they are announced and the count becomes 0.
    if (mainPlayer.newMessageNumber <= 0 || mainPlayer.level < lowestLevel)
        return;

    const int count = std::exchange(mainPlayer.newMessageNumber, 0);
    notifications.post({.text = Language.localizedString("New Messages", {{"count", count}}),
                        .buttonLabel = Language["Read Messages"],
                        .action = [] { scenes.gotoScene(MessagesParams{.selectedTab = MessagesParams::inboxTab}); },
                        .duration = NotificationView::Duration::medium});
}

void failedToRestore(const Failure& failure)
{
    // The code is copied because the action runs when the dialog is answered, when the failure may
    // be gone.
    const auto offerAnotherTry = [code = failure.code] {
        if (code == ErrorCode::UnknownEmail) {
            scenes.showOverlay(ExistingPlayerParams{.mode = "failure"});
        } else if (code == ErrorCode::UnknownRestoreKey || code == ErrorCode::RestoreFailed) {
            // Level 1 leads back to the overlay for existing players, level 2 and above to the
            // settings.
            const char* wayBack = mainPlayer.level < 2 ? ExistingPlayerParams::scenePath : SettingsParams::scenePath;
            scenes.showOverlay(RestoreGameParams{.previousOverlay = wayBack});
        }
    };
    showSimpleDialog({.title = "Profile Restore", .text = failure.text, .action = offerAnotherTry});
}

// Only a load pays it, and a window may stay open for days.
bool isRewardDue()
{
    // The clocks may differ a little.
    constexpr Seconds tolerance = 10;
    // At -9 seconds left the reward is not yet due, at -10 it is. Without a time for it there is
    // nothing to wait for.
    return mainPlayer.nextDailyRewardTime && secondsLeft(*mainPlayer.nextDailyRewardTime) <= -tolerance;
}

// Another window may have put its player's key into the file. A load that nobody has asked for would change to him.
bool wouldLoadSamePlayer()
{
    // The file is read afresh, since the settings in memory wouldn't show what another window has
    // written.
    return readJsonFile(platform.folders.documents + Path_SettingsFile)[Setting::restoreKey] == mainPlayer.restoreKey;
}

// A load would take down the call to a live battle.
bool isAtRest()
{
    const std::string& screen = scenes.currentPath();
    // Both reloads that the player hasn't asked for, in reloadWhenAtRest and in watchHub, pass
    // through this test.
    return (screen == HomeParams::scenePath || screen == LeagueParams::scenePath) && backKey.isScreenUppermost() &&
           !activityIndicator.isShowing() && !wallet.isShowingTutorial() && !SKComponent.isPaying &&
           !SKComponent.isSendingReceipt() && battleManager.tickets().empty();
}

} // namespace

Launcher::Launcher()
{
    // Every device other than Android uses the iOS key.
    Analytics::init(platform.settings.service(platform.device.isAndroid() ? "gameAnalyticsAndroidGameKey"
                                                                          : "gameAnalyticsIosGameKey"));
    playerLoader.delegate = {.didFinishLoading = life_.guard([this] { didFinishLoading(); }),
                             .failedToLoad = life_.guard([this](const Failure& failure) { failedToLoad(failure); })};
    // Other code reaches the loader through these functions and needn't know the launcher. They
    // are bound to the address of playerLoader, so they act on the one global loader and not on a
    // copy.
    gameLoad = {.reload = [this] { reload(); },
                .restorePlayer = std::bind_front(&PlayerLoader::restorePlayer, &playerLoader),
                .validateInviteToken = std::bind_front(&PlayerLoader::validateInviteToken, &playerLoader),
                .createNewPlayerWithUsername =
                    std::bind_front(&PlayerLoader::createNewPlayerWithUsername, &playerLoader),
                .isLoading = [] { return playerLoader.isLoading(); }};
    clickEvent.connect(life_, [this] { watchHub(); });
}

void Launcher::begin()
{
    // This comes first, as the music and the choice of load below depend on the settings.
    settings.loadSettings();
    if (!Build::isDebug() && !settings[Setting::bgMusicEnabled].boolean(true))
        AudioManager.musicEnabled = false;
    // The story of a new player has music of its own.
    if (!settings.isFirstOppening)
        startMusic();

    // Only a first opening in a debug build skips the title pause.
    if (Build::isDebug() && settings.isFirstOppening)
        playerLoader.loadPlayer({.firstTimeLoad = true});
    else
        then(titlePause, &Launcher::loadUnlessLoading);
}

void Launcher::reloadWhenAtRest()
{
    // Renewing drops an earlier listener, so repeated calls leave a single one waiting.
    waiting_.renew();
    clickEvent.connect(waiting_, [this] {
        if (isAtRest())
            reload();
    });
}

// What the server had to tell meanwhile it keeps only for a while. After an absence that ended in the middle of a
// payment this brings the load that was put off.
void Launcher::watchHub()
{
    // While the hub is away the time isn't touched, so it stays at the last moment the hub was
    // seen connected.
    if (!lastConnected_ || !hub || !hub->isConnected())
        return;
    const Seconds now = platform.wallClock();
    // The time is replaced on every connected call, so a gap counts once. Seen at 1000 and next at
    // 1900, the gap is 900, and the following call measures from 1900. The other branch fetches a
    // daily reward that has fallen due on the home scene.
    if (now - std::exchange(*lastConnected_, now) > longestAbsence)
        reloadWhenAtRest();
    else if (isRewardDue() && scenes.currentPath() == HomeParams::scenePath && isAtRest() && wouldLoadSamePlayer())
        reload();
}

void Launcher::showScreen()
{
    waiting_.end();
    // Without a time watchHub does nothing, so it can't ask for a reload during a launch. connect
    // sets it again.
    lastConnected_.reset();
    TutorialManager2.resetTutorialState();
    taskOverlay.drop();
    if (scenes.currentPath() != LoadingParams::scenePath)
        scenes.gotoScene(LoadingParams{});
    // Whatever an interrupted launch still had to come is dropped here, before a new load is asked
    // for.
    steps_.renew();
}

void Launcher::reload()
{
    showScreen();
    playerLoader.loadPlayer();
}

bool Launcher::isAtWork() const
{
    return playerLoader.isLoading() || next_.isActive();
}

// Takes the place of the step that was to come.
void Launcher::then(double delay, Step step)
{
    // At most one step is pending at a time. This also drops callbacks that wait on steps_ for a
    // dialog or an overlay to close.
    steps_.renew();
    next_ = stage.after(steps_, delay, [this, step] { (this->*step)(); });
}

void Launcher::advanceTo(double progress, Step step)
{
    // The step is scheduled before the progress is told, so a listener that starts the launch over
    // also cancels this step.
    then(stepPause, step);
    playerLoader.loadingProgress.emit(progress);
}

void Launcher::loadUnlessLoading()
{
    // A load may have begun during the title pause, and a second one would run beside it.
    if (!playerLoader.isLoading())
        playerLoader.loadPlayer();
}

void Launcher::didFinishLoading()
{
    if (platform.device.isAndroid())
        zarnNative.EmptyActivityShow();
    advanceTo(loadedProgress, &Launcher::getParsePlayerData);
}

void Launcher::getParsePlayerData()
{
    if (!settings.has(Setting::tribeStatus))
        settings.saveSetting(Setting::tribeStatus, int(Player_Status_Online));
    AchievementManager.checkLevelAchievement();

    // The mode is cleared as it is read. A restored player is loaded once more through reloadGame,
    // and with the mode still set that load would end here again and never reach the game.
    if (std::exchange(playerLoader.restoreMode, false)) {
        activityIndicator.hideAll();
        reloadGame();
        TutorialManager::resetAllTutorials();
    } else if (isAppTooOld()) {
        // The order matters: an outdated app stops here and sees neither the notice nor the
        // warning about the key.
        demandUpdate();
    } else if (!mainPlayer.emergencyMessage.empty()) {
        showDialogThen(steps_, {.title = "Notice", .text = mainPlayer.emergencyMessage},
                       [this] { tellOfUnsavedKey(); });
    } else {
        tellOfUnsavedKey();
    }
}

// Whoever can't write it to his disk must write it down. It isn't logged either.
void Launcher::tellOfUnsavedKey()
{
    if (settings.isRestoreKeySaved())
        return connect();
    scenes.showOverlay(
        AlertParams{.title = "warning",
                    .text = Language.localizedString("Restore Code Not Saved", {{"code", mainPlayer.restoreKey}})});
    // The connection waits until the player has closed the warning, unless a new launch renews
    // steps_ first.
    afterOverlay(steps_, [this] { connect(); });
}

void Launcher::reloadGame()
{
    log3("RELOAD GAME");
    scenes.hideOverlay();
    // The loading scene must be up before the account is left, because leaveAccount removes only
    // hidden scenes and the old player's scene has to be among them.
    showScreen();
    leaveAccount();
    reload();
}

// Nothing may be left that shows the last account, or listens for it.
void Launcher::leaveAccount()
{
    // The new hub is only created here; connect sets up another and initialises it once the next
    // player is loaded.
    if (hub)
        MessagePipe.createHub();
    opponents.clearCachedBattleOpponents();
    questManager = {};
    battleManager.reset();
    settings.setSettingForKey(Setting::isInvited, {});
    settings.setSettingForKey(Setting::purchaseMobileNumber, {});
    settings.setSettingForKey(Setting::tribeStatus, {});
    settings.setSettingForKey(Setting::messageTimeStamp, serverNow());
    settings.saveSetting(Setting::achievementsVersion, 0);
    // What the server has said of that player gives way to what it says of all.
    Constants.Can_Open_Avatar_Pack = GameConstants().Can_Open_Avatar_Pack;
    scenes.removeHidden();
}

void Launcher::connect()
{
    // A line that is kept would still listen to a tribe that the player has left meanwhile.
    battleManager.hearResultsAgain();
    MessagePipe.createHub();
    MessagePipe.initHub();
    // From here on watchHub measures how long the hub has been out of reach.
    lastConnected_ = platform.wallClock();
    advanceTo(connectedProgress, &Launcher::loadGameScenesAndStart);
}

void Launcher::loadGameScenesAndStart()
{
    AchievementManager.startGame();
    // These scenes are loaded ahead of their first visit. The league scene is left out for a
    // player whose leagueId is 0.
    for (const std::string path :
         {ChooseDeckParams::scenePath, CardsParams::scenePath, OpponentsParams::scenePath, RankingsParams::scenePath,
          LeagueParams::scenePath, LiveBattleParams::scenePath, WorldMapParams::scenePath})
        if (path != LeagueParams::scenePath || mainPlayer.leagueId != 0)
            scenes.loadScene(path);
    advanceTo(1, &Launcher::startGame);
}

void Launcher::startGame()
{
    TutorialManager::settleTutorials();
    if (!mainPlayer.achievements.contains(AchievementId::JoinedTribe))
        AchievementManager.checkJoinedTribe();
    scenes.hideOverlay();
    activityIndicator.hideAll();
    gameClock.startCooldownTimer();
    log("The game has started");

    // The flag is cleared at once, so a later reload counts as an ordinary start, while the local
    // copy still decides the rest of this one.
    const bool isFirstOpening = std::exchange(settings.isFirstOppening, false);
    // A new player gets the tutorial's announcement and goes home, without daily reward or
    // messages.
    if (isFirstOpening && !mainPlayer.isExistingPlayer) {
        tutorialHosts.announce(LoadingParams::scenePath, *scenes.current());
        return goHomeAfterOverlay();
    }

    // The overlay must be up before goHomeAfterOverlay, which looks for one to decide whether to
    // wait.
    if (mainPlayer.hasDailyReward)
        scenes.showOverlay(DailyRewardsParams{});
    goHomeAfterOverlay();

    // begin left the music out on a first opening, so an existing player on a new device gets it
    // here.
    if (isFirstOpening)
        startMusic();
    else
        announceMessages();
    SKComponent.followParkedLink();
}

// However the first overlay ends, the player comes home, unless a lesson has led him somewhere else.
void Launcher::goHomeAfterOverlay()
{
    const auto goHome = [] {
        if (scenes.currentPath() == LoadingParams::scenePath)
            scenes.gotoScene(HomeParams{});
    };
    // Without an overlay the player goes home at once, within this call.
    scenes.overlay() ? afterOverlay(steps_, goHome) : goHome();
}

void Launcher::failedToLoad(const Failure& failure)
{
    errorLog("Failed to load the player:", failure.text);
    steps_.renew();
    activityIndicator.hideAll();
    // A failed restore has its own dialogs and leaves the overlay alone. Clearing the mode makes
    // the next load an ordinary one.
    if (std::exchange(playerLoader.restoreMode, false))
        return failedToRestore(failure);

    scenes.hideOverlay();
    if (failure.code == ErrorCode::NameOrRestoreKeyRequired) {
        if (mainPlayer.isLoaded()) {
            // What hangs on the account goes first, then the player himself, before a new install
            // is offered.
            leaveAccount();
            mainPlayer.reset();
        }
        showSimpleDialog({.title = "Profile Needed", .text = "Name or Restorekey required", .action = [] {
                              scenes.showOverlay(NewInstallParams{});
                          }});
    } else if (failure.code == ErrorCode::UnknownRestoreKey && !settings.restoreKey().empty()) {
        // The refused key is set aside before the reload, which would otherwise send it again. The
        // test for an empty key keeps this from going round: with none left, the failure goes to
        // offerReload.
        settings.passOverRestoreKey();
        // What this device has learnt was another player's.
        TutorialManager::resetAllTutorials();
        reload();
    } else {
        offerReload("Load Failed", failure.text);
    }
}
