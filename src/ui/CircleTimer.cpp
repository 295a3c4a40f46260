/*
 * Draws either a coin with a number that flips or a pie slice that sweeps, both from transitions
 * and timers on the stage. The coin either counts by itself, through `tick` once a second, or is
 * turned from outside without a timer. Each start builds its group anew, and what was bound to the
 * life of the old one ends with it.
 */
#include "ui/CircleTimer.h"

#include "core/Language.h"
#include "scene/Stage.h"
#include "ui/Theme.h"

namespace {

constexpr int largestCounter = 200;
constexpr int halfFlipTime = 100;

constexpr Size pieSize{34, 34};
constexpr int zoomTime = 300;
constexpr double zoomScale = 1.3;

} // namespace

CircleTimer::CircleTimer(const Options& options)
    : BaseView(options.id), counter(options.counter), nextRoundFunction(options.nextRoundFunction)
{}

void CircleTimer::addCoin()
{
    coin_.remove();
    coin_ = add<Group>();
    coin_->add<Image>({}, {.name = "Buildings/GV-listellipse-views.png", .size = {35, 35}});
    number_ = coin_->add<Text>({}, {.size = 20, .font = Theme::textStyle(3).font, .color = Theme::ink, .maxWidth = 23});
    showCounter();
}

void CircleTimer::turnCoinTo(int seconds)
{
    // An unchanged number causes no flip, and the first one appears without any.
    const bool isNew = std::exchange(counter, seconds) != seconds;
    if (!coin_)
        addCoin();
    else if (isNew)
        turnCoin();
}

void CircleTimer::startCoinTimer()
{
    // Comes first, because the ticks belong to the new coin's life. The old coin takes its own
    // ticks along, so a second start doesn't count twice as fast.
    addCoin();
    state_ = State::Running;
    ticks_ = stage.every(coin_->life, 1000, [this] { tick(); });
    if (counter < 1)
        stopCoinTimer(true);
}

void CircleTimer::stopCoinTimer(bool callsNextRound)
{
    ticks_.cancel();
    state_ = State::Ended;
    // Called last, so that a handler that starts the coin again isn't undone by the lines above.
    if (callsNextRound)
        callIfSet(nextRoundFunction);
}

void CircleTimer::pauseCoinTimer()
{
    if (state_ != State::Running)
        return;
    state_ = State::Paused;
    ticks_.pause();
}

void CircleTimer::resumeCoinTimer()
{
    if (state_ != State::Paused)
        return;
    state_ = State::Running;
    ticks_.resume();
}

void CircleTimer::tick()
{
    --counter;
    turnCoin();
    if (counter < 1)
        stopCoinTimer(true);
}

void CircleTimer::turnCoin()
{
    // The number changes while the coin is edge-on, and is read only then, so a counter changed
    // during the first half is already shown.
    const auto turnUp = [this] {
        showCounter();
        stage.moveTo(*coin_, {.time = halfFlipTime, .xScale = 1});
    };
    stage.moveTo(*coin_, {.time = halfFlipTime, .xScale = 0, .onComplete = turnUp});
}

void CircleTimer::showCounter()
{
    // The cap is written back, so a counter of 500 goes on from 200. A negative one is kept but
    // shown as 0.
    counter = std::min(counter, largestCounter);
    number_->setText(Language.adjustNumber(std::max(counter, 0)));
}

void CircleTimer::startPieTimer(double fraction, Pace pace, const std::string& tag)
{
    showPie(pace == Pace::Animated ? 0 : fraction);
    if (pace == Pace::Animated)
        sweepPie(fraction, tag);
}

void CircleTimer::resetPieTimer(double fraction, const std::string& tag)
{
    showPie(fraction);
    sweepPie(0, tag);
}

void CircleTimer::showPie(double fraction)
{
    pie_.remove();
    pie_ = add<Group>();
    pie_->add<Image>({}, {.name = "Quest/Node1-2.png", .size = pieSize});
    slice_ = pie_->add<Image>({}, {.name = "Quest/Node1-1.png", .size = pieSize, .id = id + ".slice"});
    slice_->wipe = fraction;
}

void CircleTimer::sweepPie(double to, const std::string& tag)
{
    // showPie must have run before, as it makes the slice and sets where the sweep begins.
    const double from = slice_->wipe;
    // A long way gathers speed first; a short one only runs out.
    const double way = std::abs(to - from);
    const bool isLong = way > 0.5;
    // A full turn takes 1500 ms, three quarters take 1000, and just over half about 500. Short
    // ways take 1000 whatever their length.
    const int time = isLong ? int(std::lround(500 + 1000 * (2 * way - 1))) : 1000;

    // The last transition waits through the other two, so its onCancel alone can undo the zoom
    // whenever the tag is cancelled. The slice keeps its share.
    const auto zoomOut = [this] { pie_->setScale(1); };
    stage.moveTo(*pie_, {.time = zoomTime, .scale = zoomScale, .easing = Easing::outSine, .tag = tag});
    // `wipe` is not among the properties that a Motion can name, so onStep moves it. This begins
    // when the zoom is done.
    stage.moveTo(*pie_, {.time = time,
                         .delay = zoomTime,
                         .easing = isLong ? Easing::inOutCubic : Easing::outCirc,
                         .tag = tag,
                         .onStep = [=, this](double share) { slice_->wipe = std::lerp(from, to, share); }});
    stage.moveTo(*pie_, {.time = zoomTime,
                         .delay = zoomTime + time,
                         .scale = 1,
                         .easing = Easing::inSine,
                         .tag = tag,
                         .onCancel = zoomOut});
}
