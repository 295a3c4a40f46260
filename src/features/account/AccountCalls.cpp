/*
 * Sends what the player enters in the account overlays to the server, one request for each
 * function, and passes the reply on as the plain value that the caller needs. The outcome comes
 * through the callbacks, not through a return value. Only the name change also writes to
 * `mainPlayer`.
 */
#include "features/account/AccountCalls.h"

#include "core/Analytics.h"
#include "core/Endpoints.h"
#include "core/Language.h"
#include "core/Network.h"
#include "features/account/AccountEndpoints.h"
#include "model/Player.h"

void sendUserNameToServer(const std::string& newName, std::function<void(const NameResult&)> onSuccess,
                          FailureCallback onFailure)
{
    // Captures by value: `newName` and `onSuccess` belong to the caller's scope and may be gone
    // when the reply comes.
    const auto take = [=](const Json& data) {
        NameResult result{.changed = data["name_changed"].boolean(true)};
        // The balance is taken over whether or not the name was accepted, and before `onSuccess`,
        // which may redraw it.
        data["nectar"].into(mainPlayer.nectar);
        if (result.changed) {
            // The name in the reply wins over the typed one, which stands in only if the reply has
            // none.
            mainPlayer.name = data["name"].text(newName);
            mainPlayer.isNameTemp = false;
        } else {
            data["available_names"].into(result.suggestions);
        }
        callIfSet(onSuccess, result);
    };
    network.request({.path = API_PROFILE_SET_PLAYER_INFO,
                     .body = {{"name", newName}, {"lang", Language.lang}},
                     .onFailure = onFailure,
                     .onReply = take,
                     .required = {"name_changed"}});
}

void sendMobileNumberToServer(const std::string& number,
                              std::function<void(const std::optional<std::string>&)> onSuccess,
                              FailureCallback onFailure)
{
    // `onSuccess` gets an empty optional if the reply has no number as text, so its running alone
    // doesn't prove that a number was stored.
    network.request({.path = API_SET_MOBILE_NUMBER,
                     .body = {{"mobile_number", number}},
                     .onFailure = onFailure,
                     .onReply = [=](const Json& data) { callIfSet(onSuccess, data["mobile_number"].asText()); }});
}

void sendVerificationCodeToServer(const std::string& code, std::function<void(bool)> onSuccess,
                                  FailureCallback onFailure)
{
    // The verdict is the argument of `onSuccess`; a code that isn't verified arrives there as
    // false.
    network.request(
        {.path = API_VERIFY_MOBILE_NUMBER,
         .body = {{"code", code}},
         .onFailure = onFailure,
         .onReply = [=](const Json& data) { callIfSet(onSuccess, data["mobile_number_verified"].boolean()); }});
}

void captureUserEmail(const std::string& email, Action onSuccess, FailureCallback onFailure)
{
    network.request({.path = API_SetEmail,
                     .body = {{"new_email", email}},
                     .onFailure = onFailure,
                     .onReply = [=](const Json&) { callIfSet(onSuccess); },
                     .isRepeatable = true});
}

void submitCaptchaResult(const std::string& answer, Action onSuccess, FailureCallback onFailure)
{
    // Logged as the answer is sent, so wrong answers count too.
    Analytics::logEvent("Captcha entered");
    network.request(
        {.path = API_SubmitCaptcha, .body = {{"resp", answer}}, .onFailure = onFailure, .onReply = [=](const Json&) {
             callIfSet(onSuccess);
         }});
}
