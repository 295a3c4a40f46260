#pragma once

#include "features/battle/FightScenes.h"
#include "rules/Quests.h"

// What the quest map remembers between its visits. Where the player stands on it comes from the quest count alone.
class QuestManager {
public:
    // What a decided fight leads to.
    struct Sequel {
        // Otherwise the home screen opens the outcome at once.
        bool hasReplay = true;
        // The last quest of the map has just been won.
        bool endsQuestMap = false;
        // Where the map has something to show, "again" leads there with these; otherwise straight to the next fight.
        std::optional<WorldMapParams> map{};

        bool operator==(const Sequel&) const = default;
    };

    // The world whose stations the next visit shows, or 0 for the overview.
    int mapState = 0;
    // The next overview plays the unlocking of the current world.
    bool isNewWorldAnimationOn = true;
    // No overview has yet played the finishing of a world.
    bool isFirstSeenWorldMap = true;

    static Quests::MapPosition position();
    // Quests are then begun from the deck screen, and the map is no longer shown.
    static bool isFinishedQuestMap();

    // A quest's reply calls it: a new world is first seen from above.
    void updateQuestMap(const Operation& result);
    Sequel sequelOf(const Operation& result) const;
};

inline QuestManager& questManager = globalPlace<QuestManager>.object;
