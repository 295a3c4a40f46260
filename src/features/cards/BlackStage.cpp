/*
 * Runs a black full-screen scene in which a tap and the back key share one action: tapEarly()
 * until allowContinue() is called, goOn() afterwards. Three groups centred on the screen are
 * stacked as light, props and effects. Debris, flying pictures and glows live in the effects group
 * and remove themselves when their movement ends, while the light stays. Hiding the scene clears
 * all of it and closes the way on again.
 */
#include "features/cards/BlackStage.h"

#include "core/BackKey.h"
#include "core/Language.h"
#include "platform/Platform.h"
#include "scene/Image.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Label.h"

namespace {

constexpr Point labelMargin{14, 10};
constexpr Size junkSize{50, 50};
constexpr Size dropSize{0, 40};
constexpr Size glowSize{300, 300};
constexpr Color lightColor = Color::hex(0xffc04a);
constexpr int shineTime = 600;

// A screen's width from the middle, in any direction.
Point farAway()
{
    const double angle = toRadians(dice.real(0, 360));
    // The point lies on a circle around the origin: 90 degrees on a stage 400 wide gives (0, 400).
    // The effects group has its origin in the middle of the screen, so the result serves as a
    // position there.
    return Point{std::cos(angle), std::sin(angle)} * stage.width();
}

} // namespace

BlackStage::BlackStage()
{
    // The flag is read at the moment of the tap, so one action serves the whole visit.
    const Action tap = [this] { mayContinue_ ? goOn() : tapEarly(); };
    add<Shape>(stage.centre(), {.size = Stage::fullScreen, .fill = Color::black(), .id = "background"}).onTap = tap;
    backKey.claim(*this, tap);

    light_ = add<Group>(stage.centre());
    props = add<Group>(stage.centre());
    effects_ = add<Group>(stage.centre());
    // Both can cover the screen, and would otherwise keep taps from the background below. The
    // props are left touchable.
    light_->ignoresTouches = effects_->ignoresTouches = true;
    willHide.connect(life, [this] { clear(); });
}

void BlackStage::clear()
{
    light_->removeChildren();
    props->removeChildren();
    clearEffects();
    // The label is a child of the scene and not of one of the groups, so it has to be removed by
    // itself.
    continueLabel_.remove();
    // Without this the first tap of the next visit would go on at once.
    mayContinue_ = false;
}

void BlackStage::showContinueLabel(int fadeTime)
{
    // A second call keeps the label that is there and doesn't fade it in again.
    if (continueLabel_)
        return;
    continueLabel_ = add<Label>(
        Point{stage.width(), stage.height()} - labelMargin,
        {.text = Language["Tap to continue"], .size = 12, .anchor = Anchor::bottomRight, .id = "continueLabel"});
    if (fadeTime > 0)
        stage.moveFrom(*continueLabel_, {.time = fadeTime, .alpha = 0});
}

void BlackStage::scatterJunk(const Swarm& swarm)
{
    for (int index = 0; index < swarmSize; ++index) {
        auto& junk = effects_->add<Image>(
            {}, {.name = concat("General/GV-junk", dice.between(1, 4), ".png"), .size = junkSize, .id = "junk"});
        // Hidden at first, or the waiting pieces would lie in a heap in the middle. Once it moves,
        // onStep sets six times the share as alpha, so a piece is opaque after a sixth of its
        // flight.
        junk.alpha = 0;
        const Point end = farAway();
        // It leaves the screen about half-way, and must be seen well before that.
        stage.moveTo(junk, {.time = swarm.time,
                            .delay = dice.between(swarm.earliest, swarm.latest),
                            .x = end.x,
                            .y = end.y,
                            .rotation = dice.real(-540, 540),
                            .onStep = [&junk](double share) { junk.alpha = std::min(1.0, 6 * share); },
                            .onComplete = [&junk] { junk.removeSelf(); }});
    }
}

void BlackStage::flyIn(const std::string& picture, const std::function<void(int)>& onArrival)
{
    // Each flight takes 600, and the first picture leaves at 250, before the earliest of the
    // others. It thus lands first, at 850, and the last lands by 2000. The others land in random
    // order, so an index above 0 says nothing about the order of arrival.
    constexpr Swarm swarm{.time = 600, .earliest = 300, .latest = 1400};
    constexpr int firstDelay = 250;
    for (int index = 0; index < swarmSize; ++index) {
        auto& drop = effects_->add<Image>(farAway(), {.name = picture, .size = dropSize, .id = "drop"});
        drop.alpha = 0;
        drop.rotation = dice.real(-240, 240);
        // onArrival is copied, because the flights outlast this call. It must hold a function, as
        // it is called without a check.
        const auto arrive = [&drop, index, onArrival] {
            drop.removeSelf();
            onArrival(index);
        };
        stage.moveTo(drop, {.time = swarm.time,
                            .delay = index == 0 ? firstDelay : dice.between(swarm.earliest, swarm.latest),
                            .x = 0,
                            .y = 0,
                            .rotation = 0,
                            .alpha = 1,
                            .easing = Easing::outSine,
                            .onComplete = arrive});
    }
}

void BlackStage::flash(const Flash& flash)
{
    auto& glow = effects_->add<Group>();
    glow.id = "glow";
    glow.add<RadialGradient>({}, {.size = glowSize * 0.65, .outer = lightColor.withAlpha(0), .innerRadius = 0.2});
    glow.add<Image>({}, {.name = "General/GV-evolve-glow.png", .size = glowSize, .tint = lightColor}).glows = true;
    glow.alpha = 0;
    glow.setScale(0.1);

    const auto end = [&glow, onEnd = flash.onEnd] {
        glow.removeSelf();
        callIfSet(onEnd);
    };
    // The options are copied since they are needed after flash() has returned. The fade starts
    // before onPeak runs; the other way round, an onPeak that clears the effects would leave a
    // removed glow to be moved.
    const auto fade = [&glow, flash, end] {
        stage.moveTo(
            glow, {.time = flash.fadeTime, .rotation = 45, .alpha = 0, .easing = Easing::outQuad, .onComplete = end});
        callIfSet(flash.onPeak);
    };
    // At scale 4 the picture of 300 points measures 1200. With no delay, a growTime of 400 and a
    // fadeTime of 900, onPeak comes at 400 and onEnd at 1300.
    stage.moveTo(
        glow,
        {.time = flash.growTime, .delay = flash.delay, .scale = 4, .rotation = 25, .alpha = 1, .onComplete = fade});
}

void BlackStage::shine(Color color)
{
    // There is one light at a time, so a later call with another colour changes nothing until the
    // stage is cleared.
    if (light_->childCount() > 0)
        return;
    auto& light = light_->add<Group>();
    light.add<Sunbeam>({}, {.radius = 0.6 * stage.width(), .color = color.withAlpha(0.7)});
    light.add<RadialGradient>(
        {}, {.size = {460, 460}, .inner = lightColor, .outer = color.withAlpha(0), .innerRadius = 0.1});
    stage.moveFrom(light, {.time = shineTime, .scale = 0.4, .alpha = 0, .easing = Easing::outCubic});
}
