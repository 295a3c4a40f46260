/*
 * Runs particle effects and snow on the game's clock and counts the particles that are alive. The
 * snow is kept by one global manager, so the tests also check that it leaves nothing behind on a
 * group or among the stage's listeners.
 */
#include "tests/TestGame.h"
#include "ui/ParticleDesigner.h"
#include "ui/WeatherEffectsManager.h"

#include <gtest/gtest.h>

namespace {

class Particles : public testing::Test {
protected:
    // Needs the snow as the group's first child; the cast to a reference throws if that is
    // something else.
    int flakes() const { return dynamic_cast<Emitter&>(group.child(0)).particleCount(); }

    TestGame game;
    Group& group = stage.sceneLayer.add<Group>();
};

} // namespace

TEST_F(Particles, AnEffectPlaysAndCleansUpAfterItself)
{
    for (const char* file : {"Effects/fireworks.json", "Effects/rewardEffect.json", "Effects/sendCoinsToCard.json"}) {
        const Ref emitter = ParticleDesigner::newEmitter(group, {}, file);
        game.advance(200);
        EXPECT_GT(emitter->particleCount(), 0) << file;
        EXPECT_TRUE(game.advanceUntil([&] { return !emitter; })) << file;
    }
}

TEST_F(Particles, SnowIsFallingFromTheStartAndCanBeStoppedAndResumed)
{
    WeatherEffectsManager.startSnowEffect(group);
    EXPECT_GT(flakes(), 50);

    // Stopped and paused at once, the flakes hang where they are. Only after resuming can a
    // stopped snowfall run out.
    WeatherEffectsManager.stopEffects();
    WeatherEffectsManager.pauseEffects();
    game.advance(15'000);
    EXPECT_GT(flakes(), 50);

    WeatherEffectsManager.resumeEffects();
    WeatherEffectsManager.stopEffects();
    game.advance(15'000);
    EXPECT_EQ(flakes(), 0);

    WeatherEffectsManager.resumeEffects();
    game.advance(1000);
    EXPECT_GT(flakes(), 0);
    WeatherEffectsManager.removeEffects();
    EXPECT_EQ(group.childCount(), 0);
}

TEST_F(Particles, TheSnowOfAScreenThatHasGoneIsForgotten)
{
    // Counted before the snow starts, so that a listener left behind shows up as a difference.
    const int listeners = stage.enterFrame.listenerCount();
    WeatherEffectsManager.startSnowEffect(group);
    group.removeSelf();
    game.advance(100);
    WeatherEffectsManager.resumeEffects();
    EXPECT_EQ(stage.enterFrame.listenerCount(), listeners);
}

TEST(Snow, ADeviceWithoutFiltersGetsNone)
{
    const TestGame game({.device = {.supportsHighPrecisionShaders = false}});
    WeatherEffectsManager.startSnowEffect(stage.sceneLayer);
    EXPECT_EQ(stage.sceneLayer.childCount(), 0);
}
