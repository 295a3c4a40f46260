/*
 * Routes touches, wheel steps, keys and typed text to objects in the scene tree. A touch that
 * begins is offered to the objects under it until one takes it; what follows goes to the focus
 * holder, or is offered afresh under the finger if there is none. The first taker is kept as well,
 * because the tap goes to it and the scroll views around it may claim the drag. Handlers can
 * remove objects or move the focus, so references are held as Refs and tested before use.
 */
#include "scene/Input.h"

#include "platform/Platform.h"
#include "scene/ScrollView.h"
#include "scene/TextField.h"

namespace {

// `point` is in the coordinates of the object's parent. Says whether the object was hit.
bool collect(DisplayObject& object, Point point, std::vector<Ref<DisplayObject>>& hits)
{
    const Matrix matrix = object.matrix();
    const bool isTransparent = object.alpha <= 0 && !object.isHitTestable;
    if (!object.isVisible || object.ignoresTouches || isTransparent || matrix.determinant() == 0)
        return false;

    // A determinant of 0, as from a scale of 0, has been turned away above, so the inverse exists.
    const Point local = matrix.inverse() * point;
    bool isHit = object.covers(local);
    if (const auto* group = dynamic_cast<const Group*>(&object)) {
        // A refusal here shuts out the group's children too, even if the group covers the point.
        if (!group->lets(local))
            return false;
        // Children go in last to first and the group after them, which gives the order from the
        // top down. `|=` still makes the call after a hit, so siblings underneath are collected
        // too.
        for (int index = group->childCount() - 1; index >= 0; --index)
            isHit |= collect(group->child(index), local, hits);
    }
    if (isHit)
        hits.emplace_back(object);
    return isHit;
}

bool takes(DisplayObject& object, const Touch& touch)
{
    // If the handler throws, this stays true: the touch counts as taken and does not fall through
    // to the objects beneath.
    bool isTaken = true;
    shield([&] {
        // A copy, so that the handler may replace or clear `onTouch` while it runs.
        const auto handler = object.onTouch;
        isTaken = (handler && handler(touch)) || object.onTap;
    });
    return isTaken;
}

std::vector<Ref<ScrollView>> scrollViewsAround(DisplayObject* object)
{
    std::vector<Ref<ScrollView>> views;
    for (; object; object = object->parent())
        if (auto* view = dynamic_cast<ScrollView*>(object))
            views.emplace_back(*view);
    return views;
}

} // namespace

void Input::handle(Touch touch)
{
    if (touch.phase == TouchPhase::Began) {
        // Ends a touch still under way. With none, `start_` is empty and the call returns without
        // effect.
        handle(Touch{TouchPhase::Cancelled, last_});
        touch.start = last_ = start_.emplace(touch.position);
        // A double tap is meant for the field, though the keyboard may have moved it between the two.
        if (keyboardFocus_ && keyboardFocus_->isSecondTap(touch))
            setFocus(*keyboardFocus_);
        firstTaker_ = deliver(touch);
        scrollViews_ = scrollViewsAround(firstTaker_.get());
        isTap_ = true;
        // The loop goes on after a catch, so that outer views are asked as well.
        for (const auto& view : scrollViews_)
            if (view && view->catchFling())
                isTap_ = false;
        return;
    }
    if (!start_)
        return;

    touch.start = *start_;
    last_ = touch.position;
    // Once false it stays false: a finger that goes 10 away and comes back to 2 makes no tap.
    isTap_ = isTap_ && (touch.position - touch.start).length() <= dragDistance;
    if (touch.phase == TouchPhase::Moved) {
        if (!handOverToScrollView(touch))
            deliver(touch);
        return;
    }

    // Cleared before any handler runs, so a cancel set off from one finds no touch and returns.
    start_.reset();
    deliver(touch);
    focus_ = {};
    if (touch.phase == TouchPhase::Ended && isTap_ && firstTaker_ && firstTaker_->isShowing())
        shield([&] { callIfSet(firstTaker_->onTap); });
    touchEnded.emit(touch);
}

void Input::handle(const Wheel& wheel)
{
    // The topmost object with a handler decides. Its innermost scroll view turns, and if it has
    // none, nothing beneath is tried.
    for (const auto& object : objectsAt(wheel.position)) {
        if (!object->onTouch && !object->onTap)
            continue;
        if (const auto views = scrollViewsAround(object.get()); !views.empty())
            views.front()->turnWheel(wheel.steps);
        return;
    }
}

