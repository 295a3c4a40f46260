/*
 * Shows the time left until a time of the server. addTimer ties click to the game's clock through
 * counting_; each click refreshes the text, and the first one past the end cuts that tie and calls
 * onEnded. The button reacts to this by dropping its badge and, if asked to, itself.
 */
#include "ui/ZNTimerIndicator.h"

#include "core/ClockEvents.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "core/Toolbox.h"
#include "scene/Shape.h"

ZNTimerIndicator::ZNTimerIndicator(const Options& options)
    : BaseView(options.id), endText_(options.endText), stopsAtZero_(options.stopsAtZero)
{
    if (options.imageName.empty())
        add<Shape>({}, {.size = options.size, .radius = options.size.height / 2, .fill = Theme::ink});
    else
        add<Image>({}, {.name = options.imageName, .size = options.size});
    timerLabel_ = add<Text>({}, {.size = Theme::buttonBadgeFontSize * options.size.height / Options{}.size.height,
                                 .font = Theme::textStyle(5).font,
                                 .color = Theme::buttonBadgeFontColor,
                                 .maxWidth = options.size.width - 6,
                                 .isLeftToRight = true});
    isVisible = false;
    if (options.endTime)
        addTimer(*options.endTime);
}

Seconds ZNTimerIndicator::rem() const
{
    return secondsLeft(endTime_);
}

void ZNTimerIndicator::addTimer(Seconds endTime)
{
    endTime_ = endTime;
    // Without this a second call would leave the earlier connection ticking beside the new one.
    counting_.renew();
    clickEvent.connect(counting_, [this] { click(); });
    showTime();
}

void ZNTimerIndicator::removeListener()
{
    counting_.renew();
    isVisible = false;
}

void ZNTimerIndicator::click()
{
    showTime();
    // At exactly 0 the count still stands; the end comes with a tick after it. stopsAtZero changes
    // the text alone and doesn't hold this back.
    if (rem() >= 0)
        return;
    // Cut before the callback, which may start a new timer with addTimer; cutting afterwards would
    // stop that one.
    counting_.renew();
    callIfSet(onEnded);
}

void ZNTimerIndicator::showTime()
{
    // With stopsAtZero a past end is replaced by the present, so the remaining time stays at 0.
    const Toolbox::RemainingTime time =
        Toolbox::remainTimeFromNow(stopsAtZero_ ? std::max(endTime_, serverNow()) : endTime_);
    isVisible = time.remaining >= 0 || !endText_.empty();
    if (time.remaining >= 0)
        timerLabel_->setText(Language.adjustNumber(concat(time.hours, " : ", time.minutes, " : ", time.seconds)));
    else if (isVisible)
        timerLabel_->setText(Language[endText_]);
}

ZNTimeIndicatorButton::ZNTimeIndicatorButton(const Options& options) : ZNButtonView(options.button)
{
    timerGroup = add<ZNTimerIndicator>(
        options.countdownPosition.value_or(Point{0, localBounds().bottom()}),
        {.endTime = options.endTime, .endText = {}, .imageName = options.countdownImageName, .id = id + ".countdown"});
    // `removable` is copied because `options` is gone by the time this runs. Removing the button
    // comes last, after the callbacks that still need it.
    timerGroup->onEnded = [this, removable = options.removable] {
        removeBadge();
        callIfSet(onEnded);
        if (removable)
            removeSelf();
    };
}
