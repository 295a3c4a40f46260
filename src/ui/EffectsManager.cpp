/*
 * Starts short-lived visual effects as images, shapes and emitters added to a group or to the
 * stage's top layer, and lets timed motions carry them. Dust and sparks share `flare`, which
 * removes each image when its motion ends or is cancelled. The touch blocker and the tutorial's
 * finger are different: one of each is held in a member, and a new one replaces the old. Timers
 * hang on a group's life where the effect belongs to that group, and on the manager's own lives
 * where a newer call must displace an older one.
 */
#include "ui/EffectsManager.h"

#include "base/Log.h"
#include "core/BackKey.h"
#include "core/Build.h"
#include "platform/Platform.h"
#include "scene/Image.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Exhibits.h"
#include "ui/ParticleDesigner.h"

namespace {

constexpr int revealSoundDelay = 200;
constexpr int revealBlockTime = 1500;
constexpr int flareTime = 150;
constexpr int pointerDelay = 10;
constexpr int pressPeriod = 2000;

// Goes by way of content coordinates, so the object and the group needn't share a parent.
Point placeIn(const Group& group, const DisplayObject& object)
{
    return group.contentToLocal(object.localToContent());
}

// Out of nothing to full strength, then `fade`, then gone.
void flare(Image& image, int delay, double scale, Motion fade)
{
    image.alpha = 0;
    image.ignoresTouches = true;
    const auto remove = [&image] { image.removeSelf(); };
    fade.alpha = 0;
    // Cancelling removes the image too, or a motion cut short would leave it standing half faded.
    fade.onComplete = fade.onCancel = remove;
    stage.moveTo(image, {.time = flareTime,
                         .delay = delay,
                         .scale = scale,
                         .alpha = 1,
                         .onComplete = [&image, fade] { stage.moveTo(image, fade); },
                         .onCancel = remove});
}

void addCloud(Group& group, Point place)
{
    // Grows from 0.6 to full size in the flare, then drifts up to 20 units each way while it
    // fades. At 150 + 2000 ms the dust outlasts the block on touches, which ends after about 1600.
    auto& cloud = group.add<Image>(
        place, {.name = "General/GV-DirtCloud" + std::to_string(dice.between(1, 4)) + ".png", .id = "cloud"});
    cloud.setScale(0.6);
    const Point end = place + Point{dice.between(-20, 20), dice.between(-20, 20)};
    flare(cloud, 0, 1, {.time = 2000, .x = end.x, .y = end.y, .easing = Easing::inSine});
}

Ref<Emitter> startParticles(const std::string& name, Point point, Group& group)
{
    if (!Build::_isFillterSupport)
        return {};
    return ParticleDesigner::newEmitter(group, point, name);
}

} // namespace

void Effects::disableTouch()
{
    // Calls don't nest: a second one replaces the blocker, and a single `enableTouch` undoes them
    // both.
    blocker_.remove();
    blocker_ = stage.topLayer.add<Shape>(stage.centre(),
                                         {.size = Stage::fullScreen, .fill = Color::black(0.1), .id = "touchBlocker"});
    blocker_->alpha = 0.1;
    blocker_->blockTouches();
    backKey.claim(*blocker_);
}

void Effects::enableTouch()
{
    // The blocker stays in place until its fade of 100 ms is over. Without a blocker this does
    // nothing.
    if (blocker_)
        stage.moveTo(*blocker_, {.time = 100, .alpha = 0, .onComplete = [this] { blocker_.remove(); }});
}

void Effects::reveal(Group& group, Point point)
{
    // Not the group's timer: touch must come back even if the group goes.
    disableTouch();
    // Drops the timer of an earlier reveal, which would otherwise lift the new blocker too soon.
    // With reveals at 0 and 1000 ms, touch starts to come back at 2500, not at 1500.
    revealing_.renew();
    stage.after(revealing_, revealBlockTime, [this] { enableTouch(); });

    stage.after(group.life, revealSoundDelay, [] { AudioManager.playEffect("Audio/GV-reveal.wav"); });
    // Four pairs, the middle ones further apart, so that the heap is round.
    for (const Point right : {Point{10, -40}, {28, -20}, {28, 0}, {12, 20}}) {
        // Each offset is used twice, mirrored about the point: {28, -20} puts clouds 28 to the
        // left and 28 to the right, both 20 above it.
        addCloud(group, point + Point{-right.x, right.y});
        addCloud(group, point + right);
    }
}

void Effects::revealObjectInView(const DisplayObject& object, Group& group)
{
    reveal(group, placeIn(group, object));
}

// One period has three parts and a rest. Up to 1000 ms the object leans to `degrees`, up to 1400
// it swings between plus and minus `degrees`, and up to 2400 it returns to upright, where it stays
// until the period ends. A period below `wobbleTime` starts again before the object has settled.
void Effects::wobble(DisplayObject& object, double degrees, int period, const Life& owner) const
{
    const auto step = [&object, degrees, period](double share) {
        constexpr double leanTime = 1000;
        // Half a swing. The 400 ms of shivering hold eight halves, so the cosine is 1 at both ends
        // and the angle joins the lean and the settling without a jump. Other times must keep an
        // even number of halves.
        constexpr double swingTime = 50;
        const double time = share * period;
        const double settling = (time - (wobbleTime - leanTime)) / leanTime;
        if (time < leanTime)
            object.rotation = degrees * ease(Easing::inQuint, time / leanTime);
        else if (settling < 0)
            object.rotation = degrees * std::cos(std::numbers::pi * (time - leanTime) / swingTime);
        else
            object.rotation = degrees * (1 - ease(Easing::outQuint, std::min(settling, 1.0)));
    };
    // Stopped midway, the object would otherwise stay crooked.
    const auto straighten = [&object] { object.rotation = 0; };
    stage.moveTo(
        object,
        {.time = period, .iterations = 0, .isBrisk = true, .owner = &owner, .onStep = step, .onCancel = straighten});
}

