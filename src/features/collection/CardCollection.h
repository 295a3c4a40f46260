#pragma once

#include "core/Failure.h"

#include <vector>

// The base cards that the player has seen, as the server knows them. Leaves `mainPlayer.collection` as it is.
void getCardCollection(std::function<void(const std::vector<int>& baseIds)> onSuccess, FailureCallback onFailure);
