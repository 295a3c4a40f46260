/*
 * Drives the EffectsManager through a TestGame and checks what its effects leave on the stage. The
 * fixture puts one tappable group on the scene layer; tests start effects, move the game's time on
 * by hand and then look at the children, the pointer and what still runs. The times add up from
 * one advance to the next, so changing one shifts the later checks in that test.
 */
#include "core/Dialogs.h"
#include "scene/Shape.h"
#include "tests/TestGame.h"
#include "ui/EffectsManager.h"

#include <gtest/gtest.h>

namespace {

class Effect : public testing::Test {
protected:
    Effect()
    {
        group->touchArea = Rect::around({}, {200, 200});
        group->onTap = [this] { ++taps; };
    }

    bool takesTaps()
    {
        const int before = taps;
        game.tapAt({100, 100});
        return taps > before;
    }

    // Zero means that no timer, transition or frame listener is left, so an effect that has
    // vanished but keeps working is still caught.
    static int running() { return stage.timerCount() + stage.transitionCount() + stage.enterFrame.listenerCount(); }

    TestGame game;
    // Built after game and destroyed before it, because members follow their order of declaration.
    Ref<Group> group = stage.sceneLayer.add<Group>({100, 100});
    int taps = 0;
};

} // namespace

TEST_F(Effect, ARevealHoldsOffTouchesUntilTheLastOneIsOverAndClearsItselfAway)
{
    EffectsManager.reveal(*group, {});
    game.advance(1000);
    EffectsManager.reveal(*group, {});
    game.advance(1400);
    // Here 2400 ms have passed since the first reveal but 1400 since the second, so the end of the
    // first must not bring touches back.
    EXPECT_FALSE(takesTaps());
    game.advance(250);
    EXPECT_TRUE(takesTaps());
    game.advance(600);
    EXPECT_EQ(group->childCount() + running(), 0);
    EXPECT_EQ(std::ranges::count(game.sounds(), "Audio/GV-reveal.wav"), 2);
}

TEST_F(Effect, TouchStaysOffWhenItIsDisabledAgainDuringTheFade)
{
    EffectsManager.disableTouch();
    EffectsManager.enableTouch();
    game.advance(50);
    // The enabling is still under way after 50 ms; its end must not undo this later disabling.
    EffectsManager.disableTouch();
    game.advance(500);
    EXPECT_FALSE(takesTaps());
}

TEST_F(Effect, SparksStayInTheirAreaAndGoEvenWhenCancelled)
{
    const Rect area{10, 20, 30, 5};
    EffectsManager.sparkle(*group, 1000, area, 20);
    ASSERT_EQ(group->childCount(), 20);
    group->forEachDescendant([&](const DisplayObject& spark) { EXPECT_TRUE(area.contains(spark.position())); });
    stage.cancel(group->child(0));
    EXPECT_EQ(group->childCount(), 19);
    game.advance(1900);
    EXPECT_EQ(group->childCount(), 0);
}

TEST_F(Effect, ThereIsOnePointerAndOneOnItsWayOutlastsARemoval)
{
    Group& inner = group->add<Group>({5, 5});
    EffectsManager.performPointing(*group, {1, 1});
    EffectsManager.pointAt(*group, {2, 2});
    // The object's place is turned into the group's coordinates: 5 + 10 and 5 + 20 give the (15,
    // 25) below. The two children counted are then inner and the one pointer.
    EffectsManager.pointAtObjectInView(inner.add<Group>({10, 20}), *group);
    EffectsManager.removePoint();
    game.advance(5000);
    EXPECT_EQ(group->childCount(), 2);
    EXPECT_EQ(game.get("pointer").position(), Point(15, 25));

    EffectsManager.removePoint();
    // With a delay of 0 no pointer comes, and nothing is left running.
    EffectsManager.pointAtWithDelay(*group, {}, 0);
    game.advance(100);
    EXPECT_FALSE(game.shows("pointer"));
    EXPECT_EQ(running(), 0);
}

TEST_F(Effect, APointerOnItsWayDoesNotReplaceALaterOne)
{
    const Action earlier[] = {[this] {
                                  EffectsManager.pointAt(*group, {1, 1});
                              },
                              [this] {
                                  EffectsManager.pointAtObjectInView(group->add<Shape>({1, 1}), *group);
                              }};
    for (const Action& point : earlier) {
        point();
        EffectsManager.performPointing(*group, {2, 2});
        game.advance(5000);
        EXPECT_EQ(game.get("pointer").position(), Point(2, 2));
    }
}

TEST_F(Effect, AllEndWithTheirGroupAndTouchComesBack)
{
    EffectsManager.reveal(*group, {});
    EffectsManager.sparkle(*group, 1000, {}, 5);
    EffectsManager.performPointing(*group, {});
    EffectsManager.pointAtWithDelay(*group, {}, 500);
    EffectsManager.rewardEffect({}, *group);
    EffectsManager.smokeEffect({}, *group);
    EffectsManager.showFireworkEffect({});
    game.advance(100);
    group.remove();
    game.advance(3000);
    // Both calls come when the pointer has gone with its group, and must cope with that.
    EffectsManager.bringPointToFront();
    EffectsManager.removePoint();
    EXPECT_EQ(stage.topLayer.childCount() + running(), 0);
}

TEST(EffectOnAPlainDevice, ShowsNoParticles)
{
    const TestGame game({.device = {.supportsHighPrecisionShaders = false}});
    EffectsManager.showFireworkEffect({});
    EffectsManager.rewardEffect({}, stage.topLayer);
    EXPECT_FALSE(EffectsManager.smokeEffect({}, stage.topLayer));
    EXPECT_EQ(stage.topLayer.childCount(), 0);
}

TEST_F(Effect, ATutorialsAlertPointsAtItsFirstButtonUntilThatIsPressed)
{
    showSimpleDialog({.title = "a", .text = "b", .buttonText2 = "Cancel", .isTutorial = true});
    game.advance(500);
    const Point place = game.get("pointer").localToContent();
    EXPECT_TRUE(game.get("Done Button").contentBounds().contains(place));
    // Tapping where the pointer stands, and not the button by name, shows that following the
    // pointer really closes the alert.
    game.tapAt(place);
    game.advance(500);
    EXPECT_FALSE(scenes.overlay() || game.shows("pointer"));
}
