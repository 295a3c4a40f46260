#pragma once

#include "model/UserCard.h"

// Which of the player's cards the lessons on enhancing and evolving can be taught with. Nothing if he lacks the cards
// or the gold.
namespace CardLessons {

// The strongest that can be enhanced; one that is ready to fight, if there is any.
std::optional<int> cardToEnhance();
// The weakest card that can be given up to enhance this one.
std::optional<int> sacrificeFor(const UserCard& card);

// The one that the server has given the player for this, or else another with a twin.
std::optional<int> cardToEvolve();

} // namespace CardLessons
