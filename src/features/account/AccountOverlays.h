#pragma once

#include "base/Signal.h"

#include <string>

// The overlays that only this feature opens.

struct ChangeNameParams {
    static constexpr char scenePath[] = "Scenes.ChangeNameOverlay";

    // Runs once the server has accepted a name.
    Action completionCallback{};
};

struct CreditsParams {
    static constexpr char scenePath[] = "Scenes.CreditsOverlay";
};

struct PhoneNumberVerificationParams {
    static constexpr char scenePath[] = "Scenes.PhoneNumberVerificationOverlay";

    // Where the code has been sent.
    std::string mobileNumber{};
    // That of the overlay which asked for the number.
    Action completionCallback{};

    void fields(auto& f) { f("mobileNumber", mobileNumber); }
};
