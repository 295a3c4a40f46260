/*
 * Moves a long content group behind a fixed window and keeps one number, `offset_`, for how far.
 * Each change of it goes through `setOffset`, which places the content and brings the scroll bar,
 * the fading and the listeners up to date. For a drag, `beginDrag` connects `moveFrame` to the
 * frames and `handle` follows the finger; once that lifts, the same `moveFrame` carries on as
 * fling and bounce. Drags, `scrollTo` and the wheel all go through `stop` first, so that one
 * motion at a time drives the offset.
 */
#include "scene/ScrollView.h"

#include "scene/Shape.h"
#include "scene/Stage.h"

namespace {

// The shares of the speed that are left after a frame, within the content and beyond its ends.
constexpr double glide = 0.95;
constexpr double glideBeyondEnd = 0.55;
// The share of the way back to an end that is gone in a frame.
constexpr double springBack = 0.2;
// Beyond an end the content follows the finger only by this share.
constexpr double stretch = 0.4;
// In points a frame.
constexpr double standstill = 0.1;
constexpr double tooFastToAim = 2;
constexpr double wheelStep = 50;
constexpr double scrollBarWidth = 3;
// The share of its picture that each end's fading takes, and how far from the content's end it is complete.
constexpr double fadingShare = 0.12;
constexpr double fadingReach = 20;

} // namespace

ScrollView::ScrollView(const Options& options) : options_(options)
{
    id = options.id;
    clip = touchArea = Rect::around({}, options.size);
    onTouch = [this](const Touch& touch) { return handle(touch); };
    content.setPosition({options.isReversed ? clip->right() : clip->left(), clip->top()});
    if (options.hasScrollBar) {
        scrollBar_ = add<Shape>({}, {.radius = scrollBarWidth / 2, .fill = Color::black(0.4)});
        scrollBar_->alpha = 0;
    }
}

double ScrollView::maxOffset() const
{
    // The far end is the larger of both corners, as `along` turns the sign in a reversed view: a
    // box from x = -500 to 0 gives 500 and 0, so 500.
    const auto contentLength = [this] {
        const Rect box = content.localBounds();
        return std::max(along({box.left(), box.top()}), along({box.right(), box.bottom()}));
    };
    return std::max(0.0, (length_ ? *length_ : contentLength()) + options_.endMargin - windowLength());
}

void ScrollView::setScrollLength(double length)
{
    length_ = length;
    showFading();
    // Not during a drag, which `scrollTo` would end. There `moveFrame` springs back after the
    // release.
    if (!finger_ && offset_ > maxOffset())
        scrollTo(maxOffset());
}

void ScrollView::scrollTo(double offset, int time, Action onComplete)
{
    stop();
    // Further moves of a finger that is still down now do nothing, as `handle` finds no `finger_`.
    finger_.reset();
    const double target = std::clamp(offset, 0.0, maxOffset());
    if (time <= 0) {
        setOffset(target);
        callIfSet(onComplete);
        return;
    }
    stage.moveTo(content,
                 {.time = time,
                  .easing = Easing::outCubic,
                  .owner = &motion_,
                  .onStep = [this, from = offset_, target](double share) { setOffset(std::lerp(from, target, share)); },
                  .onComplete = std::move(onComplete)});
}

void ScrollView::fadeAtEnds()
{
    fadesAtEnds_ = true;
    showFading();
}

bool ScrollView::catchFling()
{
    // `scrollTo` leaves the speed at 0, so its movement is neither caught here nor counted as
    // fast.
    return std::abs(std::exchange(speed_, 0)) > tooFastToAim;
}

bool ScrollView::wantsDrag(const Touch& touch) const
{
    const Point way = contentToLocal(touch.position) - contentToLocal(touch.start);
    const double distance = std::abs(along(way));
    // More than half of the way must lie along the axis, which means within 60 degrees of it.
    return !isLocked && distance > Input::dragDistance && distance > way.length() / 2;
}

void ScrollView::beginDrag(const Touch& touch)
{
    stop();
    finger_ = fingerAt(touch.position);
    // Without this the first frame would take the distance since the last drag for speed.
    offsetLastFrame_ = offset_;
    stage.enterFrame.connect(motion_, [this] { moveFrame(); });
}

void ScrollView::turnWheel(double steps)
{
    if (isLocked || finger_)
        return;
    // Steps add up from the target, not from where the view is by now: two quick ones from 0 lead
    // to 100.
    const double target = std::clamp(wheelTarget_.value_or(offset_) + steps * wheelStep, 0.0, maxOffset());
    scrollTo(target, 200, [this] { wheelTarget_.reset(); });
    // Only now, because `scrollTo` clears it by way of `stop`.
    wheelTarget_ = target;
}

