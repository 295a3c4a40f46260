#pragma once

#include "platform/DrawList.h"

class DisplayObject;

// Walks the tree and writes the draw list, leaving out what is invisible or out of sight.
class Painter {
public:
    Painter(DrawList& list, Rect screen) : list_(list), state_{.clip = screen} {}

    void paint(const DisplayObject& object);

    // For the object that is being painted, in its own coordinates. `placing` moves one part of it.
    void add(const Rect& box, DrawItem::Content content, const Matrix& placing = {});
    void addMaskEdge(const Rect& box, DrawItem::Content edge);
    // Narrows the clip for the rest of the object. Says whether anything is left.
    bool clipTo(const Rect& box);

private:
    struct State {
        Matrix matrix{};
        Rect clip{};
        double alpha = 1;
    };

    DrawList& list_;
    State state_;
};
