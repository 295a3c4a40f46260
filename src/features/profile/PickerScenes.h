#pragma once

#include "base/Signal.h"
#include "data/ProfileTables.h"

// The overlays that the profile page opens. They may outlive it, so guard their callbacks.

struct GenderSelectParams {
    static constexpr char scenePath[] = "Scenes.GenderSelectOverlay";

    std::function<void(const GenderLabel& gender)> onSelect{};
    // In place of "Accept".
    std::string buttonText{};
};

// For a picker that sends the choice to the server itself.
struct SentChoice {
    // The server has taken the choice. Without this, nothing is sent.
    Action onSelect{};
    // The player has closed the picker, or the server has not taken the choice.
    Action onFailed{};
    // In place of "Accept".
    std::string buttonText{};
};

struct MoodSelectParams : SentChoice {
    static constexpr char scenePath[] = "Scenes.MoodSelectOverlay";
};

struct SelectAvatarParams : SentChoice {
    static constexpr char scenePath[] = "Scenes.selectAvatarOverlay";
};

struct SetTextParams {
    static constexpr char scenePath[] = "Scenes.SetTextOverlay";
    // The details that can be typed, by the keys of their titles. Each has a length of its own.
    static constexpr char realName[] = "Real Name";
    static constexpr char birthYear[] = "Birth Year";
    static constexpr char phone[] = "Phone";
    static constexpr char address[] = "Address";

    std::string titleText = "Input";
    std::string defualtText{};
    // In place of the usual hint.
    std::string descriptionText{};
    // A text key.
    std::string buttonText = "Register";
    // With a topic there is a help button.
    int helpId = 0;
    // A year of birth is empty, or all digits of either kind.
    std::function<void(const std::string& text)> onSelect{};

    void fields(auto& f)
    {
        f("titleText", titleText);
        f("defualtText", defualtText);
        f("descriptionText", descriptionText);
        f("buttonText", buttonText);
        f("helpId", helpId);
    }
};

struct MedalParams {
    static constexpr char scenePath[] = "Scenes.MedalOverlay";

    Medal medal{};
    // The player has pressed the close button or the back key.
    Action onCancel{};
};
