#pragma once

#include "scene/DisplayObject.h"
#include "scene/Easing.h"

#include <memory>
#include <optional>
#include <vector>

// What a transition changes, and how. Times are in milliseconds.
struct Motion {
    int time = 500;
    int delay = 0;

    std::optional<double> x{};
    std::optional<double> y{};
    std::optional<double> width{};
    std::optional<double> height{};
    // Both directions at once.
    std::optional<double> scale{};
    std::optional<double> xScale{};
    std::optional<double> yScale{};
    std::optional<double> rotation{};
    std::optional<double> alpha{};

    Easing easing = Easing::linear;
    // 0 for no end.
    int iterations = 1;
    // Each iteration goes there in the first half of `time` and back in the second.
    bool goesBack = false;
    // For quick movements within one that is slow or has no end, which would otherwise move on the stage's beat only.
    bool isBrisk = false;

    std::string tag{};
    // A further life that it ends with, beside the object's: a screen's `shown`, say.
    const Life* owner = nullptr;

    // For all else that should change: called with the eased share of the way, last with exactly 1.
    std::function<void(double share)> onStep{};
    // One of these two runs, never both. Removing the object cancels.
    Action onComplete{};
    Action onCancel{};
    Action onPause{};
};

// A handle that need not be kept. All its operations are harmless once the transition is over.
class Transition {
public:
    Transition() = default;

    bool isActive() const;
    // Leaves the values where they stand.
    void cancel();
    void pause();
    void resume();

private:
    friend class Transitions;
    struct State;
    explicit Transition(std::weak_ptr<State> state) : state_(std::move(state)) {}

    std::weak_ptr<State> state_;
};

// Start values are taken when the delay is over; end values are set exactly.
class Transitions {
public:
    Transition moveTo(DisplayObject& object, Motion motion);
    // The values are added to the object's.
    Transition moveBy(DisplayObject& object, Motion motion);
    // The object jumps to the values now, and goes back to where it was.
    Transition moveFrom(DisplayObject& object, Motion motion);
    // Fades out during the motion, and is then removed, before `onComplete` runs.
    Transition fadeAway(DisplayObject& object, Motion motion);
    // Fades out to `lowest` and in again, once in each period, until it is cancelled.
    Transition blink(DisplayObject& object, int period, std::string tag = {}, double lowest = 0);

    // A tag names the transitions of all objects. Cancel handlers run at once.
    void cancel(std::string_view tag);
    void cancel(const DisplayObject& object);
    void pause(const DisplayObject& object);

    bool isMoving(const DisplayObject& object) const;
    int transitionCount() const;

protected:
    void runTransitions(double elapsed, bool isOnBeat);
    // Cancels those whose object has been removed or whose owner has ended.
    void cancelOrphans();
    void dropTransitions();

private:
    using Filter = std::function<bool(const Transition::State&)>;

    Transition start(DisplayObject& object, Motion motion, bool isRelative);
    void apply(void (Transition::*operation)(), const Filter& filter);

    std::vector<std::shared_ptr<Transition::State>> running_;
    // While a completion handler runs: how long ago its transition ended. A chained one begins that much earlier.
    double overrun_ = 0;
};
