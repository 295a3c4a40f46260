#pragma once

#include <optional>

// What only tools and `./play --scene` open.

struct DebugParams {
    static constexpr char scenePath[] = "Scenes.DebugScene";
};

struct GalleryParams {
    static constexpr char scenePath[] = "Scenes.Gallery";

    int selectedTab = 0;
    // Which of the two money displays the bars have; the player's own if absent.
    std::optional<bool> rollingGold{};

    void fields(auto& f)
    {
        f("selectedTab", selectedTab);
        f("rollingGold", rollingGold);
    }
};

struct GalleryBattleParams {
    static constexpr char scenePath[] = "Scenes.GalleryBattle";

    // On each side, to begin with.
    int helpers = 1;

    void fields(auto& f) { f("helpers", helpers); }
};

struct GalleryCardsParams {
    static constexpr char scenePath[] = "Scenes.GalleryCards";

    int selectedTab = 0;

    void fields(auto& f) { f("selectedTab", selectedTab); }
};

struct GalleryFormParams {
    static constexpr char scenePath[] = "Scenes.GalleryForm";
};

struct GalleryListParams {
    static constexpr char scenePath[] = "Scenes.GalleryList";

    std::optional<bool> rollingGold{};

    void fields(auto& f) { f("rollingGold", rollingGold); }
};

struct GalleryTabsParams {
    static constexpr char scenePath[] = "Scenes.GalleryTabs";

    std::optional<bool> rollingGold{};

    void fields(auto& f) { f("rollingGold", rollingGold); }
};

struct SampleParams {
    static constexpr char scenePath[] = "Scenes.Sample";
};
