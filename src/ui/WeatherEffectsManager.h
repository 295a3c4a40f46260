#pragma once

#include "base/Global.h"
#include "scene/Emitter.h"

// The snow that falls on the home screen in winter.
class Weather {
public:
    // It is falling already when it is first seen. A device without filters gets none.
    void startSnowEffect(Group& group);

    void pauseEffects() { forEachEmitter(&Emitter::pause); }
    void resumeEffects() { forEachEmitter(&Emitter::start); }
    // The flakes that are under way still come down. Nothing in the game calls it.
    void stopEffects() { forEachEmitter(&Emitter::stop); }
    void removeEffects() { forEachEmitter(&Emitter::removeSelf); }

private:
    void forEachEmitter(void (Emitter::*operation)());

    std::vector<Ref<Emitter>> emitters_;
};

inline Weather& WeatherEffectsManager = globalPlace<Weather>.object;
