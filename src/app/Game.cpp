/*
 * Owns the game's globals and drives them frame by frame. Input is offered to the phone first;
 * what it doesn't take goes to deliver, which sends system events to handleSystemEvent and the
 * rest to the stage. Each step runs the phone, then the transport, the answers and the stage, and
 * stops after the phone while the game is suspended. Errors that the stage reports end in
 * recoverFrom.
 */
#include "app/Game.h"

#include "app/AppLifecycle.h"
#include "app/Launcher.h"
#include "app/PlayerLoader.h"
#include "app/PushedMessages.h"
#include "app/Scenes.h"
#include "base/Log.h"
#include "core/Analytics.h"
#include "core/BackKey.h"
#include "core/Build.h"
#include "core/ClockEvents.h"
#include "core/CommonScenes.h"
#include "core/Constants.h"
#include "core/DataManager.h"
#include "core/Dialogs.h"
#include "core/ErrorController.h"
#include "core/KeyboardAvoider.h"
#include "core/Language.h"
#include "core/Network.h"
#include "core/ResourceManager.h"
#include "core/ServerTime.h"
#include "data/GameData.h"
#include "features/account/GoogleConnection.h"
#include "features/adverts/AdController.h"
#include "features/auction/AuctionEvents.h"
#include "features/battle/Opponents.h"
#include "features/battle/QuestManager.h"
#include "features/chat/MessagePipe.h"
#include "features/livebattle/LiveBattleManager.h"
#include "features/livebattle/LiveBattleNotificationBarView.h"
#include "features/livebattle/SceneChange.h"
#include "features/payments/PurchaseComponent.h"
#include "features/rankings/MyketGameHub.h"
#include "features/rankings/Rank.h"
#include "features/tribe/TribeCalls.h"
#include "features/tutorial/TutorialHosts.h"
#include "features/tutorial/TutorialManager2.h"
#include "features/tutorial/ZNTaskOverlay.h"
#include "model/AchievementManager.h"
#include "model/Card.h"
#include "model/GameClock.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "platform/practice/PracticePhone.h"
#include "scene/Pictures.h"
#include "scene/Stage.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/AudioManager.h"
#include "ui/EffectsManager.h"
#include "ui/Exhibits.h"
#include "ui/NotificationView.h"
#include "ui/Screen.h"
#include "ui/Spotlight.h"
#include "ui/Wallet.h"
#include "ui/WeatherEffectsManager.h"
#include "ui/ZNDialogView.h"

// Made in this order and dropped in the reverse. Each may use those above it.
struct Game::Globals {
    // The platform has to be in place first, since the initializers of build_ and stage_ read it
    // through the global name.
    explicit Globals(Platform outside) : platform_(std::move(outside)) {}

    Global<Platform> platform_;
    Global<Phone> phone_;
    Global<BuildConfiguration> build_{platform.settings, platform.device};

    Global<Pictures> pictures_;
    Global<Stage> stage_{platform.device.contentSize()};
    Global<SceneManager> scenes_{sceneTable()};

    Global<ServerClock> serverClock_;
    Global<LanguageRuntime> language_;
    Global<GameConstants> constants_;
    Global<ErrorTexts> errorTexts_;
    Global<DataModules> dataModules_;
    Global<ImageCache> imageCache_;
    Global<BackKeyHandler> backKey_;
    Global<FormLifter> formLifter_;
    Global<ClockEvents> clockEvents_;

    Global<Wallet> wallet_;
    Global<ScreenEvents> screenEvents_;
    Global<Audio> audio_;
    Global<Weather> weather_;
    Global<ActivityIndicatorView> activityIndicator_;
    Global<Exhibits> exhibits_;
    Global<Effects> effects_;
    Global<Spotlight> spotlight_;
    Global<MentorDialogs> mentorDialogs_;
    Global<Notifications> notifications_;
    // After the indicator, which the callbacks of open requests may hold.
    Global<Network> network_;

    Global<GameData> gameData_;
    Global<CardModel> card_;

    Global<Settings> settings_;
    Global<Player> player_;
    Global<GameLoad> gameLoad_;
    Global<GameClock> gameClock_;
    Global<QuestManager> questManager_;
    Global<Opponents> opponents_;
    Global<Achievements> achievements_;
    Global<Adverts> adverts_;
    Global<SceneChange> sceneChange_;
    Global<PurchaseComponent> purchases_;
    Global<RankModel> rank_;
    Global<StoreLeague> storeLeague_;
    Global<TutorialHosts> tutorialHosts_;
    Global<TaskOverlay> taskOverlay_;
    Global<TutorialEngine> tutorial_;
    Global<PlayerLoader> playerLoader_;
    Global<TribeEvents> tribeEvents_;
    Global<AuctionEvents> auctionEvents_;
    Global<HubPipe> messagePipe_;
    Global<LiveBattleManager> battleManager_;
    Global<LiveBattleNotificationBarView> ticketBar_;
    Global<PushedMessages> pushedMessages_;
    // Its constructor fills in playerLoader.delegate and gameLoad, so both must already stand
    // above it.
    Global<Launcher> launcher_;
    Global<AppLifecycle> appLifecycle_;
    Global<GoogleLink> googleConnection_;
};

