#pragma once

#include "data/ProfileTables.h"
#include "data/Table.h"

class Json;

// Takes the number of free avatars of each set, from set 1 on.
void processAvatarsTable(const Json& counts);
// Marks it as available if it is one of its set's free ones.
Avatar& checkAvatar(Avatar& avatar);
// Every set that has been looked up so far. There may be gaps between their ids.
const Table<AvatarSet>& getAvatarSetsList();
// Those that the player may choose.
Table<Avatar> getAvatarListByAvatarSet(int setId);
