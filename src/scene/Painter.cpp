/*
 * Turns the object tree into draw items, with matrix, clip and alpha passed down from parent to
 * child.
 */
#include "scene/Painter.h"

#include "scene/DisplayObject.h"

void Painter::paint(const DisplayObject& object)
{
    if (!object.isVisible || object.alpha <= 0 || object.xScale == 0 || object.yScale == 0)
        return;
    // Put back at the end, so that neither the object's matrix nor its `clipTo` reaches its
    // siblings.
    const State outer = state_;
    state_.matrix = outer.matrix * object.matrix();
    state_.alpha *= std::min(object.alpha, 1.0);
    object.paint(*this);
    state_ = outer;
}

void Painter::add(const Rect& box, DrawItem::Content content, const Matrix& placing)
{
    // Strokes, outlines and tall letters reach a little beyond their box.
    constexpr double overhang = 6;
    // Only the test uses the grown box; the item keeps the exact one.
    const Matrix matrix = state_.matrix * placing;
    if (!box.isEmpty() && !(matrix * box.grown(overhang)).overlap(state_.clip).isEmpty())
        list_.push_back({matrix, box, state_.clip, state_.alpha, std::move(content)});
}

void Painter::addMaskEdge(const Rect& box, DrawItem::Content edge)
{
    list_.push_back({state_.matrix, box, state_.clip, 1, std::move(edge)});
}

bool Painter::clipTo(const Rect& box)
{
    // The clip is kept in screen coordinates, hence the matrix.
    state_.clip = state_.clip.overlap(state_.matrix * box);
    return !state_.clip.isEmpty();
}
