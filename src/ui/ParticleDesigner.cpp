/*
 * Starts a particle effect from a file, with its removal arranged beforehand, so nobody need keep
 * the emitter.
 */
#include "ui/ParticleDesigner.h"

Emitter& ParticleDesigner::newEmitter(Group& parent, Point position, const std::string& fileName)
{
    auto& emitter = parent.add<Emitter>(position, EmitterParams::load(fileName));
    emitter.onFinished = [&emitter] { emitter.removeSelf(); };
    emitter.start();
    return emitter;
}
