#pragma once

#include "core/Failure.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// Runs an operation that takes a success and a failure callback to its end, and checks that exactly one of them ran.
// Says whether it was the first.
inline bool succeeds(TestGame& game, const std::function<void(Action, FailureCallback)>& operation)
{
    const auto outcomes = std::make_shared<std::vector<bool>>();
    operation([=] { outcomes->push_back(true); }, [=](const Failure&) { outcomes->push_back(false); });
    game.advanceUntil([&] { return !outcomes->empty() && game.isIdle(); });
    EXPECT_EQ(outcomes->size(), 1U);
    return !outcomes->empty() && outcomes->front();
}
