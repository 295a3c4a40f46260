#pragma once

#include "base/Geometry.h"

#include <string>
#include <vector>

// Where things stand on the quest map, which fills the panel and has its origin in the middle. The pictures are drawn
// from the same table, so every station lies on its road.
namespace QuestMapLayout {

Rect area();

// Of the shape that fits the panel best.
std::string overviewPicture();
std::string branchPicture(int world);

std::vector<Point> getWorldMapNodesPositions();
// The stations of a world.
std::vector<Point> creadeNodesPositions(int world);

} // namespace QuestMapLayout
