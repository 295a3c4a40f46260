#include "app/PlayerLoader.h"

#include "app/LoadReply.h"
#include "base/Codecs.h"
#include "base/Files.h"
#include "base/Log.h"
#include "core/Constants.h"
#include "core/DataManager.h"
#include "core/Dialogs.h"
#include "core/Endpoints.h"
#include "core/ErrorController.h"
#include "core/FileNames.h"
#include "core/Network.h"
#include "core/ResourceManager.h"
#include "core/ServerTime.h"
#include "core/Toolbox.h"
#include "features/payments/Payment.h"
#include "features/payments/PurchaseComponent.h"
#include "features/tutorial/TutorialManager2.h"
#include "model/AchievementManager.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Digest.h"
#include "platform/Phone.h"
#include "scene/Stage.h"

namespace {

// Pauses in which the progress bar moves on: after the reply, and between the later steps.
constexpr double replyPause = 600;
constexpr double stepPause = 100;
// Between two looks at whether another window is done.
constexpr double claimPause = 200;

constexpr double answeredProgress = 0.2;
constexpr double listedProgress = 0.4;
constexpr double dataProgress = 0.5;
constexpr double textsProgress = 0.65;

Json requestBody(const LoadRequest& request)
{
    const Device& device = platform.device;
    const std::string version = Toolbox::getAppVersion();
    Json body{{"udid", device.id},
              {"device_name", device.name},
              {"game_version", version.empty() ? "2" : version},
              {"os_type", device.model.starts_with("iP") ? 1 : 2},
              {"os_version", device.platformVersion},
              {"model", device.model}};
    const auto add = [&body](const char* key, const std::string& text) {
        if (!text.empty())
            body.set(key, text);
    };
    add("name", request.name);
    add("restore_key", request.restoreKey.empty() ? settings.restoreKey() : request.restoreKey);
    add("invitation_ticket", request.invitationTicket);
    add("store_type", Build::store().name);
    add("email", xorEncrypt(request.email, sha512Hex(platform.settings.key("email"))));
    if (request.firstTimeLoad)
        body.set("first_time_load", true);
    if (device.isAndroid()) {
        body.set("appsflyer_uid", phone.attribution.deviceId());
        body.set("metrix_uid", DeviceIds::metrix());
    }
    return body;
}

// With anything but a key a load may make a player or a further key, and with an invitation it pays.
bool onlyFindsPlayer(const Json& body)
{
    return body.has("restore_key") && !body.has("name") && !body.has("email") && !body.has("invitation_ticket");
}

} // namespace

void PlayerLoader::loadPlayer(LoadRequest request)
{
    send(std::move(request), false);
}

bool PlayerLoader::restorePlayer(const std::string& key, const std::string& email)
{
    if (key.empty() && email.empty())
        return false;
    // The next player's counters take the place of these on the device. Nobody waits for the answer.
    if (mainPlayer.isLoaded() && !isLoading())
        AchievementManager.registerAchievementsWithId();
    send({.restoreKey = key, .email = key.empty() ? email : ""}, true);
    return true;
}

void PlayerLoader::validateInviteToken(const std::string& inviteKey, LoadDelegate listener)
{
    loadPlayer({.invitationTicket = inviteKey, .delegate = std::move(listener)});
}

void PlayerLoader::createNewPlayerWithUsername(const std::string& name, std::optional<LoadDelegate> listener)
{
    loadPlayer({.name = name, .delegate = std::move(listener)});
}

void PlayerLoader::send(LoadRequest request, bool isRestore)
{
    // The reply to the load that is given up must not leave its cookie behind: it may be another player's.
    if (isLoading())
        network.beginSession();
    running_.renew();
    restoreMode = isRestore;
    load_ = Load{std::move(request)};
    ErrorController.readErrorMessagesFiles();
    ask();
}

void PlayerLoader::ask()
{
    // An invitation is for the player of this window, whatever another has written into the file.
    if (load_->request.restoreKey.empty() && load_->request.invitationTicket.empty())
        settings.loadSettings();
    const Json body = requestBody(load_->request);
    if (!body.has("restore_key") && !load_->newPlayer) {
        load_->newPlayer = claimFile(platform.folders.documents + Path_NewPlayerClaim);
        return load_->newPlayer ? ask() : void(stage.after(running_, claimPause, then(&PlayerLoader::ask)));
    }
    network.request({.path = API_LoadPath,
                     .body = body,
                     .onFailure = running_.guard([this](const Failure& failure) { onFailure(failure); }),
                     .onReply = running_.guard([this](const Json& data) { onReply(data); }),
                     .isRepeatable = onlyFindsPlayer(body),
                     .checkSignIn = checkLoadReply});
}

