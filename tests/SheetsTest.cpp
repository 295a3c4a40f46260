/*
 * Checks that each listed sprite sheet holds exactly the frames wanted of it, numbered by sorted
 * name, and that no picture is missing.
 */
#include "scene/Pictures.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

// The step multiplies the index, so ("Fire_", 20, 2) gives Fire_0, Fire_2 and so on up to Fire_38.
std::vector<std::string> numbered(const std::string& stem, int count, int step = 1)
{
    std::vector<std::string> names;
    for (int index = 0; index < count; ++index)
        names.push_back(concat(stem, index * step));
    return names;
}

} // namespace

TEST(Sheets, HoldTheFramesThatScreensAskForInTheOrderOfTheirNames)
{
    const TestGame game;
    std::map<std::string, std::vector<std::string>> wanted{
        {"Animations/GV-animation-fire", numbered("Fire_", 20, 2)},
        {"Animations/GV-animations-flag", numbered("Flag_", 10)},
        {"Animations/GV-animations-loading", numbered("Loading_", 40, 2)},
        {"Home/GV-Military-sheet", {"Blade", "Hole1", "Hole2", "Spear1", "Spear2", "Spear3", "Spear4"}},
        {"Home/GV-Mine-sheet", {"Chimney1", "Chimney2", "Cloud", "Empty Wagon", "GV-wagon", "Ring"}},
    };
    for (auto& [name, frames] : wanted) {
        SCOPED_TRACE(name);
        const SpriteSheet& sheet = pictures.sheet(name);
        const Rect picture{0, 0, sheet.picture->size.width, sheet.picture->size.height};
        // Frames are numbered from 1 in the order of their names as text, which puts Fire_10
        // before Fire_2. Number 0 is left to mean that there is no such frame.
        std::ranges::sort(frames);
        EXPECT_EQ(sheet.frames.size(), frames.size());
        for (int number = 1; number <= std::ssize(frames); ++number) {
            EXPECT_EQ(sheet.getFrameIndex(frames[number - 1]), number) << frames[number - 1];
            EXPECT_FALSE(sheet.frame(number).isEmpty());
            // A frame that reached beyond the picture would be cut by the overlap and no longer
            // equal itself.
            EXPECT_EQ(sheet.frame(number).overlap(picture), sheet.frame(number));
        }
        EXPECT_EQ(sheet.getFrameIndex("Nothing"), 0);
    }
    EXPECT_EQ(pictures.missingNames(), std::set<std::string>{});
}
