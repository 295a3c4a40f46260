#pragma once

#include "base/Json.h"
#include "core/Failure.h"

// Nothing if the "data" of a player load holds all that the game can't do without.
std::optional<Failure> checkLoadReply(const Json& data);

// Fills `mainPlayer`, and all else that a load decides, from data that has passed that check. `typedKey` is the
// key of a restore by key, and otherwise empty.
void parseGameLoadData(const Json& data, const std::string& typedKey, bool isRestore);
