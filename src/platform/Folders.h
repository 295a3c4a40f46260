#pragma once

#include "base/BuildSettings.h"

#include <string>

// Each path ends with a slash.
struct Folders {
    // Read only: tables and texts; pictures, sounds and fonts.
    std::string assets{};
    std::string art{};
    // Kept between runs.
    std::string documents{};
    // Gone after the run.
    std::string temporary{};

    static Folders with(std::string documents, std::string temporary);
    // Where this user's game data belongs by the desktop's rules.
    static std::string usualDocuments();
};

// Where the stand-in server keeps its files. Ends with a slash.
std::string standInFolder(const StandInSettings& standIn);
std::string standInCertificate(const StandInSettings& standIn);