namespace {

// An error never ends the game: the player is taken to the home screen, or told of it there.
void recoverFrom(const std::string& error)
{
    log("ENGINE, Grovanta crash:" + error);
    activityIndicator.hideAll();
    // Debug builds show the error itself and stay where they are. Others report it and go home; on
    // the home or loading scene they show a general alert, unless one is already up, so that
    // repeated errors don't pile up alerts.
    if (Build::isDebug())
        return showSimpleDialog("Unhandled Error", error);

    Analytics::logEvent("Crash", {{"description", error}});
    // While the game loads there is no player whose home could be shown.
    if (scenes.currentPath() != HomeParams::scenePath && scenes.currentPath() != LoadingParams::scenePath)
        scenes.gotoScene(HomeParams{});
    else if (scenes.overlayPath() != AlertParams::scenePath)
        showSimpleDialog("Error", "Error occurred");
}

void startAttribution()
{
    const Device& device = platform.device;
    // Other devices start no attribution. Android is identified by its package, iOS by an id from
    // the settings.
    if (device.isAndroid() || device.isIOS())
        phone.attribution.start(
            {.appId = device.isAndroid() ? Build::appPackageId : platform.settings.service("appleStoreId"),
             .developerKey = platform.settings.service("attributionDeveloperKey"),
             .hasUserConsent = true});
}

} // namespace

Game::Game(Platform outside)
{
    // This is read before the next line moves the platform away, and is set before the globals are
    // built, so that it already holds for whatever they log.
    Log::setDebugMode(outside.settings.buildType == "debug");
    // The connections below reach into the stage and the phone, which exist only from here on.
    globals_ = std::make_unique<Globals>(std::move(outside));
    stage.unhandledError.connect(life_, recoverFrom);
    phone.events.connect(life_, [this](const InputEvent& event) { deliver(event); });
    if (phone.practice) {
        phone.practice->screen.speaksPersian = [] { return Language.lang == "fa"; };
        phone.practice->findPicture = [](const std::string& name) { return &pictures.find(name); };
    }
}

Game::~Game()
{
    // Views may use any of the globals until their last moment. No screen hears that it is hidden, for its player
    // hasn't left it: whatever he was doing waits for him.
    life_.end();
    // The globals are members and outlive this body, so views can still use them while the stage
    // is cleared.
    stage.clear();
    takeUnhandledErrors();
}

void Game::start()
{
    startAttribution();
    // The loading scene is entered before the start event goes out, so listeners to that event
    // find a current scene.
    scenes.gotoScene(LoadingParams{});
    handleSystemEvent({SystemEvent::Type::applicationStart});
}

void Game::handle(const InputEvent& event)
{
    // An event that the phone raises itself comes through phone.events straight to deliver and
    // isn't offered to the phone a second time.
    if (!phone.takes(event))
        deliver(event);
}

void Game::step()
{
    shield([] { phone.step(); });
    // The phone's step may itself deliver a suspension or a return, so the flag is read after it
    // and counts for this same frame.
    if (isSuspended_)
        return;
    // Replies are fetched and handed out before the stage steps, so its timers and frame event
    // already see their effects.
    shield([] { platform.transport->poll(); });
    shield([] { phone.answers.deliver(); });
    stage.step();
}

void Game::wake(Seconds sleep)
{
    // Here the absence already counts from the suspension, and a second one would restart it.
    if (isSuspended_)
        return;
    handle(SystemEvent{SystemEvent::Type::applicationSuspend});
    // This must stand between the two events. The suspension notes the time, say 5000; a sleep of
    // 900 moves it back to 4100; the return at 5000 then finds an absence of 900.
    globalPlace<AppLifecycle>.object.addSleep(sleep);
    handle(SystemEvent{SystemEvent::Type::applicationResume});
}

void Game::paint(DrawList& list) const
{
    stage.paint(list);
    if (phone.practice)
        phone.practice->screen.paint(list);
}

bool Game::isAsleep() const
{
    // Without a practice phone the suspension alone decides. With one, its screen keeps the frames
    // going for as long as it holds input.
    return isSuspended_ && !(phone.practice && phone.practice->screen.holdsInput());
}

void Game::deliver(const InputEvent& event)
{
    std::visit(
        [this]<class Event>(const Event& happening) {
            // The branch is chosen at compile time for each kind of event in the variant, so a new
            // kind goes to stage.input unless it gets a branch here.
            if constexpr (std::same_as<Event, SystemEvent>)
                handleSystemEvent(happening);
            else
                shield([&] { stage.input.handle(happening); });
        },
        event);
}

void Game::handleSystemEvent(const SystemEvent& event)
{
    using enum SystemEvent::Type;
    if (event.type == applicationSuspend || event.type == applicationResume) {
        // The exchange compares the old state with the new one. A second suspension finds true and
        // stops here, and so does a return without a suspension before it, as the flag begins as
        // false.
        const bool suspends = event.type == applicationSuspend;
        // Window systems say these more than once.
        if (std::exchange(isSuspended_, suspends) == suspends)
            return;
        platform.speaker->setPaused(suspends);
    }
    log1("system event", event.type);
    stage.systemEvent.emit(event);
    // The exit is asked for after the listeners have run, so AppLifecycle can still publish the
    // farewell to the battle chat.
    if (event.type == applicationExit)
        platform.wantsExit = true;
}