Point ScrollView::placeAt(double distance) const
{
    if (options_.axis == Axis::Vertical)
        return {clip->width / 2, distance};
    return {options_.isReversed ? -distance : distance, clip->height / 2};
}

double ScrollView::along(Point way) const
{
    return options_.axis == Axis::Vertical ? way.y : options_.isReversed ? -way.x : way.x;
}

bool ScrollView::handle(const Touch& touch)
{
    if (touch.phase != TouchPhase::Moved) {
        finger_.reset();
    } else if (finger_) {
        const double way = *finger_ - fingerAt(touch.position);
        *finger_ -= way;
        const double within = std::clamp(offset_ + way, 0.0, maxOffset());
        // At offset 95 of 100, a way of 10 would end beyond the content, so it counts as 4 and
        // leads to 99. Without bouncing it stops at 100.
        setOffset(within == offset_ + way || !options_.bounces ? within : offset_ + way * stretch);
    }
    return true;
}

void ScrollView::stop()
{
    motion_.renew();
    speed_ = 0;
    wheelTarget_.reset();
}

void ScrollView::moveFrame()
{
    if (finger_) {
        // Half old speed, half this frame's way, which evens out jerks: from rest, two frames of
        // 10 points give 5, then 7.5.
        speed_ = std::lerp(speed_, offset_ - std::exchange(offsetLastFrame_, offset_), 0.5);
        return;
    }

    double next = offset_ + speed_;
    const double within = std::clamp(next, 0.0, maxOffset());
    speed_ *= within == next ? glide : glideBeyondEnd;
    // With 100 as the end, offset 100 and speed 20 lead to 120, and the spring takes that back to
    // 116.
    next = options_.bounces ? std::lerp(next, within, springBack) : within;
    if (std::abs(speed_) < standstill && std::abs(next - within) < standstill) {
        next = within;
        stop();
    }
    setOffset(next);
}

void ScrollView::setOffset(double offset)
{
    offset_ = offset;
    if (options_.axis == Axis::Vertical)
        content.y = clip->top() - offset;
    else
        content.x = options_.isReversed ? clip->right() + offset : clip->left() - offset;
    showScrollBar();
    showFading();
    didScroll();
    callIfSet(onScroll, offset);
}

void ScrollView::showScrollBar()
{
    if (!scrollBar_ || maxOffset() <= 0)
        return;
    const double window = windowLength();
    const double length = std::max(16.0, window * window / (window + maxOffset()));
    // The window's centre is 0. A window of 300 with 600 to scroll has a bar of 100, whose middle
    // goes from -100 to 100.
    const double middle = (window - length) * (std::clamp(offset_ / maxOffset(), 0.0, 1.0) - 0.5);
    if (options_.axis == Axis::Vertical) {
        scrollBar_->setSize({scrollBarWidth, length});
        scrollBar_->setPosition({(clip->right() - scrollBarWidth) * (stage.isRightToLeft ? -1 : 1), middle});
    } else {
        scrollBar_->setSize({length, scrollBarWidth});
        scrollBar_->setPosition({along({middle, 0}), clip->bottom() - scrollBarWidth});
    }
    // A fade-out from the move before would otherwise go on dimming the bar.
    stage.cancel(*scrollBar_);
    scrollBar_->alpha = 1;
    stage.moveTo(*scrollBar_, {.time = 300, .delay = 600, .alpha = 0});
}

// The mask's picture fades at both ends. Where the content comes to an end, that part of it lies beyond the window.
void ScrollView::showFading()
{
    if (!fadesAtEnds_)
        return;
    const double atStart = std::clamp(offset_ / fadingReach, 0.0, 1.0);
    const double atEnd = std::clamp((maxOffset() - offset_) / fadingReach, 0.0, 1.0);
    if (atStart + atEnd <= 0)
        return mask.reset();
    // A little more than the window, whose last pixels it must cover.
    const double length = (windowLength() + 2) / (1 - fadingShare * (2 - atStart - atEnd));
    // At the content's start, `atStart` is 0 and `atEnd` 1: a window of 262 gets a picture of 264
    // / 0.88 = 300, shifted by -18. Its first 36 points, the fading ones, then lie outside.
    const double shift = length * fadingShare * (atStart - atEnd) / 2;
    if (options_.axis == Axis::Vertical)
        setMask("General/fade-down.png", {0, shift}, {clip->width + 2, length});
    else
        setMask("General/fade-across.png", {options_.isReversed ? -shift : shift, 0}, {length, clip->height + 2});
}
