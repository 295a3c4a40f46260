/*
 * Talks to the Sibche web service and remembers the player's account on the phone. Each call goes
 * through `ask`, which sends the request and sorts the reply into success or a Failure. Logging in
 * and registering also pass through `signIn`, which stores the user before it tells the caller.
 * The account lies in two places: the email in a JSON file, the password in the phone's
 * credentials. `sibcheUser` puts the two together again.
 */
#include "features/payments/Sibche.h"

#include "base/Files.h"
#include "base/Url.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Network.h"
#include "core/Toolbox.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/payments/PaymentScenes.h"
#include "platform/Phone.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"

namespace Sibche {

namespace {

constexpr char credentialName[] = "sibche";

// Remembered emails lie under this exact name on players' phones. Under another one, sibcheUser
// would no longer find them.
std::string accountFile()
{
    return platform.folders.documents + "userAcount.json";
}

void remember(const User& user)
{
    // The whole file is written anew with the email alone, which also removes a password that was
    // stored there.
    writeFile(accountFile(), Json{{"email", user.email}}.dump());
    phone.credentials[credentialName] = user.password;
}

Failure refusalIn(const Json& reply)
{
    // A code in the data means an error that checkForErrors can read; the dereference relies on
    // its finding one. Otherwise the reply's own error text is used, or the fixed sentence if it
    // has none.
    if (reply["data"].has("code"))
        return *checkForErrors(reply);
    return {reply["error"].text("Network Response returned false status")};
}

// With a form it is a POST.
void ask(const std::string& pathAndQuery, const FieldList& form, std::function<void(const Json& data)> onSuccess,
         FailureCallback onFailure)
{
    // A body that isn't JSON becomes an empty Json, whose status isn't true, so it ends as a
    // refusal with the fixed sentence. onSuccess is called without a check and must be set, while
    // onFailure may be empty.
    const auto read = [=](const HttpReply& http) {
        const Json reply = Json::parse(http.response).value_or(Json());
        reply["status"] == true ? onSuccess(reply["data"]) : callIfSet(onFailure, refusalIn(reply));
    };
    // An empty form makes it a GET, so such a caller has to put its parameters into the path
    // itself, as recoverPassword does.
    network.webRequest({.url = Constants.Sibche_BaseURL + pathAndQuery,
                        .method = form.empty() ? "GET" : "POST",
                        .body = encodeInOrder(form),
                        .onFailure =
                            [=](const Failure&) {
                                callIfSet(onFailure, Failure{"Network error", {}, true});
                            },
                        .onReply = read});
}

// Only an accepted user is remembered, and before onSuccess runs, so what follows can already read
// the account with sibcheUser.
void signIn(const char* path, const FieldList& form, const User& user, Action onSuccess, FailureCallback onFailure)
{
    const auto succeed = [=](const Json&) {
        remember(user);
        callIfSet(onSuccess);
    };
    ask(path, form, succeed, std::move(onFailure));
}

} // namespace

User sibcheUser()
{
    const Json stored = readJsonFile(accountFile());
    // An older version has written the password there.
    if (stored.has("password"))
        remember({stored["email"].text(), stored["password"].text()});
    return {stored["email"].text(), phone.credentials[credentialName]};
}

void logIn(const User& user, Action onSuccess, FailureCallback onFailure)
{
    const Device& device = platform.device;
    // May be empty, in which case the form says "0.1".
    const std::string version = Toolbox::getAppVersion();
    const FieldList form{{"UDID", device.id},
                         {"email", user.email},
                         {"password", user.password},
                         {"icheck", "0"},
                         {"deviceGB", "-"},
                         {"mac", device.id},
                         {"osversion", device.platformVersion},
                         {"devicemodel", device.model},
                         {"gs", Constants.Sibche_APIKey},
                         {"devicename", device.name},
                         {"client", device.isAndroid() ? "Android" : "iOS"},
                         {"storeversion", version.empty() ? "0.1" : version}};
    signIn(API_SibcheLogin, form, user, std::move(onSuccess), std::move(onFailure));
}

void registerUser(const User& user, const std::string& name, Action onSuccess, FailureCallback onFailure)
{
    // The service wants the email as `email_address` here, but as `email` for the login.
    const FieldList form{
        {"email_address", user.email}, {"password", user.password}, {"username", name}, {"UDID", platform.device.id}};
    signIn(API_SibcheRegister, form, user, std::move(onSuccess), std::move(onFailure));
}

void recoverPassword(const std::string& email, Action onSuccess, FailureCallback onFailure)
{
    // Encoded, because the email becomes part of the address. Nothing is remembered here.
    const std::string query = encodeInOrder({{"email", email}, {"client", "iOS"}});
    const auto succeed = [onSuccess](const Json&) { callIfSet(onSuccess); };
    ask(concat(API_ForgotPassword, '?', query), {}, succeed, std::move(onFailure));
}

void checkUserLogin(const std::string& productId)
{
    const auto failedToGetVCBalance = [productId, busy = activityIndicator.hold()](const Failure& failure) {
        if (failure.isUnanswered)
            showSimpleDialog("", failure.text);
        else
            scenes.showOverlay(SibcheLoginParams{{productId}});
    };
    const auto successToGetVCBalance = [=](const Json& data) {
        if (data.has("balance"))
            scenes.showOverlay(SibchePurchaseParams{{productId}});
        else
            failedToGetVCBalance(incompleteReply());
    };
    ask(API_GetVCBalance, {}, successToGetVCBalance, failedToGetVCBalance);
}

} // namespace Sibche
