#pragma once

#include "data/ProfileTables.h"

// Profiles, avatars, moods and medals.
namespace ProfileManager {

// From a reply's counts by medal id. They are copies, so one player's counts never become another's.
std::vector<Medal> readMedals(const Json& counts);
// Gives the player those medals, with their new counts.
void addToMedals(const Json& counts);
// Takes the number of free avatars of each set, from set 1 on.
void processAvatarsTable(const Json& counts);

} // namespace ProfileManager
