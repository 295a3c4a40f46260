#pragma once

#include "base/Life.h"
#include "base/Signal.h"
#include "core/Failure.h"
#include "model/Player.h"

// Sends the player's `activeHeroID` and the items of his `heroSet`.
void setHeroesDetails(Action onSuccess, FailureCallback onFailure);

// Brings the active hero and the heroes' items to the server. The hero page changes them in the player alone.
//
// Changes are sent whenever the screen changes or the game is put away, until the server has them. One request is on
// its way at a time, so that an older state never overtakes a newer one.
class HeroSaver {
public:
    HeroSaver();

    void noteChange() { unsaved_ = Changes(); }
    // What the server has refused gets another try only when the page is left.
    void reconsider();
    // Whether or not anything has changed.
    void save(Action onSuccess, FailureCallback onFailure);

private:
    // What the player has made of his heroes since the last load.
    struct Changes {
        int playerId = mainPlayer.id;
        Seconds loadedAt = mainPlayer.lastLoadAt;
        int activeHeroID = mainPlayer.activeHeroID;
        Table<Hero> heroSet = mainPlayer.heroSet;
    };

    void saveChanges();
    // If a load has brought back what the server has.
    static void repeatChanges(const Changes& changes);
    void endRequest();
    bool wasRefusedForLostHero() const;

    // Until they are sent, and again if that gets no answer.
    std::optional<Changes> unsaved_;
    // The heroes whose state the server has refused.
    Table<Hero> refused_;
    bool isSending_ = false;
    std::vector<Action> waiting_;
    Life life_;
};
