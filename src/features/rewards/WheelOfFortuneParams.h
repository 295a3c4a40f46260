#pragma once

#include "base/Fields.h"
#include "base/Signal.h"

// What the chance box's overlay finds in its three boxes. The player has the prize already.
struct WheelOfFortuneParams {
    static constexpr char scenePath[] = "Scenes.WheelOfFortuneView";

    std::string winnerBoxText{};
    std::string firstBoxText{};
    std::string secondBoxText{};
    Action claimButtonCallback{};

    void fields(auto& f)
    {
        f("winnerBoxText", winnerBoxText);
        f("firstBoxText", firstBoxText);
        f("secondBoxText", secondBoxText);
    }
};
