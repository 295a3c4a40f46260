#pragma once

#include "platform/DrawList.h"

#include <span>

// A draw list with its places in whole pixels of the window.
struct Frame {
    struct Part {
        size_t item = 0;
        Rect area{};
    };

    DrawList list;
    // What each item can paint, and the part of that which hides all that lies below.
    std::vector<Rect> areas{};
    std::vector<Rect> solid{};

    // What can be seen within this area, from back to front. An item that is hidden in the middle comes in strips.
    std::vector<Part> partsIn(const Rect& area) const;

    // Where this frame differs from the last one, in few rectangles. They may overlap.
    std::vector<Rect> changesSince(const Frame& last) const;

private:
    void addUncovered(std::vector<Part>& parts, const Part& part, std::span<const Rect> covers) const;
};
