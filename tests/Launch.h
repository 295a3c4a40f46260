#pragma once

#include "app/Launcher.h"
#include "core/Language.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// Waits for the launcher to end its work, and says whether it has ended at home. On a new day it closes the daily
// reward.
inline bool comesHome(TestGame& game)
{
    return game.advanceUntil([&game] {
        if (scenes.overlayPath() == "Scenes.DailyRewardsOverlay" && game.canReach("close")) {
            game.tap("close");
            game.advance(500);
        }
        return !launcher.isAtWork() && scenes.currentPath() == "Scenes.Home";
    });
}

// Waits for an alert with the title of that key, until it can be pressed.
inline bool showsAlert(TestGame& game, const std::string& title)
{
    const bool hasCome = game.advanceUntil(
        [&] { return scenes.overlayPath() == "Scenes.AlertOverlay" && game.shows(Language.textOrKey(title)); });
    game.advance(300);
    return hasCome;
}

// Waits for that alert, presses its "Reload", and says whether that has ended at home.
inline bool reloadsFrom(TestGame& game, const std::string& title)
{
    if (!showsAlert(game, title))
        return false;
    game.tap("Reload");
    return comesHome(game);
}

// Presses its first button, and waits until it has gone.
inline void closeAlert(TestGame& game)
{
    const Ref<Scene> alert = *scenes.overlay();
    game.tap("Done Button");
    EXPECT_TRUE(game.advanceUntil([&] { return !alert; }, 1000));
    game.advance(50);
}

// Closes it, and gives what it has said.
inline std::string readAlert(TestGame& game)
{
    const std::string text = game.text("alertText");
    closeAlert(game);
    return text;
}

// Waits until it can be pressed, be it the game's or the phone's, and lets what follows settle.
inline void pressWhenThere(TestGame& game, const std::string& name)
{
    ASSERT_TRUE(game.advanceUntil([&] { return game.canReach(name); }, 3000)) << name << '\n' << game.tree();
    game.advance(300);
    game.tap(name);
    game.advance(400);
}

// The device knows no player any more, nor any former one.
inline void forgetRestoreKeys()
{
    settings.setSettingForKey(Setting::restoreKey, {});
    settings.saveSetting(Setting::formerRestoreKeys, {});
}

// The server makes a new player unasked only for a device that it doesn't know.
inline void becomeUnknownDevice()
{
    forgetRestoreKeys();
    platform.device.id += "0";
}
