/*
 * Runs a particle effect from parameters read from a JSON file. `start` hooks the emitter to the
 * stage's frames; each step goes to `advance`, which ages and moves the particles, drops the
 * expired ones and adds those that are due. `paint` derives size, alpha and rotation from a
 * particle's age, so these are not stored as they change. Emission ends by `stop` or by the
 * duration, and `onFinished` follows once no particle is left.
 */
#include "scene/Emitter.h"

#include "base/Files.h"
#include "base/Log.h"
#include "platform/Platform.h"
#include "scene/Painter.h"
#include "scene/Pictures.h"
#include "scene/Stage.h"

namespace {

constexpr double frameSeconds = Stage::frameTime / 1000;

Point pointOf(const EmitterParams::Pair& pair)
{
    // A range that is missing or has a single number counts as 0 to 0.
    return pair.size() < 2 ? Point{} : Point{pair[0], pair[1]};
}

double pickWithin(const EmitterParams::Pair& range)
{
    return dice.real(pointOf(range).x, pointOf(range).y);
}

} // namespace

EmitterParams EmitterParams::load(const std::string& name)
{
    EmitterParams params;
    if (!readJsonFile(platform.folders.art + name).into(params))
        log("Missing particle effect", name);
    return params;
}

void EmitterParams::fields(Fields& f)
{
    f("picture", picture);
    f("max", max);
    f("rate", rate);
    f("duration", duration);
    f("life", life);
    f("area", area);
    f("angle", angle);
    f("speed", speed);
    f("gravity", gravity);
    f("spin", spin);
    f("startSize", startSize);
    f("endSize", endSize);
    f("startColours", startColours);
    f("endAlpha", endAlpha);
    f("glow", glow);
}

Emitter::Emitter(EmitterParams params)
    : emitterParams(std::move(params)), picture_(&pictures.find(emitterParams.picture))
{}

void Emitter::start()
{
    // The age restarts only if emission had ended, so a paused burst goes on with the time it has
    // left.
    if (!std::exchange(isEmitting_, true))
        age_ = 0;
    // Renewing drops the connection of an earlier `start`; otherwise two would advance the
    // particles twice a frame.
    running_.renew();
    stage.enterFrame.connect(running_, [this] {
        // Endless effects move only on the stage's beat, with two frames' time in each step.
        // Bursts move every frame.
        const bool isBurst = emitterParams.duration >= 0;
        if (isShowing() && (isBurst || stage.isOnBeat()))
            advance(isBurst ? frameSeconds : 2 * frameSeconds);
        if (!isEmitting_ && particles_.empty()) {
            // Disconnecting comes before the callback, so a handler that calls `start` again keeps
            // its new connection.
            pause();
            callIfSet(onFinished);
        }
    });
}

// Needs `start` first, as `advance` makes no particles unless emitting. Small steps spread the
// births over the time. The span is rounded up to whole steps: 0.25 seconds takes three, 0.3 in
// all.
void Emitter::warmUp(double seconds)
{
    constexpr double step = 0.1;
    for (; seconds > 0; seconds -= step)
        advance(step);
}

void Emitter::paint(Painter& painter) const
{
    for (const Particle& particle : particles_) {
        // Stays below 1, since `advance` erases a particle that reaches its lifetime. The lifetime
        // is at least one frame, so the division is sound.
        const double share = particle.age / particle.lifeTime;
        const double size = std::lerp(particle.startSize, particle.endSize, share);
        const Color color = particle.color.withAlpha(std::lerp(particle.color.a, emitterParams.endAlpha, share));
        painter.add(Rect::around({}, {size, size}),
                    PictureDraw{.picture = picture_, .tint = color, .glows = emitterParams.glow},
                    Matrix::placing(particle.position, particle.spin * particle.age));
    }
}

void Emitter::advance(double seconds)
{
    for (Particle& particle : particles_) {
        particle.age += seconds;
        particle.velocity = particle.velocity + pointOf(emitterParams.gravity) * seconds;
        particle.position = particle.position + particle.velocity * seconds;
    }
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.lifeTime; });

    if (!isEmitting_)
        return;
    // The fraction carries over: a rate of 25 over 0.1 seconds owes 2.5, makes two and keeps 0.5.
    // What falls due while `max` is reached is dropped, not made up for later.
    for (owed_ += emitterParams.rate * seconds; owed_ >= 1; --owed_)
        if (particleCount() < emitterParams.max)
            particles_.push_back(newParticle());
    age_ += seconds;
    // A negative duration never ends. With 0, emission lasts for a single step.
    isEmitting_ = emitterParams.duration < 0 || age_ < emitterParams.duration;
}

Emitter::Particle Emitter::newParticle() const
{
    const EmitterParams& params = emitterParams;
    const Point area = pointOf(params.area);
    const double angle = toRadians(pickWithin(params.angle));
    Color color = Color::white();
    // A colour without exactly four parts leaves the particle white.
    if (!params.startColours.empty())
        if (const auto& parts = dice.pick(params.startColours); parts.size() == 4)
            color = {parts[0], parts[1], parts[2], parts[3]};
    // The area is centred on the emitter's origin, so 100 wide means from -50 to 50.
    return {.position = {area.x * dice.real(-0.5, 0.5), area.y * dice.real(-0.5, 0.5)},
            .velocity = Point{std::cos(angle), std::sin(angle)} * pickWithin(params.speed),
            .spin = pickWithin(params.spin),
            .startSize = pickWithin(params.startSize),
            .endSize = pickWithin(params.endSize),
            .color = color,
            .lifeTime = std::max(pickWithin(params.life), frameSeconds)};
}
