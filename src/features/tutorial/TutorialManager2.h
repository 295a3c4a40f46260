#pragma once

#include "base/Global.h"
#include "base/Signal.h"

#include <optional>

struct TutorialStep;

// Leads a new player through the steps of the tutorial script.
class TutorialEngine {
public:
    static constexpr int firstStepId = 50;

    // The running step, and its place in the script from 1.
    int tutorialId = firstStepId;
    int tutorialIndex = 1;

    // Goes on where the server says the player has got to. Without a step, the tutorial begins again.
    void updateTutorialIndexAndId(int id, std::optional<int> index)
    {
        tutorialId = id > 0 ? id : firstStepId;
        tutorialIndex = id > 0 ? index.value_or(tutorialIndex) : 1;
    }

    // The step's mentor says its texts. The callback runs when he has left.
    void processInformativeTutorial(const TutorialStep& step, Action callback) const;
};

inline TutorialEngine& TutorialManager2 = globalPlace<TutorialEngine>.object;
