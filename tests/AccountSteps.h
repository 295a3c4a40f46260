#pragma once

#include "features/navigation/AccountScenes.h"
#include "scene/TextField.h"
#include "tests/Launch.h"

// What a player does in the account's overlays. Each step waits until the boxes have come to rest.

inline constexpr double overlayPause = 600;

// A phone in the game's home country, where the settings offer the languages and Google.
inline const Device phoneAtHome{.utcOffset = 210};

inline void push(TestGame& game, std::string_view button)
{
    game.advanceUntil([&] { return game.canReach(button); }, overlayPause);
    game.tap(button);
    game.advance(overlayPause);
}

// In place of what the field holds.
inline void fillIn(TestGame& game, std::string_view field, const std::string& text)
{
    push(game, field);
    game.press({.name = "a", .control = true});
    game.type(text);
}

// An empty path for no overlay at all.
inline void escapeTo(TestGame& game, const std::string& overlay)
{
    game.pressBack();
    game.advance(overlayPause);
    EXPECT_EQ(scenes.overlayPath(), overlay);
}

// Closes the alert for a device without an account, which leads to the choice between a new and an existing player.
inline void expectToBeAskedWhoHeIs(TestGame& game)
{
    ASSERT_TRUE(showsAlert(game, "Profile Needed"));
    escapeTo(game, NewInstallParams::scenePath);
}

inline void openSettings(TestGame& game)
{
    if (!game.shows("settings"))
        push(game, "openButton");
    push(game, "settings");
}

inline void signInAs(TestGame& game, const std::string& address)
{
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows("Sign in"); }));
    game.type(address);
    game.tap("Sign in");
}

// Sends the number, and reads the code off the text message.
inline std::string askForCode(TestGame& game, const std::string& number)
{
    fillIn(game, "mobileField", number);
    push(game, "confirmButton");
    std::string code = game.text("phoneText");
    std::erase_if(code, [](char letter) { return letter < '0' || letter > '9'; });
    push(game, "Copy the code");
    return code;
}
