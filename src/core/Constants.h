#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "core/Enumerations.h"
#include "core/Failure.h"
#include "core/FileNames.h"
#include "core/Identity.h"
#include "core/Leagues.h"
#include "core/Palette.h"
#include "core/Tuning.h"

// The named values of the game: `Constants.UnlockLevel_Tribe`, `Constants.API_Path`.
class GameConstants : public Identity, public Tuning {
public:
    // The built-in values, with those of the server's last reply laid over them.
    GameConstants();

    // Fetches the server's values, applies them and keeps them for the next start.
    void updateConstants(Action onSuccess, FailureCallback onFailure);
    // The start-up chain: the constants, the language patches, then `updateCharacters`. The first failure ends it.
    void checkForUpdates(Action onSuccess, FailureCallback onFailure);
    // The chain's last step, which brings the fruit and card tables up to date. The card model sets it.
    std::function<void(Action onSuccess, FailureCallback onFailure)> updateCharacters;

    // ---- Nothing in the game calls these.

    // The end of the name of a picture made for this screen's size, "320x568", and its two halves.
    std::string deviceSpecificFilePostfix() const;
    std::string deviceWidthSpecificFilePostfix() const;
    std::string deviceHeightSpecificFilePostfix() const;

    // List the tuning values, and only the tables among them, in the log of a debug build.
    void dumpConstants() const;
    void dumpTribeData() const;
};

inline GameConstants& Constants = globalPlace<GameConstants>.object;
