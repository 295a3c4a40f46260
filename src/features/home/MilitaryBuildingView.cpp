/*
 * Draws the military building for a level and decides what a tap on it does. build() clears the
 * view, then shows either the construction picture at level 0 or a picture chosen by level, and
 * adds torches, blades and a spear pit as the level passes their thresholds. Blades and spear keep
 * moving through repeating stage timers tied to the life of their own images. release() opens the
 * military scene, or explains the lock at level 0.
 */
#include "core/Analytics.h"
#include "core/Language.h"
#include "features/home/BuildingView.h"
#include "features/home/Ornaments.h"
#include "features/navigation/HomeScenes.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

namespace {

constexpr char sheet[] = "Home/GV-Military-sheet";

// How many of these levels have been reached, which is the number of the picture.
int stepOf(int level, std::initializer_list<int> firstLevels)
{
    // Level 6 with {3, 5, 7, 9} has passed 3 and 5 and gives 2; a level below all of them gives 0.
    return int(std::ranges::count_if(firstLevels, [level](int first) { return level >= first; }));
}

void addSpearPit(Group& group, int level)
{
    constexpr double ground = BuildingView::baseLine + 1;
    // Static, so that the lambda below can use it without a capture.
    static constexpr double sunk = 40;
    addSheetPart(group, {0, ground}, sheet, concat("Hole", stepOf(level, {3, 5})));
    auto& pit = group.add<Group>({0, ground + 2});
    // The clip ends at the pit's own y of 0. A spear with its foot at 40 shows only what reaches
    // above that edge, and one thrust up to 2 still has its foot hidden.
    pit.clip = Rect{-44, -32, 88, 32};
    Image& spear = addSheetPart(pit, {0, sunk}, sheet, concat("Spear", stepOf(level, {3, 5, 7, 9})));
    spear.anchor = Anchor::bottom;

    const auto sink = [&spear] {
        stage.moveTo(spear, {.time = 800, .delay = 1500, .y = sunk, .easing = Easing::inExpo});
    };
    const auto thrust = [&spear, sink] {
        stage.moveTo(spear, {.time = 800, .y = 2, .easing = Easing::outExpo, .onComplete = sink});
    };
    thrust();
    // Up in 800 ms, a wait of 1500 and down in 800 make 3100 ms, so the spear rests for 1500
    // before the next thrust.
    stage.every(spear.life, 4600, thrust);
}

void addBlade(Group& group, double side)
{
    Image& blade = addSheetPart(group, {side * 29, 14}, sheet, "Blade");
    // The side is -1 or 1, so the two blades mirror each other and turn in opposite directions.
    blade.xScale = -0.7 * side;
    blade.yScale = 0.7;
    const auto turn = [&blade, side](int time) {
        // Without this, a blade already at the final angle would have no way to go on the next
        // turn.
        blade.rotation = 0;
        stage.moveTo(blade, {.time = time, .rotation = -360 * side});
    };
    // One millisecond short of the period, so that the first turn is over when the timer sets the
    // angle back. Later turns take 4000 and leave a second of rest.
    turn(4999);
    stage.every(blade.life, 5000, [turn] { turn(4000); });
}

} // namespace

MilitaryBuildingView::MilitaryBuildingView() : BuildingView("military", {68, 76}) {}

void MilitaryBuildingView::build(int level, std::optional<int>)
{
    clear();
    if (level == 0) {
        setPicture(underConstructionPicture);
        return;
    }

    // Level 12 has passed 1, 4, 6, 8 and 11 and gets picture 5.
    setPicture(concat("Home/GV-Military", stepOf(level, {1, 4, 6, 8, 11, 13, 14, 15, 31}), ".png"));
    behind->add<FlagModelView>({8, level >= 14 ? -58 : level >= 11 ? -45 : -25}, Color::hex(0xf04a42), 1.1);
    for (const double side : {-1, 1}) {
        if (level >= 2)
            inFront->add<TorchModel>({side * 13, 19});
        if (level >= 10)
            addBlade(*behind, side);
        if (level >= 11)
            inFront->add<TorchModel>({side * 16, level >= 15 ? -12 : -6}, 0.8);
    }
    // 3 is also the first threshold for hole and spear, so neither asks for a picture numbered 0.
    if (level >= 3)
        addSpearPit(*inFront, level);
}

void MilitaryBuildingView::release(int level)
{
    // Up to this level a player is too new to be told to find a tribe.
    constexpr int lastNewcomerLevel = 7;
    if (level > 0)
        return scenes.gotoScene(MilitaryParams{});
    explainLockedBuilding(mainPlayer.level > lastNewcomerLevel
                              ? Language["Military building under construction description 2"]
                              : Language["Military building under construction description"],
                          "left", [] { Analytics::logEvent("Military under construction shown"); });
}
