#pragma once

#include <string>
#include <vector>

// The screens that the layers beneath the features lead to, or have to know of.

struct LoadingParams {
    static constexpr char scenePath[] = "Scenes.Loading";
};

struct HomeParams {
    static constexpr char scenePath[] = "Scenes.Home";

    // The ids of cards that the tutorial's shop has just sold. They fly to the cards building.
    std::vector<int> receivedCards{};
    // "first show" for the tutorial's first visit.
    std::string tutorial{};

    void fields(auto& f)
    {
        f("receivedCards", receivedCards);
        f("tutorial", tutorial);
    }
};

struct HelpParams {
    static constexpr char scenePath[] = "Scenes.HelpScene";

    // 0 for no topic in particular.
    int helpId = 0;
    std::string previousScene{};

    void fields(auto& f)
    {
        f("helpId", helpId);
        f("previousScene", previousScene);
    }
};

// Without a `previousScene`, the help leads back to the current screen.
void openHelp(HelpParams help);

struct MessagesParams {
    static constexpr char scenePath[] = "Scenes.MessagesScene";

    // Whoever has no chat room has only the inbox, which then opens whatever is asked for.
    static constexpr int chatTab = 1;
    static constexpr int inboxTab = 2;
    static constexpr int schoolTab = 3;

    int selectedTab = chatTab;

    void fields(auto& f) { f("selectedTab", selectedTab); }
};

struct CaptchaParams {
    static constexpr char scenePath[] = "Scenes.CaptchaOverlay";
};

struct LiveBattleParams {
    static constexpr char scenePath[] = "Scenes.LiveBattle";
};
