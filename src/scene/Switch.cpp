/*
 * Draws a two-state control from one number, the share, which runs from 0 for off to 1 for on. A
 * tap flips the state through setOn and then reports it; setOn either lets a transition feed
 * showShare step by step or calls it once with the end value.
 */
#include "scene/Switch.h"

#include "scene/Shape.h"
#include "scene/Stage.h"

namespace {

constexpr Size trackSize{42, 22};
constexpr Color ink = Color::hex(0x3b2113);
constexpr Color offColor = Color::hex(0xa8947c);
constexpr Color onColor = Color::hex(0x62bd3a);

} // namespace

Switch::Switch(Options options)
{
    id = options.id;
    touchArea = Rect::around({}, trackSize).grown(5);
    track_ = add<Shape>({}, {.size = trackSize, .radius = trackSize.height / 2, .stroke = ink, .strokeWidth = 1.5});
    knob_ = add<Circle>({}, {.radius = 8, .fill = Color::hex(0xfffdf6), .stroke = ink, .strokeWidth = 1.5});
    onTap = [this, onChange = std::move(options.onChange)] {
        setOn(!isOn_, true);
        callIfSet(onChange, isOn_);
    };
    setOn(options.isOn);
}

void Switch::setOn(bool isOn, bool isAnimated)
{
    isOn_ = isOn;
    stage.cancel(*knob_);
    // Starts from the share reached so far, so a second tap in mid-slide turns the knob round
    // without a jump.
    const auto show = [this, from = share_](double share) { showShare(std::lerp(from, isOn_ ? 1.0 : 0.0, share)); };
    if (isAnimated)
        stage.moveTo(*knob_, {.time = 140, .easing = Easing::outQuad, .onStep = show});
    else
        show(1);
}

void Switch::showShare(double share)
{
    share_ = share;
    track_->fill = offColor.mixed(onColor, share);
    // The knob travels 42 - 22 = 20 in all: share 0 puts it at -10, share 1 at 10, and mirrored
    // when the language reads from the right.
    knob_->x = (share - 0.5) * (trackSize.width - trackSize.height) * (stage.isRightToLeft ? -1 : 1);
}
