#pragma once

#include "base/Global.h"
#include "scene/DisplayObject.h"

#include <vector>

// What the player is to see just now: the spotlight's hole, what the finger points at, the ring around a number, what
// he has won. A mentor's balloon and the task's strip keep clear of it.
class Exhibits {
public:
    // Until the object is removed.
    void add(DisplayObject& object);
    // Those in a view that is fading away, which hold nobody up any more.
    void dropWithin(const DisplayObject& view);

    // How much of them lies in the area, which is in content coordinates.
    double areaWithin(const Rect& area) const;

private:
    std::vector<Ref<DisplayObject>> objects_;
};

inline Exhibits& exhibits = globalPlace<Exhibits>.object;
