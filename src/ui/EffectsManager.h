#pragma once

#include "base/Global.h"
#include "scene/Emitter.h"
#include "scene/Group.h"

// Effects that anybody may start without owning anything. Places are in the coordinates of the given group, and an
// effect ends with that group. None of them takes touches.
class Effects {
public:
    enum class Spark { dark, light };

    // One blocker for the whole game, above all else. It stops the back key too.
    void disableTouch();
    void enableTouch();

    // A burst of dust, out of which something new appears. Nothing can be touched meanwhile.
    void reveal(Group& group, Point point);
    void revealObjectInView(const DisplayObject& object, Group& group);

    // Each spark waits up to `maxDelay` milliseconds.
    void sparkle(Group& group, int maxDelay, const Rect& area, int count, Spark spark = Spark::dark) const;

    // Draws the eye: the object leans by so many degrees, shivers and settles, at once and then once in each period.
    static constexpr int wobbleTime = 2400;
    void wobble(DisplayObject& object, double degrees, int period, const Life& owner) const;

    // The same more gently: it swells and sinks without a pause.
    void pulse(DisplayObject& object, const Life& owner) const;

    // The tutorial's finger, which keeps pressing on a point. There is only one: each takes the place of the last.
    // All but `performPointing` show it a moment later, so that it outlasts the `removePoint` of the step before.
    // Mentors keep clear of the target.
    void pointAt(Group& group, Point point);
    void pointAtObjectInView(const DisplayObject& object, Group& group);
    // Without a delay it shows nothing.
    void pointAtWithDelay(Group& group, Point point, int delay, Size target = {50, 52});
    void performPointing(Group& group, Point point, Size target = {50, 52});
    void removePoint() const { pointer_.remove(); }
    // Nothing in the game calls it.
    void bringPointToFront() const;

    // A device without filters shows no particles; `smokeEffect` then gives an empty Ref.
    void showFireworkEffect(Point point) const;
    void rewardEffect(Point point, Group& group) const;
    Ref<Emitter> smokeEffect(Point point, Group& group) const;

private:
    Ref<DisplayObject> blocker_;
    Ref<Group> pointer_;
    // Of the finger that is still to show. A later one takes its place too.
    Life awaited_;
    Life revealing_;
};

inline Effects& EffectsManager = globalPlace<Effects>.object;
