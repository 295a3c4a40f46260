#pragma once

#include "base/Signal.h"
#include "core/Failure.h"
#include "data/Table.h"

// Gifts that the server gives for the asking. The player has them before `onSuccess` runs.

// What a code was worth, of each that the server names.
struct Gift {
    std::optional<std::int64_t> addedGold{};
    std::optional<std::int64_t> addedNectar{};
    std::optional<int> addedPotion{};
};
void redeemRewardCode(const std::string& code, std::function<void(const Gift&)> onSuccess, FailureCallback onFailure);

struct WheelResult {
    struct Prize {
        std::int64_t gold = 0;
        std::int64_t nectar = 0;

        void fields(auto& f)
        {
            f("gold", gold);
            f("nectar", nectar);
        }
    };

    // The prizes are numbered from 1 to 3.
    std::optional<int> wonPrizeIndex{};
    Table<Prize> prizes{};
};
void turnTheWheel(std::function<void(const WheelResult&)> onSuccess, FailureCallback onFailure);

// For a visit to one of the game's pages.
void claimFBReward(Action onSuccess, FailureCallback onFailure);
void claimInstagramReward(Action onSuccess, FailureCallback onFailure);
