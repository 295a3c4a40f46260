#pragma once

#include "features/battle/Operation.h"
#include "scene/Group.h"

// Wooden boards across the screen that tell a beginner about powers. Each goes by itself, and `next` runs then. Nothing
// can be touched meanwhile. The group's origin is the screen's corner.
namespace PowerBoards {

void showQuestRange(Group& group, const QuestPower& power, Action next);
void comparePowers(Group& group, std::int64_t ours, std::int64_t theirs, Action next);

} // namespace PowerBoards
