/*
 * Moves properties of display objects towards target values as runTransitions passes time on.
 * Every way to begin one ends in `start`, which puts a shared state into `running_` and hands out
 * a weak handle to it. Cancelling or completing only sets `isOver`; the state stays in the list
 * until the end of runTransitions, so whatever walks the list must expect finished ones. Handlers
 * may start or cancel transitions meanwhile, which is why walks that call them work on copies.
 */
#include "scene/Transitions.h"

namespace {

struct Property {
    std::optional<double> Motion::*target;
    double (*get)(const DisplayObject&);
    void (*set)(DisplayObject&, double);
};

template <double DisplayObject::*field>
constexpr Property plain(std::optional<double> Motion::*target)
{
    return {target, [](const DisplayObject& object) { return object.*field; },
            [](DisplayObject& object, double value) { object.*field = value; }};
}

// Each Change points into this table, so it must outlive the transitions. `scale` has no row here:
// spellOutScale has to turn it into two values that have.
constexpr Property properties[] = {
    plain<&DisplayObject::x>(&Motion::x),
    plain<&DisplayObject::y>(&Motion::y),
    plain<&DisplayObject::xScale>(&Motion::xScale),
    plain<&DisplayObject::yScale>(&Motion::yScale),
    plain<&DisplayObject::rotation>(&Motion::rotation),
    plain<&DisplayObject::alpha>(&Motion::alpha),
    {&Motion::width, [](const DisplayObject& object) { return object.shownSize().width; },
     [](DisplayObject& object, double value) { object.setWidth(value); }},
    {&Motion::height, [](const DisplayObject& object) { return object.shownSize().height; },
     [](DisplayObject& object, double value) { object.setHeight(value); }},
};

// `scale` wins over xScale and yScale and is then emptied, so the second call, when moveFrom goes
// on to `start`, changes nothing.
void spellOutScale(Motion& motion)
{
    if (motion.scale)
        motion.xScale = motion.yScale = std::exchange(motion.scale, std::nullopt);
}

} // namespace

struct Transition::State {
    struct Change {
        const Property* property;
        double from;
        double to;
    };

    DisplayObject* object;
    Life::Watch objectLife;
    Life::Watch owner;
    Motion motion;
    bool isRelative;
    double elapsed;
    std::optional<std::vector<Change>> changes{};
    bool isPaused = false;
    bool isOver = false;

    bool isOrphan() const { return !objectLife.isAlive() || !owner.isAlive(); }

    // Must run while the object lives. With x at 40 and a target of 10, moveTo goes from 40 to 10,
    // and moveBy from 40 to 50.
    void takeStartValues()
    {
        changes.emplace();
        for (const Property& property : properties) {
            if (const auto target = motion.*property.target) {
                const double from = property.get(*object);
                changes->push_back({&property, from, isRelative ? from + *target : *target});
            }
        }
    }

    // `time` is the share of one iteration.
    void showAt(double time)
    {
        // Going back folds the time at its middle: 0.25 gives 0.5, 0.5 gives 1, and 0.75 gives 0.5
        // again. The final 1 gives 0, the start of the way.
        const double share = ease(motion.easing, motion.goesBack ? 1 - std::abs(2 * time - 1) : time);
        for (const Change& change : *changes)
            change.property->set(*object, std::lerp(change.from, change.to, share));
        if (motion.onStep)
            motion.onStep(share);
    }
};

bool Transition::isActive() const
{
    const auto state = state_.lock();
    return state && !state->isOver && !state->isOrphan();
}

void Transition::cancel()
{
    // Whichever sets `isOver` first, this or the end of the run, decides which handler is called.
    // Orphans aren't refused here, since cancelOrphans relies on this to call their onCancel.
    if (const auto state = state_.lock(); state && !std::exchange(state->isOver, true))
        shield([&] { callIfSet(state->motion.onCancel); });
}

void Transition::pause()
{
    if (const auto state = state_.lock(); isActive() && !std::exchange(state->isPaused, true))
        shield([&] { callIfSet(state->motion.onPause); });
}

void Transition::resume()
{
    if (const auto state = state_.lock())
        state->isPaused = false;
}

Transition Transitions::moveTo(DisplayObject& object, Motion motion)
{
    return start(object, std::move(motion), false);
}

Transition Transitions::moveBy(DisplayObject& object, Motion motion)
{
    return start(object, std::move(motion), true);
}

Transition Transitions::moveFrom(DisplayObject& object, Motion motion)
{
    spellOutScale(motion);
    // Swaps target and present value: at alpha 1 with a target of 0, the object gets 0 and the
    // target becomes 1, to which moveTo then leads.
    for (const Property& property : properties)
        if (auto& target = motion.*property.target)
            property.set(object, std::exchange(*target, property.get(object)));
    return moveTo(object, std::move(motion));
}

