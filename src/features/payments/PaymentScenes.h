#pragma once

#include "base/Fields.h"
#include "base/Signal.h"

struct PaymentPhoneParams {
    static constexpr char scenePath[] = "Scenes.PaymentGetPhoneNumberOverlay";

    // Gets the number, once the player has been told that the browser comes next.
    std::function<void(const std::string& number)> startWebPayment{};
    // In the field, in place of the last number that was accepted.
    std::optional<std::string> typed{};
};
