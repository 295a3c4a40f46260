#pragma once

#include "core/Constants.h"
#include "model/Player.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"

// Waits until a finger can reach it.
inline void press(TestGame& game, const std::string& name)
{
    ASSERT_TRUE(game.advanceUntil([&] { return game.canReach(name); })) << name << " is out of reach\n" << game.tree();
    game.tap(name);
}

// From the deck screen to the outcome, which he reads for so long that all his cards have rested.
inline void fightWith(TestGame& game, const std::vector<int>& cardIds, bool watchesReplay)
{
    for (const int id : cardIds)
        press(game, concat("card", id));
    press(game, "attack");
    ASSERT_TRUE(game.advanceUntil([&] { return game.shows(watchesReplay ? "continueLabel" : "arena"); }));
    press(game, "arena");
    game.skip(100);
    game.advanceUntil([&] { return !game.shows("levelUp"); });
    game.tapAt(stage.centre());
    game.advance(1000);
}

// What the tasks that the player has done are worth.
inline std::int64_t goldFromTasks()
{
    std::int64_t sum = 0;
    for (const auto& [id, gold] : Constants.ACHIEVEMENTS_REWARDS)
        sum += mainPlayer.achievements.contains(id) ? gold : 0;
    return sum;
}
