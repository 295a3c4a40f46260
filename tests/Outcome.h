#pragma once

#include "core/Failure.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// Runs an operation that takes a success and a failure callback to its end, and checks that exactly one of them ran.
// Gives the failure, if there is one.
inline std::optional<Failure> failureOf(TestGame& game, const std::function<void(Action, FailureCallback)>& operation)
{
    const auto outcomes = std::make_shared<std::vector<std::optional<Failure>>>();
    operation([=] { outcomes->emplace_back(); }, [=](const Failure& failure) { outcomes->push_back(failure); });
    game.advanceUntil([&] { return !outcomes->empty() && game.isIdle(); });
    EXPECT_EQ(outcomes->size(), 1U);
    return outcomes->empty() ? Failure{"It has not ended."} : outcomes->front();
}

inline bool succeeds(TestGame& game, const std::function<void(Action, FailureCallback)>& operation)
{
    return !failureOf(game, operation);
}
