#include "scene/Timers.h"

#include <limits>

struct Timer::State {
    const Timers& clock;
    Life::Watch owner;
    Action action;
    double period;
    double due;
    // 0 for no end.
    int runsLeft;
    std::optional<double> leftWhenPaused{};
};

bool Timer::isActive() const
{
    const auto state = state_.lock();
    return state && state->owner.isAlive();
}

void Timer::cancel()
{
    if (const auto state = state_.lock())
        state->owner = {};
}

void Timer::pause()
{
    if (const auto state = state_.lock(); state && !state->leftWhenPaused)
        state->leftWhenPaused = state->due - state->clock.now();
}

void Timer::resume()
{
    if (const auto state = state_.lock(); state && state->leftWhenPaused)
        state->due = state->clock.now() + *std::exchange(state->leftWhenPaused, std::nullopt);
}

Timer Timers::every(const Life& owner, double period, Action action, int count)
{
    // Time must pass, or a timer that starts itself again would hold the frame for ever.
    period = std::max(period, 1.0);
    timers_.push_back(std::make_shared<Timer::State>(
        Timer::State{*this, owner.watch(), std::move(action), period, now_ + period, count}));
    return Timer(timers_.back());
}

int Timers::timerCount() const
{
    return int(std::ranges::count_if(timers_, [](const auto& timer) { return timer->owner.isAlive(); }));
}

void Timers::runTimers(double elapsed)
{
    // Sixty frames must make a second, however they round.
    constexpr double tolerance = 1e-4;
    const double end = now_ + elapsed;
    while (true) {
        std::shared_ptr<Timer::State> next;
        for (const auto& timer : timers_)
            if (timer->due <= end + tolerance && !timer->leftWhenPaused && timer->owner.isAlive())
                if (!next || timer->due < next->due)
                    next = timer;
        if (!next)
            break;
        now_ = std::clamp(next->due, now_, end);
        next->due += next->period;
        if (next->runsLeft > 0 && --next->runsLeft == 0)
            next->owner = {};
        shield(next->action);
    }
    now_ = end;

    // What an action holds may start a timer as it is let go of, so that happens after the list is in order again.
    const auto ended = std::ranges::stable_partition(timers_, [](const auto& timer) { return timer->owner.isAlive(); });
    const std::vector spent(std::make_move_iterator(ended.begin()), std::make_move_iterator(ended.end()));
    timers_.erase(ended.begin(), ended.end());
}

void Timers::dropTimers()
{
    std::exchange(timers_, {});
}
