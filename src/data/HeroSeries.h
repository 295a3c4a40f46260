#pragma once

#include "data/BaseCards.h"

// The numbers of a hero's hundred cards, from level 1 up, reckoned from the few that the built-in cards file gives.
std::vector<BaseCard> heroLevels(const Fruit& fruit, const Json& cardsFile);
