#pragma once

#include "model/UserCard.h"

// What the shop has given, beyond the amounts.
struct Grants {
    // Copies of those that the player now owns.
    UserCards cards{};
    std::vector<int> avatars{};
    // All gold went to the bank, which no counter shows.
    bool isBanked = false;
};

// The one reader of the replies to a receipt, a free step, a pack, a boost and avatars. It gives the player what is
// there of gold, nectar, bank balance, potion, boosts, cards (also as collection, heroes and achievements), avatars and
// the ladder's "step", and touches no view. `boostId` is for a reply that doesn't name its boost.
Grants takeGrants(const Json& data, int boostId = 0);

// It has been bought: it goes off sale, and another may take its place on the home screen.
void retireBundle(int bundleId);

// The screens that are loaded show what has come, and which offers are left.
void updateUIAfterRewards();
