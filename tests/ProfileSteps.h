#pragma once

#include "core/CommonScenes.h"
#include "features/navigation/AccountScenes.h"
#include "tests/AccountSteps.h"

// What a player does on the social screen.

// Opens the private pane, or closes it.
inline void movePane(TestGame& game)
{
    game.tap("privatePageButton");
    game.advance(1300);
}

inline void enterDetail(TestGame& game, const char* row, const std::string& text)
{
    push(game, row);
    fillIn(game, "text", text);
    push(game, "confirm");
}

// Into the box that is open, and waits for the answer.
inline void enterCode(TestGame& game, const std::string& code)
{
    fillIn(game, "code", code);
    game.press({"return"});
    EXPECT_TRUE(game.advanceUntil([&] { return game.shows("alertText"); }));
    game.advance(overlayPause);
}