// Sets absolute scales, so it suits an object whose own scale is 1.
void Effects::pulse(DisplayObject& object, const Life& owner) const
{
    struct Beat {
        int time;
        double xScale;
        double yScale;
    };
    // Each beat is a duration and the scales reached at its end. The durations must add up to
    // `period`, and the last beat is also where the first one starts, which makes the loop
    // seamless.
    static constexpr Beat beats[] = {{600, 1.1, 1.02}, {300, 0.98, 0.9}, {300, 1, 1}};
    constexpr int period = 1200;
    const auto step = [&object](double share) {
        // Counts down through the beats. A share of 0.625 gives 750 ms: 600 go to the first beat,
        // and the other 150 are half of the second, so xScale is halfway from 1.1 to 0.98, which
        // is 1.04.
        double time = share * period;
        Beat from = std::end(beats)[-1];
        for (const Beat& beat : beats) {
            if (time <= beat.time) {
                object.xScale = std::lerp(from.xScale, beat.xScale, time / beat.time);
                object.yScale = std::lerp(from.yScale, beat.yScale, time / beat.time);
                return;
            }
            time -= beat.time;
            from = beat;
        }
    };
    stage.moveTo(object, {.time = period, .iterations = 0, .owner = &owner, .onStep = step});
}

void Effects::sparkle(Group& group, int maxDelay, const Rect& area, int count, Spark spark) const
{
    const char* name = spark == Spark::light ? "General/GV-spark.png" : "General/GV-spark-dark.png";
    for (int made = 0; made < count; ++made) {
        const Point place{dice.real(area.left(), area.right()), dice.real(area.top(), area.bottom())};
        const double scale = dice.real(0.6, 1.2);
        auto& image = group.add<Image>(place, {.name = name, .size = {32, 32}, .id = "spark"});
        image.setScale(scale);
        // A spark of scale 1 swells to 1.2 and then shrinks to 0.9 as it fades, 850 ms in all
        // after its delay.
        flare(image, dice.between(0, maxDelay), scale + 0.2, {.time = 700, .scale = scale - 0.1});
    }
}

void Effects::pointAt(Group& group, Point point)
{
    pointAtWithDelay(group, point, pointerDelay);
}

void Effects::pointAtObjectInView(const DisplayObject& object, Group& group)
{
    pointAtWithDelay(group, placeIn(group, object), pointerDelay, object.contentBounds().size());
}

void Effects::pointAtWithDelay(Group& group, Point point, int delay, Size target)
{
    // Returns before the renewal, so a finger that is already waiting still comes.
    if (delay <= 0)
        return;
    awaited_.renew();
    // Two things can stop the finger: the end of the group stops the timer, and a later renewal of
    // `awaited_` disarms the callback.
    stage.after(group.life, delay, awaited_.guard([=, this, &group] { performPointing(group, point, target); }));
}

void Effects::performPointing(Group& group, Point point, Size target)
{
    log3("pointing at something");
    // Also for direct calls: a finger still waiting would otherwise replace this one a moment
    // later.
    awaited_.renew();
    removePoint();
    pointer_ = group.add<Group>(point);
    pointer_->id = "pointer";
    pointer_->ignoresTouches = true;
    // An invisible shape of the target's size stands in for the target among the exhibits, and
    // goes when the pointer is removed.
    exhibits.add(pointer_->add<Shape>({}, {.size = target, .fill = Color::clear()}));

    auto& ring = pointer_->add<Image>({}, {.name = "General/GV-touch.png", .size = {50, 52}});
    auto& finger =
        pointer_->add<Image>({}, {.name = "General/GV-finger.png", .size = {50, 42}, .anchor = Anchor::topLeft});
    ring.alpha = 0;
    // Finger and ring share time and easing, so the ring is at its brightest when the finger is at
    // its smallest.
    constexpr auto easing = Easing::inOutBack;
    stage.moveTo(finger, {.time = pressPeriod, .scale = 0.7, .easing = easing, .iterations = 0, .goesBack = true});
    stage.moveTo(ring, {.time = pressPeriod, .alpha = 1, .easing = easing, .iterations = 0, .goesBack = true});
}

void Effects::bringPointToFront() const
{
    if (pointer_)
        pointer_->toFront();
}

void Effects::showFireworkEffect(Point point) const
{
    startParticles("Effects/fireworks.json", point, stage.topLayer);
}

void Effects::rewardEffect(Point point, Group& group) const
{
    startParticles("Effects/rewardEffect.json", point, group);
}

Ref<Emitter> Effects::smokeEffect(Point point, Group& group) const
{
    return startParticles("Effects/smoke.json", point, group);
}