Transition Transitions::fadeAway(DisplayObject& object, Motion motion)
{
    motion.alpha = 0;
    // A transition whose object is gone is cancelled rather than completed, so the reference still
    // holds here. `isOver` is already set by then, and the removal doesn't call onCancel as well.
    motion.onComplete = [&object, next = std::move(motion.onComplete)] {
        object.removeSelf();
        callIfSet(next);
    };
    return moveTo(object, std::move(motion));
}

Transition Transitions::blink(DisplayObject& object, int period, std::string tag, double lowest)
{
    return moveTo(object, {.time = period,
                           .alpha = lowest,
                           .easing = Easing::inOutSine,
                           .iterations = 0,
                           .goesBack = true,
                           .tag = std::move(tag)});
}

void Transitions::cancel(std::string_view tag)
{
    apply(&Transition::cancel, [tag](const auto& state) { return state.motion.tag == tag; });
}

void Transitions::cancel(const DisplayObject& object)
{
    apply(&Transition::cancel, [&](const auto& state) { return state.object == &object; });
}

void Transitions::pause(const DisplayObject& object)
{
    apply(&Transition::pause, [&](const auto& state) { return state.object == &object; });
}

bool Transitions::isMoving(const DisplayObject& object) const
{
    return std::ranges::any_of(
        running_, [&](const auto& state) { return state->object == &object && Transition(state).isActive(); });
}

int Transitions::transitionCount() const
{
    return int(std::ranges::count_if(running_, [](const auto& state) { return Transition(state).isActive(); }));
}

void Transitions::runTransitions(double elapsed, bool isOnBeat)
{
    constexpr double tolerance = 1e-4;
    constexpr double slowTime = 4000;
    // Handlers add to the list while it is walked.
    const auto running = running_;
    for (const auto& state : running) {
        if (state->isOver || state->isPaused || state->isOrphan())
            continue;
        const Motion& motion = state->motion;
        state->elapsed += elapsed;
        const double time = state->elapsed - motion.delay;
        if (time < 0)
            continue;
        if (!state->changes)
            state->takeStartValues();

        const double period = std::max(motion.time, 1);
        // Negative until the last iteration is over. With a time of 500, two iterations and 620
        // passed, it is -380, and the share of the iteration is 120 / 500 = 0.24.
        const double overrun = time - period * motion.iterations;
        const bool isEndless = motion.iterations == 0;
        if (isEndless || overrun < -tolerance) {
            // A step off the beat is merely not shown. `elapsed` has grown all the same, so the
            // next one shown is in the right place.
            if (isOnBeat || motion.isBrisk || (!isEndless && period < slowTime))
                shield([&] { state->showAt(std::fmod(time, period) / period); });
            continue;
        }
        state->isOver = true;
        // A `start` in the handler picks this up: at 506 of 500, the next transition begins with 6
        // already passed, so a chain doesn't lag by part of a frame.
        overrun_ = std::clamp(overrun, 0.0, elapsed);
        shield([&] {
            state->showAt(1);
            callIfSet(motion.onComplete);
        });
        overrun_ = 0;
    }
    cancelOrphans();
    // Letting go of a state destroys its handlers and what they hold, which may reach back to
    // `running_`. This copy puts that off until the erasing is done.
    const auto keptUntilTheListIsInOrder = running_;
    std::erase_if(running_, [](const auto& state) { return state->isOver; });
}

void Transitions::cancelOrphans()
{
    apply(&Transition::cancel, [](const auto& state) { return state.isOrphan(); });
}

void Transitions::dropTransitions()
{
    // The list is already empty when the old states are destroyed. No onCancel runs.
    std::exchange(running_, {});
}

Transition Transitions::start(DisplayObject& object, Motion motion, bool isRelative)
{
    if (!object.life.isAlive())
        return {};
    spellOutScale(motion);
    // Taken before `motion` is moved from. From here on the watch is asked, and the owner pointer
    // isn't followed again.
    const Life::Watch owner = (motion.owner ? *motion.owner : object.life).watch();
    const auto state = std::make_shared<Transition::State>(
        Transition::State{&object, object.life.watch(), owner, std::move(motion), isRelative, overrun_});
    if (state->motion.delay <= 0)
        state->takeStartValues();
    running_.push_back(state);
    return Transition(state);
}

void Transitions::apply(void (Transition::*operation)(), const Filter& filter)
{
    // Those that a handler starts meanwhile are not meant.
    std::vector<Transition> chosen;
    for (const auto& state : running_)
        if (!state->isOver && filter(*state))
            chosen.push_back(Transition(state));
    // One that an earlier handler has ended is passed over, since each operation checks its state
    // first.
    for (Transition& transition : chosen)
        (transition.*operation)();
}
