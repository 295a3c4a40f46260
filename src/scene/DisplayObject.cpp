/*
 * Places, sizes, reorders and removes an object, mostly by way of its parent. Matrices, visibility
 * and ancestry are worked out by climbing `parent_` on each call, so no cached value can go stale
 * when the tree changes. Removal hands ownership from the parent to the stage.
 */
#include "scene/DisplayObject.h"

#include "scene/Stage.h"

#include <stdexcept>

DisplayObject::DisplayObject() = default;
DisplayObject::~DisplayObject() = default;

void DisplayObject::setPosition(Point position)
{
    x = position.x;
    y = position.y;
}

void DisplayObject::setSize(Size size)
{
    // `size()` is unscaled, so the present scale doesn't affect the result. `copysign` keeps a
    // mirrored object mirrored: 200 wide with `xScale` -1 and asked for 100, it gets -0.5.
    const Size own = this->size();
    if (own.isEmpty())
        return;
    xScale = std::copysign(size.width / own.width, xScale);
    yScale = std::copysign(size.height / own.height, yScale);
}

Size DisplayObject::shownSize() const
{
    const Size own = size();
    return {own.width * std::abs(xScale), own.height * std::abs(yScale)};
}

void DisplayObject::shrinkToFit(Size room)
{
    if (const Size own = size(); !own.isEmpty())
        setScale(std::min({1.0, room.width / own.width, room.height / own.height}));
}

Matrix DisplayObject::contentMatrix() const
{
    return parent_ ? parent_->contentMatrix() * matrix() : matrix();
}

bool DisplayObject::isWithin(const DisplayObject& ancestor) const
{
    return this == &ancestor || (parent_ && parent_->isWithin(ancestor));
}

bool DisplayObject::isShowing() const
{
    return isVisible && (parent_ ? parent_->isShowing() : this == &stage.root);
}

void DisplayObject::toFront()
{
    if (parent_)
        parent_->insert(*this);
}

void DisplayObject::toBack()
{
    if (parent_)
        parent_->insert(*this, 0);
}

void DisplayObject::removeSelf()
{
    // Within a removed group `parent_` is still set though `life` has ended; such an object stays
    // with its group.
    if (parent_ && life.isAlive())
        stage.retire(parent_->release(*this));
}

void DisplayObject::blockTouches()
{
    isHitTestable = true;
    onTouch = [](const Touch&) { return true; };
}

// `existence_` goes on, so a `Ref` turns false here but can be dereferenced until the object is
// freed.
void DisplayObject::endLives()
{
    life.end();
    if (const auto* group = dynamic_cast<const Group*>(this))
        group->forEachDescendant([](DisplayObject& object) { object.life.end(); });
}

Box::Box(Size size, Point anchor, std::string id) : anchor(anchor), size_(size)
{
    this->id = std::move(id);
}

void failOnFreedObject()
{
    throw std::logic_error("a view was used that is not, or no longer, on the stage");
}
