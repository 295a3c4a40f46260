/*
 * Turns the picture coordinates of a table into places on the panel, and picks the pictures that
 * match the panel's shape. The area is asked for on each call, so a result holds for the panel as
 * it was then.
 */
#include "features/battle/QuestMapLayout.h"

#include "base/Strings.h"
#include "data/Table.h"
#include "ui/TopBar.h"

namespace QuestMapLayout {

namespace {

constexpr char tableName[] = "QuestMap";
// Width to height.
constexpr double narrowestWideShape = 1.8;

std::string picture(const std::string& stem)
{
    // 400 by 250 is 1.6 and gets the narrow picture, 500 by 250 is 2 and gets the wide one.
    return concat("Quest/", stem, area().width < area().height * narrowestWideShape ? "-narrow" : "", ".png");
}

std::vector<Point> placesOf(const Json& list, const Json& size)
{
    std::vector<Point> places;
    // In a picture 1000 wide, 750 gives 0.75 - 0.5, a quarter of the panel's width from the
    // middle.
    for (const Json& place : list.items())
        places.push_back({(place[0].number() / size[0].number() - 0.5) * area().width,
                          (place[1].number() / size[1].number() - 0.5) * area().height});
    return places;
}

} // namespace

Rect area()
{
    return TopBar::contentArea();
}

std::string overviewPicture()
{
    return picture("Background");
}

std::string branchPicture(int world)
{
    return picture(concat("branch", world));
}

std::vector<Point> getWorldMapNodesPositions()
{
    const Json table = builtInFile(tableName);
    return placesOf(table["islands"], table["size"]);
}

std::vector<Point> creadeNodesPositions(int world)
{
    const Json table = builtInFile(tableName);
    // Worlds count from 1, the table from 0.
    return placesOf(table["stations"][world - 1], table["size"]);
}

} // namespace QuestMapLayout
