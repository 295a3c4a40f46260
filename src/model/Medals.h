#pragma once

#include "core/Failure.h"
#include "data/ProfileTables.h"

class Json;

// From a reply's counts by medal id. They are copies, so one player's counts never become another's.
std::vector<Medal> readMedals(const Json& counts);
// Gives them to the player. A medal that is there already takes the new count.
void addToMedals(const Json& counts);
// Takes the total of squashed rizazos, and reports it whenever that may earn a medal.
void checkForRizazoMedal(int count, FailureCallback onFailure = {});
