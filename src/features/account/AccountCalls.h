#pragma once

#include "base/Signal.h"
#include "core/Failure.h"

#include <vector>

// What the account's overlays ask the server.

struct NameResult {
    // False if the name is taken.
    bool changed = false;
    std::vector<std::string> suggestions{};
};
// The player has the new name before `onSuccess` runs.
void sendUserNameToServer(const std::string& newName, std::function<void(const NameResult&)> onSuccess,
                          FailureCallback onFailure);

// Answers with the number as the server has stored it.
void sendMobileNumberToServer(const std::string& number,
                              std::function<void(const std::optional<std::string>& stored)> onSuccess,
                              FailureCallback onFailure);
void sendVerificationCodeToServer(const std::string& code, std::function<void(bool verified)> onSuccess,
                                  FailureCallback onFailure);
void captureUserEmail(const std::string& email, Action onSuccess, FailureCallback onFailure);
void submitCaptchaResult(const std::string& answer, Action onSuccess, FailureCallback onFailure);
