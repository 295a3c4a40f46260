#pragma once

#include "data/ProfileTables.h"
#include "data/Table.h"

#include <set>

class Json;

// Takes the number of free avatars of each set, from set 1 on.
void processAvatarsTable(const Json& counts);
// He has got it, and may use it from now on.
void addAvatar(int id);
// Whether the player may use it: it is his, or one of its set's free ones.
bool checkAvatar(const Avatar& avatar);
// Every set that has been looked up so far. There may be gaps between their ids.
const Table<AvatarSet>& getAvatarSetsList();
// The ids of those that the player may choose.
std::set<int> getAvatarListByAvatarSet(int setId);
