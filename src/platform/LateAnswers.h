#pragma once

#include "base/Signal.h"

// A phone's services never answer inside the call that asked them. Their answers wait here for the next frame.
class LateAnswers {
public:
    // A test that wants to answer in the services' place sets this, and emits their signals itself.
    bool isMuted = false;

    void post(Action answer)
    {
        if (!isMuted)
            waiting_.push_back(std::move(answer));
    }

    void deliver()
    {
        for (const Action& answer : std::exchange(waiting_, {}))
            shield(answer);
    }

private:
    std::vector<Action> waiting_;
};
