#pragma once

#include "core/CommonScenes.h"
#include "features/battle/Operation.h"
#include "features/navigation/BattleScenes.h"

// What the screens on a fight's road are opened with: map, deck, replay, outcome. `questManager.sequelOf` says which
// of them follow a fight.

struct WorldMapParams {
    static constexpr char scenePath[] = "Scenes.WorldMap";

    // The boss has been beaten, and the next station opens.
    bool isNextSubWorld = false;
    // The boss has won, and the station's pie turns back.
    bool isBackSubWorld = false;
    // Without the navigation bar.
    bool isTutorial = false;

    bool operator==(const WorldMapParams&) const = default;

    void fields(auto& f)
    {
        f("isNextSubWorld", isNextSubWorld);
        f("isBackSubWorld", isBackSubWorld);
        f("isTutorial", isTutorial);
    }
};

// What is taught while a deck is chosen. The tutorial's steps know these words.
namespace DeckLesson {

inline constexpr char firstQuest[] = "first quest";
inline constexpr char secondQuest[] = "second quest";
inline constexpr char thirdQuest[] = "third quest";
inline constexpr char battle[] = "battle";

} // namespace DeckLesson

struct ChooseDeckParams {
    static constexpr char scenePath[] = "Scenes.ChooseDeck";

    OperationType mode = OperationType::battle;
    // Of a battle. Without one, that of the last visit stays.
    std::optional<Opponent> opponent{};
    // Where the back button leads.
    std::string previousScene{};
    // A `DeckLesson`, or empty.
    std::string tutorial{};

    void fields(auto& f)
    {
        std::string name = mode == OperationType::quest ? "quest" : "battle";
        f("mode", name);
        mode = name == "quest" ? OperationType::quest : OperationType::battle;
        f("opponent", opponent);
        f("previousScene", previousScene);
        f("tutorial", tutorial);
    }
};

struct BattleAnimationParams {
    static constexpr char scenePath[] = "Scenes.BattleAnimationScene";

    std::optional<Operation> operation{};
    // For the banner: the defender's or the boss's.
    std::string opponentName{};
    // One card strikes at a time, and nothing can be skipped.
    bool isTutorial = false;
};

// Given to the home screen, it opens the outcome of a fight that has no replay.
struct OutcomeParams {
    static constexpr const char* scenePath = HomeParams::scenePath;

    Operation operation{};
};
