#pragma once

#include "scene/Emitter.h"
#include "scene/Group.h"

namespace ParticleDesigner {

// Plays the effect of a file, "Effects/smoke.json". The emitter removes itself when its last particle is gone; until
// then its `emitterParams` may be changed.
Emitter& newEmitter(Group& parent, Point position, const std::string& fileName);

} // namespace ParticleDesigner
