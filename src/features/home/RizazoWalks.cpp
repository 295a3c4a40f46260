/*
 * Keeps walkers moving through the village and remembers, route by route, who is under way. A
 * random pick looks for a route without a walker and creates one, which then drives itself: the
 * end of each leg starts the next, until it paces or fades away. The references in `walkers_` are
 * the only record of which routes are taken.
 */
#include "features/home/RizazoWalks.h"

#include "features/rewards/RizazoModel.h"
#include "platform/Platform.h"
#include "scene/Stage.h"

namespace {

using Walk = RizazoRoute::Walk;
using Leg = RizazoRoute::Leg;

constexpr int sendingPeriod = 6230;
// Routes give the place of the feet, but the model is placed by its middle. A leg to (100, 200)
// therefore moves it to (100, 187).
constexpr Point feetToMiddle{0, -13};

// A rizazo that follows a route to its end, and shrinks away there or stays to pace.
class Walker final : public RizazoModel {
public:
    Walker(const RizazoRoute& route, Group& frontLayer, Group& backLayer)
        : RizazoModel({}), route_(route), frontLayer_(frontLayer), backLayer_(backLayer)
    {}

    void setOut()
    {
        setPosition(route_.start + feetToMiddle);
        stage.moveFrom(*this, {.time = 300, .alpha = 0});
        play();
        walkLeg(0);
    }

private:
    // An index equal to the number of legs means the route is done, so a route without legs goes
    // straight to pacing or vanishing.
    void walkLeg(size_t index)
    {
        if (index == route_.legs.size())
            return route_.paceWidth > 0 ? pace(10'000, -route_.paceWidth) : vanish();
        const Leg& leg = route_.legs[index];
        Group& layer = leg.layer == RizazoRoute::Layer::behind ? backLayer_ : frontLayer_;
        // The goals are the same numbers in either group, so both groups must share one origin.
        if (parent() != &layer)
            layer.insert(*this);
        turn(leg.walk);
        const Point goal = leg.to + feetToMiddle;
        const auto goOn = [this, index] { walkLeg(index + 1); };
        stage.moveTo(*this, {.time = leg.time, .x = goal.x, .y = goal.y, .easing = leg.easing, .onComplete = goOn});
    }

    // Calls itself with the opposite way. With a pace width of 30 it rests 10 s, goes 30 to the
    // left, rests 4 s and goes 30 back.
    void pace(int rest, double way)
    {
        turn(Walk::front);
        stage.after(life, rest, [this, way] {
            turn(way < 0 ? Walk::left : Walk::right);
            stage.moveBy(*this, {.time = 1000, .x = way, .onComplete = [this, way] { pace(4000, -way); }});
        });
    }

    void vanish()
    {
        turn(Walk::back);
        stage.fadeAway(*this, {.time = 1000, .scale = 0.1 / normalScale});
    }

    // Its steps go on undisturbed while the walk stays the same.
    void turn(Walk walk)
    {
        // `walk_` begins as front, so a first leg that faces front keeps the pose the model was
        // built with.
        if (std::exchange(walk_, walk) == walk)
            return;
        if (walk == Walk::front) {
            setupForStraight();
        } else if (walk == Walk::back) {
            setupForBack();
        } else {
            setupForSide();
            view->xScale = walk == Walk::left ? -view->yScale : view->yScale;
        }
        play();
    }

    const RizazoRoute& route_;
    Group& frontLayer_;
    Group& backLayer_;
    Walk walk_ = Walk::front;
};

} // namespace

void RizazoWalks::start()
{
    cancelAllSequences();
    for (int count = dice.between(1, 3); count > 0; --count)
        runRandomSequence();
    stage.every(sending_, sendingPeriod, [this] { runRandomSequence(); });
}

void RizazoWalks::cancelAllSequences()
{
    // Ends the timer of the last start, yet leaves `sending_` ready for the next one. Without it,
    // a second start would send at double the rate.
    sending_.renew();
    for (const auto& walker : walkers_)
        walker.remove();
}

void RizazoWalks::runRandomSequence()
{
    // Tries each route once from a random one on. With five routes and a first of 3, the order is
    // 3, 4, 0, 1, 2.
    const int first = dice.between(0, rizazoRouteCount - 1);
    for (int step = 0; step < rizazoRouteCount; ++step)
        if (const int index = (first + step) % rizazoRouteCount; !walkers_[index])
            return runSequence(index + 1);
}

void RizazoWalks::runSequence(int sequenceId)
{
    auto& walker =
        frontAnimationGroup->add<Walker>({}, rizazoRoute(sequenceId), *frontAnimationGroup, *backAnimationGroup);
    // Ids count from 1 and places from 0, so id 3 is kept at index 2.
    walkers_.at(sequenceId - 1) = walker;
    walker.setOut();
}
