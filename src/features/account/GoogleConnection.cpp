/*
 * Carries one Google request at a time from the device check to the server. startConnection
 * settles the wish and has the phone ask for the account; takeInformation checks the answer,
 * copies it into mainPlayer, and then either starts a restore by email or has tellServer send the
 * change. A failed answer or a refusal by the server ends in fail, which drops the indicator and
 * opens a dialog that leads to the overlay remembered in overlayOnError_. The callbacks hang on
 * flow_, which is renewed when a request starts and again when its answer arrives.
 */
#include "features/account/GoogleConnection.h"

#include "core/Build.h"
#include "core/Dialogs.h"
#include "core/Toolbox.h"
#include "features/profile/ProfileManager.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"

namespace {

constexpr char buttonText[] = "Google Play Service Button";

// Overwrites the Google fields of mainPlayer. Without keepsEmail the address is emptied even if
// the answer has one. A missing birth date leaves the earlier one standing.
void decodeInformation(const Json& information, bool keepsEmail)
{
    mainPlayer.googleName = information["playerName"].asText();
    mainPlayer.googleId = information["playerGoogleID"].text();
    mainPlayer.googleGender = information["playerGender"];
    mainPlayer.googleEmail = keepsEmail ? information["playerEmail"].asText() : std::nullopt;
    if (information.has("playerBirthDate"))
        mainPlayer.googleBirthDate = information["playerBirthDate"];
}

// The player's flag and the saved setting change together here, so that the two agree.
void setKeys(bool isLinked)
{
    mainPlayer.hasVerifiedEmail = isLinked;
    settings.saveSetting(Setting::hasEmail, isLinked);
}

void showError(const char* title, const std::string& text, const std::string& overlay)
{
    // The overlay's path is captured by value, because the button is pressed after this function
    // has returned.
    showSimpleDialog(
        {.title = title, .text = text, .buttonText = buttonText, .action = [overlay] { scenes.showOverlay(overlay); }});
}

} // namespace

bool GoogleLink::canRestore()
{
    return Build::_storeType != StoreType::appstore || mainPlayer.canUseVitrin;
}

void GoogleLink::startConnection(bool isRestore, const std::string& overlayOnError)
{
    const Device& device = platform.device;
    if (!device.isAndroid() && !device.isIOS())
        return;
    if (device.isAndroid() && !zarnNative.checkGPService())
        return showError("Google Play Service Error Title", "Google Play Service is Outdated", overlayOnError);

    // This comes before any guard or connect below, since those must belong to the new request.
    // The returns above leave a request that is already running untouched.
    flow_.renew();
    overlayOnError_ = overlayOnError;
    busy_ = activityIndicator.hold();
    const bool signsOut = device.isIOS() && mainPlayer.hasVerifiedEmail;
    // A restore goes before all else: a linked player on iOS who asks for one gets restore, not
    // unlink. On Android a linked player still gets link.
    const Wish wish = isRestore ? Wish::restore : signsOut ? Wish::unlink : Wish::link;
    // Text that cannot be parsed becomes an empty Json, so takeInformation still runs and can end
    // the wait.
    const auto onInformation = flow_.guard(
        [this, wish](const std::string& text) { takeInformation(wish, Json::parse(text).value_or(Json())); });

    if (device.isAndroid()) {
        zarnNative.initCon();
        zarnNative.getUserInformationCallback.connect(flow_, onInformation);
        zarnNative.googleCancelCallback.connect(flow_, [this] { busy_ = {}; });
    } else if (wish == Wish::unlink) {
        zarnNative.signOutGoogle(onInformation);
    } else {
        zarnNative.initGoogle(onInformation);
        zarnNative.signInGoogle();
    }
}

void GoogleLink::askAndConnect(bool isRestore, const std::string& overlayOnError)
{
    // Both arguments are copied, as the answer about the permission may come later. If
    // checkContactsPermission returns true, nothing is started here.
    const auto connect = [=, this] { startConnection(isRestore, overlayOnError); };
    if (!Toolbox::checkContactsPermission(connect, overlayOnError))
        connect();
}

void GoogleLink::takeInformation(Wish wish, const Json& information)
{
    flow_.renew();
    // Only Apple devices say how it went. The server would take a sign-in without an address for the wish to unlink.
    const bool hasWorked = !platform.device.isIOS() || information["status"].integer() == 1;
    const bool keepsEmail = wish != Wish::unlink;
    if (!hasWorked || (keepsEmail && information["playerEmail"].text().empty()))
        return fail("Google sign-in failed");

    // For a restore keepsEmail is true and the address has just been found not empty, which the
    // dereference of googleEmail below relies on.
    decodeInformation(information, keepsEmail);
    // The launcher takes the indicator down when a restore has ended.
    if (wish == Wish::restore)
        gameLoad.restorePlayer({}, *mainPlayer.googleEmail);
    else
        tellServer(wish == Wish::link);
}

void GoogleLink::tellServer(bool isLinked)
{
    const auto didSetInformation = [this, isLinked] {
        busy_ = {};
        setKeys(isLinked);
        showSimpleDialog(
            {.title = isLinked ? "Google Plus Connection successfull title" : "Google Plus Disconnecting Title",
             .text = isLinked ? "Google Plus Connection successfull message" : "Google Plus Disconnecting message",
             .buttonText = buttonText});
    };
    const auto failedToSetInformation = [this](const Failure& failure) {
        setKeys(false);
        fail(failure.text);
    };
    ProfileManager::sendGooglePlusInformation(flow_.guard(didSetInformation), flow_.guard(failedToSetInformation));
}

void GoogleLink::fail(const std::string& reason)
{
    busy_ = {};
    showError("Google Plus Connection Error Title", reason, overlayOnError_);
}