void Input::handle(const Key& pressed)
{
    if (!pressed.isDown && spentKeys_.erase(pressed.name))
        return;
    if (!keyboardFocus_ && !keyHolder_.isAlive())
        return key.emit(pressed);
    if (!pressed.isDown)
        return;

    // Noted before the field acts, since the key may close the field and its release would then go
    // out through `key`.
    spentKeys_.insert(pressed.name);
    if (!keyHolder_.isAlive())
        shield([&] { pressed.name == "tab" ? focusNeighbour(!pressed.shift) : keyboardFocus_->press(pressed); });
}

void Input::handle(const TypedText& typed)
{
    if (keyboardFocus_ && !keyHolder_.isAlive())
        shield([&] { keyboardFocus_->type(typed.text); });
}

void Input::handle(const Focus& focus)
{
    getsInput_ = focus.isGained;
    // Changes made while input was elsewhere were only recorded in `isTyping_`, so they are passed
    // on now.
    if (getsInput_)
        platform.desktop->setTyping(isTyping_);
    else
        handle(Touch{TouchPhase::Cancelled, last_});
}

void Input::releaseFocus(const DisplayObject& object)
{
    if (focus_.get() == &object)
        focus_ = {};
}

void Input::setKeyboardFocus(TextField* field)
{
    // The exchange records the new state even without input. Moving from one field to another
    // changes nothing here, so the keyboard stays open.
    if (std::exchange(isTyping_, field != nullptr) != (field != nullptr) && getsInput_)
        platform.desktop->setTyping(isTyping_);
    TextField* former = keyboardFocus_.get();
    if (former == field)
        return;
    keyboardFocus_ = field ? Ref(*field) : Ref<TextField>();
    if (former)
        former->endEditing();
    // `endEditing` may have moved the focus again, in which case this field must not begin.
    if (field && keyboardFocus_.get() == field)
        field->beginEditing();
}

TextField* Input::keyboardFocus() const
{
    return keyboardFocus_.get();
}

void Input::dropLostFocus()
{
    if (focus_ && !focus_->isShowing())
        handle(Touch{TouchPhase::Cancelled, last_});
    // A field that was destroyed leaves the Ref empty but `isTyping_` true, which is how its
    // keyboard still gets closed.
    if (isTyping_ && !(keyboardFocus_ && keyboardFocus_->isShowing()))
        setKeyboardFocus(nullptr);
}

std::vector<Ref<DisplayObject>> Input::objectsAt(Point point) const
{
    std::vector<Ref<DisplayObject>> hits;
    collect(root_, point, hits);
    return hits;
}

Ref<DisplayObject> Input::deliver(const Touch& touch)
{
    // The holder's answer is ignored: it counts as the taker whatever it returns.
    if (const auto holder = focus_) {
        takes(*holder, touch);
        return holder;
    }
    for (const auto& object : objectsAt(touch.position))
        if (object && takes(*object, touch))
            return object;
    unclaimedTouch.emit(touch);
    return {};
}

bool Input::handOverToScrollView(const Touch& touch)
{
    const auto wantsIt = [&](const auto& view) { return view && view->wantsDrag(touch); };
    const auto found = std::ranges::find_if(scrollViews_, wantsIt);
    if (found == scrollViews_.end())
        return false;

    // Copied first, because `found` points into the vector that is cleared next. Clearing it also
    // means that a touch is handed over at most once.
    const Ref<ScrollView> view = *found;
    scrollViews_.clear();
    isTap_ = false;
    if (const auto holder = focus_ ? focus_ : firstTaker_; holder && holder.get() != view.get())
        takes(*holder, {TouchPhase::Cancelled, touch.position, touch.start});
    // From here on `deliver` brings the rest of the touch to the view.
    focus_ = *view;
    view->beginDrag(touch);
    return true;
}

void Input::focusNeighbour(bool isNext)
{
    // Screens and overlays are the children of the root's layers.
    const Group* scene = keyboardFocus_.get();
    // Needs a focused field, which the key handler has made sure of.
    while (scene->parent() && scene->parent()->parent() != &root_)
        scene = scene->parent();

    std::vector<TextField*> fields;
    scene->forEachDescendant([&](DisplayObject& object) {
        if (auto* field = dynamic_cast<TextField*>(&object); field && field->isEditable && field->isShowing())
            fields.push_back(field);
    });
    const auto place = std::ranges::find(fields, keyboardFocus_.get()) - fields.begin();
    // Adding `count - 1` steps back without going negative: of 3 fields, the one before place 0 is
    // (0 + 2) % 3 = 2.
    if (const auto count = std::ssize(fields); count > 0)
        setKeyboardFocus(fields[(place + (isNext ? 1 : count - 1)) % count]);
}
