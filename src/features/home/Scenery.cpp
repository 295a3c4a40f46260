/*
 * Builds the backdrop once, in the constructor: the picture of the season first, then what moves
 * in front of it. Clouds and streaks of water share one endless movement along a straight line,
 * and the fish plays its pictures on a timer.
 */
#include "features/home/Scenery.h"

#include "core/Constants.h"
#include "features/home/HomeLayout.h"
#include "features/home/Ornaments.h"
#include "model/Player.h"
#include "scene/Shape.h"

namespace {

constexpr int fishPeriod = 5000;

// Moves an object along a way again and again, beginning at a share of it.
void circulate(DisplayObject& object, Point from, Point to, double startShare, int time)
{
    // The remainder wraps the way round: from a start of 0.7, a share of 0.5 makes 1.2 and so
    // lands at 0.2.
    const auto step = [&object, from, to, startShare](double share) {
        object.setPosition(from + (to - from) * std::fmod(startShare + share, 1));
    };
    // Puts the object on its way now, not only when the first step of the movement comes.
    step(0);
    stage.moveTo(object, {.time = time, .iterations = 0, .onStep = step});
}

} // namespace

Scenery::Scenery()
{
    ignoresTouches = true;
    add<Image>({}, {.name = getBackgroundFileName(), .anchor = Anchor::topLeft, .id = "background"});
    addClouds();
    // In winter the water is frozen.
    if (!Constants.Is_Winter)
        addWaterfall();
    if (Constants.Is_Norouz)
        addFish();
}

// The order of the tests decides: `fallBackground` wins over winter, and winter over Norouz.
std::string Scenery::getBackgroundFileName()
{
    if (Constants.Is_Fall || mainPlayer.fallBackground)
        return "Home/GV-home-bg-fall.png";
    if (Constants.Is_Winter)
        return "Home/GV-home-bg-winter.png";
    return Constants.Is_Norouz ? "Home/gv-home-bg-norouz.png" : "Home/GV-home-bg.png";
}

void Scenery::addClouds()
{
    for (const auto& [start, scale, time] : HomeLayout::clouds) {
        auto& cloud = add<Image>({}, {.name = "Home/GV-home-cloud.png"});
        cloud.setScale(scale);
        cloud.alpha = 0.85;
        // The way begins and ends a whole cloud beyond the screen, so the jump back is out of
        // sight.
        const double left = -cloud.width();
        const double right = Stage::fullScreen.width + cloud.width();
        // On a screen 600 wide, a cloud 50 wide goes from -50 to 650. A start at 300 is then a
        // share of 350 / 700 = 0.5.
        circulate(cloud, {left, start.y}, {right, start.y}, (start.x - left) / (right - left), time);
    }
}

void Scenery::addWaterfall()
{
    constexpr int streaks = 7;
    constexpr Size streakSize{1.8, 16};
    constexpr Rect fall = HomeLayout::waterfall;
    auto& water = add<Group>();
    // The streaks begin above the fall and end beneath it, and the clip hides them there.
    water.clip = fall;
    for (int index = 0; index < streaks; ++index) {
        // The half puts each streak in the middle of its strip: a fall 70 wide has them at 5, 15
        // and so on to 65.
        const double across = fall.left() + fall.width * (index + 0.5) / streaks;
        auto& streak = water.add<Shape>({}, {.size = streakSize, .radius = 1, .fill = Color::white(0.9)});
        circulate(streak, {across, fall.top() - streakSize.height}, {across, fall.bottom() + streakSize.height},
                  dice.real(), dice.between(1100, 1700));
    }
}

void Scenery::addFish()
{
    const SpriteSheet& sheet = pictures.sheet("Animations/GV-fish-animations");
    auto& fish = add<Sprite>(HomeLayout::fish,
                             {.sheet = sheet,
                              .sequences = {{.frames = sheet.framesNamed("Fish_"), .time = 1200, .loopCount = 1}},
                              .id = "fish"});
    // One leap takes 1.2 s, so the fish rests for 3.8 s between two.
    stage.every(life, fishPeriod, [&fish] { fish.play(); });
}
