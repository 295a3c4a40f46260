#pragma once

#include "base/Global.h"
#include "core/Endpoints.h"
#include "core/Enumerations.h"
#include "core/FileNames.h"
#include "core/Identity.h"
#include "core/Leagues.h"
#include "core/Palette.h"
#include "core/Tuning.h"

// The named values of the game: `Constants.UnlockLevel_Tribe`, `Constants.API_Path`, `Constants.darkBlueColor`.
class GameConstants : public Identity, public Tuning, public Palette {
public:
    GameConstants();

    // The end of the name of a picture made for this screen's size, "320x568", and its two halves.
    std::string deviceSpecificFilePostfix() const;
    std::string deviceWidthSpecificFilePostfix() const;
    std::string deviceHeightSpecificFilePostfix() const;
};

inline GameConstants& Constants = globalPlace<GameConstants>.object;
