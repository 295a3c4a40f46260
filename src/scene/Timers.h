#pragma once

#include "base/Life.h"
#include "base/Signal.h"

#include <memory>
#include <optional>
#include <vector>

// A handle that need not be kept. All its operations are harmless once the timer has run out.
class Timer {
public:
    Timer() = default;

    bool isActive() const;
    void cancel();
    // Keeps the time that was left.
    void pause();
    void resume();

private:
    friend class Timers;
    struct State;
    explicit Timer(std::weak_ptr<State> state) : state_(std::move(state)) {}

    std::weak_ptr<State> state_;
};

// The frame clock and the timers on it. Times are in milliseconds. A timer never fires inside the call that starts it.
class Timers {
public:
    // Since the game began.
    double now() const { return now_; }

    Timer after(const Life& owner, double delay, Action action) { return every(owner, delay, std::move(action), 1); }
    // First after one period; without end if `count` is 0.
    Timer every(const Life& owner, double period, Action action, int count = 0);

    int timerCount() const;

protected:
    // Moves the clock on and runs all that comes due, in order.
    void runTimers(double elapsed);
    void dropTimers();

private:
    double now_ = 0;
    std::vector<std::shared_ptr<Timer::State>> timers_;
};
