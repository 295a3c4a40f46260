#pragma once

#include <string>

struct CaptureEmailParams {
    static constexpr char scenePath[] = "Scenes.CaptureEmailOverlay";
};

struct ExistingPlayerParams {
    static constexpr char scenePath[] = "Scenes.ExistingPlayerOverlay";

    // "failure" after a restore that has found nobody.
    std::string mode{};

    void fields(auto& f) { f("mode", mode); }
};

struct NewInstallParams {
    static constexpr char scenePath[] = "Scenes.NewInstallOverlay";
};

struct RestoreGameParams {
    static constexpr char scenePath[] = "Scenes.RestoreGameOverlay";

    // Where its way back leads.
    std::string previousOverlay{};

    void fields(auto& f) { f("previousOverlay", previousOverlay); }
};

struct SettingsParams {
    static constexpr char scenePath[] = "Scenes.SettingsOverlay";
};

struct SocialParams {
    static constexpr char scenePath[] = "Scenes.SocialScene";
};
