#pragma once

#include "core/FileNames.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// Shuts the game's window. `end` destroys the game, which must tell the server nothing and change no setting: the
// player hasn't left what he was doing.
inline void closeQuietly(TestGame& game, const Action& end)
{
    const std::string settingsFile = platform.folders.documents + Path_SettingsFile;
    const auto settingsBefore = readFile(settingsFile);
    std::vector<std::string> requests;
    game.transport().meddle = [&requests](const std::string& path) {
        requests.push_back(path);
        return std::nullopt;
    };
    end();
    EXPECT_EQ(requests, std::vector<std::string>{});
    EXPECT_EQ(readFile(settingsFile), settingsBefore);
}
