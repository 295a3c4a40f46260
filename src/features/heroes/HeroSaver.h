#pragma once

#include "base/Life.h"
#include "base/Seconds.h"
#include "base/Signal.h"
#include "core/Failure.h"
#include "rules/Heroes.h"

// Brings the active hero and the heroes' items to the server. The hero page changes them in the player alone.
//
// Changes are sent whenever the screen changes or the game is put away, until the server has them. One request is on
// its way at a time, so that an older state never overtakes a newer one.
class HeroSaver {
public:
    HeroSaver();

    void noteChange() { isDue_ = true; }
    // What the server has refused gets another try only when the page is left.
    void reconsider() { isDue_ |= !std::exchange(refused_, {}).empty(); }
    // Whether or not anything has changed.
    void save(Action onSuccess, FailureCallback onFailure);

private:
    // What the player had made of his heroes since that load.
    struct Changes {
        int playerId = 0;
        Seconds loadedAt = 0;
        int activeHeroID = 0;
        Table<Hero> heroSet{};
    };

    void saveChanges();
    // If a load has brought back what the server has.
    static void repeatChanges(const Changes& changes);
    void endRequest();
    bool wasRefusedForLostHero() const;

    bool isDue_ = false;
    // What was last sent, if it has got no answer.
    std::optional<Changes> lost_;
    // The heroes whose state the server has refused.
    Table<Hero> refused_;
    bool isSending_ = false;
    std::vector<Action> waiting_;
    Life life_;
};
