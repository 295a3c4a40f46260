#pragma once

#include "model/UserCard.h"

#include <set>

// The orders in which the player's cards are laid out. Cards are named by their ids; one that the player doesn't own
// is left out, and cards that an order can't tell apart stand by their ids.
namespace CardUtils {

// All of them, the lowest id first.
std::vector<int> idsOf(const UserCards& cards);
// Those that are neither at work nor at the auction.
std::vector<int> freeCards(const UserCards& cards);
// Another free card of the player's of the same kind.
std::optional<int> freeTwinOf(const UserCard& card);
// The player still has a deck without these. Heroes don't count, for they can't take a card's place there.
bool leavesADeck(const std::set<int>& given);

// Heroes first, and the stronger before the weaker.
[[nodiscard]] std::vector<int> sortCardKeysWithHeroesFirst(const std::vector<int>& ids);
// The same, but heroes come last for a player who can't use them yet.
[[nodiscard]] std::vector<int> sortCardKeysWithPower(const std::vector<int>& ids);
// The free cards in that order.
std::vector<int> sortCardsWithPower(const UserCards& cards);

// The ready cards with their heroes first, then the resting ones; the stronger first in each group. A card that is
// nearly ready counts as ready.
[[nodiscard]] std::vector<int> sortCardKeysWithCooldown(const std::vector<int>& ids);
// The ready cards, then the resting ones; the weaker first in each group. A card that is nearly ready counts as ready
// unless two others are.
[[nodiscard]] std::vector<int> reverseSortCardKeysWithCooldown(const std::vector<int>& ids);

struct Rows {
    std::vector<int> upper;
    std::vector<int> lower;
};
// The first half, with the odd card, above. The rest below, from the last backwards.
Rows splitIntoRows(const std::vector<int>& ids);

} // namespace CardUtils
