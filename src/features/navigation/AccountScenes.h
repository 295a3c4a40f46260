#pragma once

#include "base/Signal.h"

#include <string>

struct CaptureEmailParams {
    static constexpr char scenePath[] = "Scenes.CaptureEmailOverlay";

    // What the field holds at first.
    std::string text{};

    void fields(auto& f) { f("text", text); }
};

struct ExistingPlayerParams {
    static constexpr char scenePath[] = "Scenes.ExistingPlayerOverlay";

    // "failure" after a restore that has found nobody.
    std::string mode{};

    void fields(auto& f) { f("mode", mode); }
};

struct GetPhoneNumberParams {
    static constexpr char scenePath[] = "Scenes.GetPhoneNumberOverlay";

    // Runs once the number is verified, and is the player's `phone`. Guard it.
    Action completionCallback{};
};

struct NewInstallParams {
    static constexpr char scenePath[] = "Scenes.NewInstallOverlay";
};

struct NewProfileParams {
    static constexpr char scenePath[] = "Scenes.NewProfileOverlay";

    // Runs once the player has a name of his own, and so at once if he had one before.
    Action completionCallback{};
};

struct RestoreGameParams {
    static constexpr char scenePath[] = "Scenes.RestoreGameOverlay";

    // Its way back leads to the first of these that is given, and else to the new-install overlay.
    std::string previousScene{};
    std::string previousOverlay{};

    void fields(auto& f)
    {
        f("previousScene", previousScene);
        f("previousOverlay", previousOverlay);
    }
};

struct SettingsParams {
    static constexpr char scenePath[] = "Scenes.SettingsOverlay";
};

struct SocialParams {
    static constexpr char scenePath[] = "Scenes.SocialScene";
    static constexpr int profileTab = 1;
    static constexpr int rewardsTab = 2;
    static constexpr int achievementsTab = 3;

    int selectedTab = profileTab;

    void fields(auto& f) { f("selectedTab", selectedTab); }
};
