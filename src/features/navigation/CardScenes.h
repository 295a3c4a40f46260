/*
 * Pairs the path of each card screen with the values that it is opened with. Where there are
 * values, `fields` hands them to a visitor by name, so a new member stays unknown to the visitor
 * until it has a line there. The names are plain strings, and renaming a member doesn't change
 * them.
 */
#pragma once

#include <string>

struct CardsParams {
    static constexpr char scenePath[] = "Scenes.Cards";

    // The list alone, with no way out.
    bool isTutorial = false;

    void fields(auto& f) { f("isTutorial", isTutorial); }
};

// It has no `fields`, as it takes no values.
struct CollectionParams {
    static constexpr char scenePath[] = "Scenes.Collection";
};

struct ComboListParams {
    static constexpr char scenePath[] = "Scenes.ComboListScene";

    std::string previousScene{};
    bool newComboDiscovered = false;

    void fields(auto& f)
    {
        f("previousScene", previousScene);
        f("newComboDiscovered", newComboDiscovered);
    }
};

// These three take the id of one of the player's cards.
struct EnhanceParams {
    static constexpr char scenePath[] = "Scenes.Enhance";

    int enhanceCard = 0;
    std::string previousScene{};
    // With no way out.
    bool isTutorial = false;

    void fields(auto& f)
    {
        f("enhanceCard", enhanceCard);
        f("previousScene", previousScene);
        f("isTutorial", isTutorial);
    }
};

struct EvolveParams {
    static constexpr char scenePath[] = "Scenes.Evolve";

    int evolveCard = 0;
    std::string previousScene{};
    // With no way out.
    bool isTutorial = false;

    void fields(auto& f)
    {
        f("evolveCard", evolveCard);
        f("previousScene", previousScene);
        f("isTutorial", isTutorial);
    }
};

struct HeroEvolveParams {
    static constexpr char scenePath[] = "Scenes.HeroEvolveScene";

    // The same name as in `EvolveParams`, but there is no `isTutorial` here, so this screen can't
    // be told to close its way out.
    int evolveCard = 0;
    std::string previousScene{};

    void fields(auto& f)
    {
        f("evolveCard", evolveCard);
        f("previousScene", previousScene);
    }
};

struct HeroParams {
    static constexpr char scenePath[] = "Scenes.HeroScene";
};
