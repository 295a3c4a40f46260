/*
 * Owns the children and keeps them in drawing order. Whatever enters goes through `place` and
 * whatever leaves through `release`, which keep `parent_` and `children_` in step. Bounds,
 * painting and touch checks all read the same clip, while the mask is left out of the bounds.
 * Walks through the tree recurse from back to front.
 */
#include "scene/Group.h"

#include "scene/Painter.h"
#include "scene/Pictures.h"

Group::Group() = default;
Group::~Group() = default;

void Group::insert(DisplayObject& object, std::optional<int> index)
{
    // An object without a parent or already removed can't be moved. One that holds this group
    // can't either, as the tree would become a loop.
    if (!object.parent_ || !object.life.isAlive() || isWithin(object))
        return;
    auto owned = object.parent_->release(object);
    // Counted after the release, so moving the first of three children to the top uses index 2.
    // Indices out of range go to the nearest end.
    place(std::move(owned), std::clamp(index.value_or(childCount()), 0, childCount()));
}

void Group::removeChildren()
{
    // A cancel handler may remove siblings, or add new ones, which then stay.
    std::vector<Ref<DisplayObject>> leaving;
    // Removal changes `children_`, so the loop that removes runs over this list instead. A `Ref`
    // to a child that a handler has already removed is false and gets skipped.
    for (const auto& child : children_)
        leaving.emplace_back(*child);
    for (const auto& child : leaving)
        child.remove();
}

int Group::indexOf(const DisplayObject& object) const
{
    const auto found = std::ranges::find(children_, &object, &std::unique_ptr<DisplayObject>::get);
    return found == children_.end() ? -1 : int(found - children_.begin());
}

void Group::forEachDescendant(const std::function<void(DisplayObject&)>& visit) const
{
    for (const auto& child : children_) {
        visit(*child);
        if (const auto* group = dynamic_cast<const Group*>(child.get()))
            group->forEachDescendant(visit);
    }
}

DisplayObject* Group::descendant(std::string_view wanted) const
{
    // The walk doesn't stop at a match: later ones lie further in front and replace it.
    DisplayObject* found = nullptr;
    forEachDescendant([&](DisplayObject& object) {
        if (object.id == wanted)
            found = &object;
    });
    return found;
}

void Group::setMask(const std::string& pictureName, Point centre, Size size)
{
    const Picture& picture = pictures.find(pictureName);
    mask = Mask{&picture, Rect::around(centre, size.isEmpty() ? picture.size : size)};
}

bool Group::lets(Point point) const
{
    if (clip && !clip->contains(point))
        return false;
    if (!mask)
        return true;
    const Rect& box = mask->box;
    // The empty check guards the division that turns the point into shares of the box: x 30 in a
    // box from 10 with width 40 is 0.5.
    return !box.isEmpty() && box.contains(point) &&
           pictures.isWhiteAt(*mask->picture, {(point.x - box.x) / box.width, (point.y - box.y) / box.height});
}

Rect Group::localBounds() const
{
    std::optional<Rect> box;
    for (const auto& child : children_) {
        if (!child->isVisible)
            continue;
        // An empty group has no place that could count.
        if (const Rect bounds = child->bounds(); bounds.size() != Size{})
            box = box ? box->joined(bounds) : bounds;
    }
    // Without a visible child that has a size, the result is an empty box at the origin, whatever
    // the clip.
    return box && clip ? box->overlap(*clip) : box.value_or(Rect{});
}

void Group::paint(Painter& painter) const
{
    // This return must stay ahead of `MaskBegin`, so that each begin gets its end.
    if ((clip && !painter.clipTo(*clip)) || (mask && !painter.clipTo(mask->box)))
        return;
    if (mask)
        painter.addMaskEdge(mask->box, MaskBegin{});
    for (const auto& child : children_)
        painter.paint(*child);
    if (mask)
        painter.addMaskEdge(mask->box, MaskEnd{mask->picture});
}

bool Group::covers(Point point) const
{
    // Only `touchArea` counts here; the children's bounds don't make the gaps between them
    // touchable.
    return touchArea && touchArea->contains(point);
}

DisplayObject& Group::own(DisplayObject* child, Point position)
{
    child->setPosition(position);
    place(std::unique_ptr<DisplayObject>(child), childCount());
    return *child;
}

void Group::place(std::unique_ptr<DisplayObject> object, int index)
{
    DisplayObject& placed = *object;
    // The parent is set before the lives are ended below, and a moved object that was alive ends
    // here too if this group has been removed.
    placed.parent_ = this;
    children_.insert(children_.begin() + index, std::move(object));
    // What is added to a removed group has no future either.
    if (!life.isAlive())
        placed.endLives();
}

std::unique_ptr<DisplayObject> Group::release(DisplayObject& object)
{
    // The object must be a child of this group: for any other, `indexOf` gives -1 and the iterator
    // would lie before the start. Both callers ask the object's own parent.
    const auto place = children_.begin() + indexOf(object);
    // Moving the pointer out first keeps `erase` from freeing the object. Its life is left alone,
    // so `insert` can place it again unharmed.
    auto owned = std::move(*place);
    children_.erase(place);
    owned->parent_ = nullptr;
    return owned;
}
