#pragma once

#include "features/profile/FactTable.h"

struct ProfileInfo;

// What everybody may read of a player, as the rows of the profile page's two tables.
namespace PublicFacts {

std::vector<FactTable::Row> leftRows(const ProfileInfo& profile);
std::vector<FactTable::Row> rightRows(const ProfileInfo& profile, Action onMoodTap);

} // namespace PublicFacts