void PlayerLoader::onFailure(const Failure& failure)
{
    if (failure.isUnanswered)
        return callIfSet(endLoad().failedToLoad, Failure{"Network error", {}, true, failure.hasNeverLeft});
    stage.after(running_, replyPause, [this, failure] { callIfSet(endLoad().failedToLoad, failure); });
    loadingProgress.emit(answeredProgress);
}

void PlayerLoader::onReply(const Json& data)
{
    // From here on the cookie is that of the player in this reply.
    network.beginSession();
    load_->data = data;
    serverClock.setNow(data["now"].int64());
    load_->latestConstantsVersion = data["latest_constants_version"].integer();
    // A new player may quit before the rest is done, and this is his only key.
    if (settings.restoreKey().empty() && isRestoreKey(data["restore_key"]))
        settings.keepRestoreKey(data["restore_key"].text());
    load_->newPlayer.reset();
    stage.after(running_, replyPause, then(&PlayerLoader::updateErrorTexts));
    loadingProgress.emit(answeredProgress);
}

bool PlayerLoader::areErrorTextsOutdated() const
{
    return ErrorController.checkErrorMessagesFilesVersion(load_->latestConstantsVersion);
}

// If these can't be had, the built-in texts may do. `insistOnErrorTexts` decides that.
void PlayerLoader::updateErrorTexts()
{
    if (!areErrorTextsOutdated())
        return updateDataManagerFiles();
    const Action next = then(&PlayerLoader::updateDataManagerFiles);
    ErrorController.getErrorMessagesFilesFromServer(load_->latestConstantsVersion, next, running_.guard([next] {
        ErrorController.loadDefaultErrorMessagesFile();
        next();
    }));
}

void PlayerLoader::updateDataManagerFiles()
{
    // The game can do without the list of pictures.
    const auto onListed = running_.guard([this, next = then(dataProgress, &PlayerLoader::insistOnErrorTexts)] {
        loadingProgress.emit(listedProgress);
        next();
    });
    DataManager.checkForUpdates(load_->data["modules_version"],
                                running_.guard([onListed] { ResourceManager.loadConfig(onListed, onListed); }),
                                running_.guard([this](const Failure& failure) {
                                    log("Failed to update the data modules:", failure.text);
                                    offerRetry("Internal update failed", &PlayerLoader::updateDataManagerFiles);
                                }));
}

void PlayerLoader::insistOnErrorTexts()
{
    const Action next = then(textsProgress, &PlayerLoader::updateConstants);
    if (!areErrorTextsOutdated())
        return next();
    ErrorController.getErrorMessagesFilesFromServer(load_->latestConstantsVersion, next, running_.guard([this] {
        offerRetry("Internal update failed in gettting error messages", &PlayerLoader::insistOnErrorTexts);
    }));
}

// What is stored serves if this fails.
void PlayerLoader::updateConstants()
{
    const auto next = running_.guard([this] { stage.after(running_, stepPause, then(&PlayerLoader::finish)); });
    Constants.checkForUpdates(next, next);
}

void PlayerLoader::finish()
{
    Json data = std::move(load_->data);
    // An invitation comes in the middle of the game, and the server isn't told of every step of the tutorial.
    if (!load_->request.invitationTicket.empty())
        data.set("tutorial_id", TutorialManager2.tutorialId).set("tutorial_index", TutorialManager2.tutorialIndex);
    const std::string typedKey = load_->request.restoreKey;
    const LoadDelegate listener = endLoad();

    // Whatever the reply leaves out is kept, and that must never be another account's.
    if (!typedKey.empty() || data["id"].integer() != mainPlayer.id)
        mainPlayer.reset();
    parseGameLoadData(data, typedKey, restoreMode);
    // It may lack what an answer that got lost has changed: an avatar pack, say, that has none left to give.
    SKComponent.productList.reset();
    // After a restore comes a second load, which could miss what they give.
    if (!restoreMode)
        SKComponent.resendReceipts();
    callIfSet(listener.didFinishLoading);
}

Action PlayerLoader::then(Step step)
{
    return running_.guard([this, step] { (this->*step)(); });
}

// Moves the bar on, and gives it a moment before the step.
Action PlayerLoader::then(double progress, Step step)
{
    return running_.guard([this, progress, step] {
        stage.after(running_, stepPause, then(step));
        loadingProgress.emit(progress);
    });
}

void PlayerLoader::offerRetry(const char* text, Step step)
{
    activityIndicator.hideAll();
    showDialogThen(running_, {.title = "Update", .text = text, .buttonText = "Retry"}, [this, step] {
        load_->busy = activityIndicator.hold();
        (this->*step)();
    });
}

// Gives who is to hear of it, and may well begin the next load.
LoadDelegate PlayerLoader::endLoad()
{
    running_.renew();
    return std::exchange(load_, {})->request.delegate.value_or(delegate);
}
