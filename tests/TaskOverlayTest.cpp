/*
 * Gives the global `taskOverlay` the commands of tutorial steps, lets time pass and reads the
 * banner as a player would. `perform` builds such a step, and `task` turns the banner's opacity,
 * text and tick into one string to compare. The moments of looking are part of the tests: they
 * fall before, during or after the change from one task to the next, so a change to the banner's
 * timing may need new waits here.
 */
#include "data/GameData.h"
#include "features/navigation/AccountScenes.h"
#include "features/tutorial/ZNTaskOverlay.h"
#include "scene/Image.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

// These are keys of the tutorial's task texts, so the banner is compared with `wording`, not with
// the keys themselves.
constexpr char first[] = "1 of 7 quests done";
constexpr char second[] = "2 of 7 quests done";

std::string wording(const char* task)
{
    return gameData.tutorialTexts().tasks[task];
}

class TaskBannerTest : public testing::Test {
protected:
    // The key is the command. An empty `task` names no next one, and with a delay of 0 the banner
    // stays.
    static void perform(const std::string& key, std::vector<std::string> task = {}, int hideAfterDelay = 0)
    {
        taskOverlay.perform(
            {.type = "task", .key = key, .balloon = {.text = std::move(task)}, .hideAfterDelay = hideAfterDelay});
    }

    bool isGone() const { return game.get("taskBanner").alpha == 0; }
    bool isTicked() const { return game.get<Image>("taskBox").pictureName() == "Task/check_sign.png"; }
    // What the player can read, with a tick or without.
    std::string task() const
    {
        // Anything still fading counts as unreadable: at an opacity of 0.5 this gives "".
        if (game.get("taskBanner").alpha < 1 || game.get("taskText").parent()->alpha < 1)
            return "";
        return game.text("taskText") + (isTicked() ? " (done)" : "");
    }

    TestGame game{"Scenes.Home"};
};

} // namespace

TEST_F(TaskBannerTest, ADoneTaskIsTickedAndGivesWayToTheNext)
{
    perform("show", {first});
    game.advance(2000);
    EXPECT_EQ(task(), wording(first));

    perform("completeTask", {second});
    game.advance(900);
    EXPECT_EQ(task(), concat(wording(first), " (done)"));
    game.advance(3000);
    EXPECT_EQ(task(), wording(second));

    // With no next task the banner shows its tick and then goes.
    perform("completeTask");
    game.advance(900);
    EXPECT_EQ(task(), concat(wording(second), " (done)"));
    game.advance(2000);
    EXPECT_TRUE(isGone());

    // There is nothing left to tick.
    perform("completeTask", {first});
    game.advance(1900);
    EXPECT_EQ(task(), wording(first));
    taskOverlay.drop();
    perform("completeTask", {second});
    game.advance(1900);
    EXPECT_EQ(task(), wording(second));
}

TEST_F(TaskBannerTest, AHiddenTaskComesBackToBeTicked)
{
    perform("completeTask", {first});
    game.advance(2000);
    EXPECT_EQ(task(), wording(first)) << "there was none to tick";

    perform("hide");
    game.advance(1000);
    EXPECT_TRUE(isGone());

    // The first task is back without a tick after 1500 ms, has it by 2500 and has given way to the
    // second by 5500.
    perform("completeTask", {second});
    game.advance(1500);
    EXPECT_EQ(task(), wording(first));
    game.advance(1000);
    EXPECT_EQ(task(), concat(wording(first), " (done)"));
    game.advance(3000);
    EXPECT_EQ(task(), wording(second));
}

TEST_F(TaskBannerTest, WhateverComesLastCounts)
{
    // The first task would hide at 3000 ms. Its tick begins at 2500 and the second task comes at
    // 2600, while both are still pending.
    perform("show", {first}, 3000);
    game.advance(2500);
    perform("completeTask", {second});
    game.advance(100);
    perform("show", {second});
    game.advance(5000);
    EXPECT_EQ(task(), wording(second)) << "neither the first task's time nor its tick may disturb the second";

    perform("completeTask", {first});
    // Dropped in the middle of the change, the banner must go at once, and what was under way may
    // not bring it back.
    taskOverlay.drop();
    EXPECT_TRUE(isGone());
    game.advance(5000);
    EXPECT_TRUE(isGone());
}

TEST_F(TaskBannerTest, LiesAboveEveryScreenAndTakesNoTouches)
{
    perform("show", {first});
    game.advance(2000);
    const Point middle = game.get("taskBanner").localToContent({});
    scenes.gotoScene("Scenes.Cards");
    game.advance(1000);
    EXPECT_EQ(task(), wording(first));

    bool isReached = false;
    Group& below = scenes.current()->add<Group>();
    // Lies in the scene below, right under the banner, so the tap arrives only if the banner lets
    // it through.
    below.touchArea = Rect::around(middle, {40, 10});
    below.onTap = [&] { isReached = true; };
    game.tapAt(middle);
    EXPECT_TRUE(isReached);
}

TEST_F(TaskBannerTest, LeavesABoxThatThePlayerOpensInFullSight)
{
    perform("show", {first});
    game.advance(2000);
    scenes.showOverlay(SettingsParams::scenePath);
    game.advance(1000);
    EXPECT_FALSE(game.shows("taskBanner"));
    // Closing the box is enough to bring the banner back; no new command is given.
    game.tap("close");
    game.advance(1000);
    EXPECT_EQ(task(), wording(first));
}
