/*
 * Starts two layers of snow and keeps references to them, through which later calls pause, resume,
 * stop or remove both.
 */
#include "ui/WeatherEffectsManager.h"

#include "core/Build.h"
#include "scene/Stage.h"
#include "ui/ParticleDesigner.h"

void Weather::startSnowEffect(Group& group)
{
    if (!Build::_isFillterSupport)
        return;
    constexpr double secondsToTheGround = 12;
    for (const char* file : {"Effects/snowFront.json", "Effects/snowBack.json"}) {
        Emitter& snow = ParticleDesigner::newEmitter(group, {stage.width() / 2 - 40, -50}, file);
        // Stopped snow may be resumed.
        snow.onFinished = {};
        // Runs the snow ahead by the time of a whole fall, so that it fills the height from the
        // start.
        snow.warmUp(secondsToTheGround);
        emitters_.emplace_back(snow);
    }
}

void Weather::forEachEmitter(void (Emitter::*operation)())
{
    // References to emitters that are gone have become empty and must go before the loop
    // dereferences them.
    std::erase_if(emitters_, [](const Ref<Emitter>& emitter) { return !emitter; });
    for (const auto& emitter : emitters_)
        ((*emitter).*operation)();
}
