/*
 * Remembers a resting and a lifted height for each form and slides the tracked one between them.
 * `track` works out the heights, and `lift` and `drop` only look them up, so they do nothing
 * before a form is tracked.
 */
#include "core/KeyboardAvoider.h"

#include "scene/Stage.h"

namespace {

// No system says how high its keyboard is.
constexpr double keyboardShare = 0.45;
constexpr double gapAboveKeyboard = 8;
constexpr double allowedBeyondTop = 10;
constexpr int slideTime = 120;
constexpr char slideTag[] = "keyboardAvoider";

} // namespace

void FormLifter::track(Group& form, double boxHeight, const DisplayObject& anchor)
{
    std::erase_if(forms_, [](const Form& each) { return !each.group; });
    Form* known = find(&form);
    // The place of rest is taken only once, because at a later tracking the form may be lifted.
    Form& tracked = known ? *known : forms_.emplace_back(Form{form, form.y});
    tracked_ = form;

    const double clearOfKeyboard = stage.height() * (1 - keyboardShare) - gapAboveKeyboard - anchor.bounds().bottom();
    const double highest = boxHeight / 2 - allowedBeyondTop;
    // On a stage 640 high, the keyboard begins at 352. With the anchor's bottom at 120, a box
    // height of 300 and rest at 320, the form goes to max(224, 140) = 224, so the anchor ends at
    // 344. The form is never moved below its rest.
    tracked.liftY = std::min(tracked.restY, std::max(clearOfKeyboard, highest));
    if (form.y != tracked.restY)
        lift();
}

void FormLifter::lift()
{
    if (const Form* form = find(tracked_.get()))
        slideTo(form->liftY);
}

void FormLifter::drop()
{
    if (const Form* form = find(tracked_.get()))
        slideTo(form->restY);
}

void FormLifter::dismiss()
{
    stage.input.setKeyboardFocus(nullptr);
    drop();
}

void FormLifter::reset(Group& form)
{
    // A slide still running would carry the form away from its rest again.
    cancel();
    if (const Form* known = find(&form))
        form.y = known->restY;
    tracked_ = form;
}

void FormLifter::cancel()
{
    stage.cancel(slideTag);
}

FormLifter::Form* FormLifter::find(const Group* group)
{
    const auto found = std::ranges::find_if(forms_, [group](const Form& each) { return each.group.get() == group; });
    // A null group would otherwise match an entry whose form has gone.
    return group && found != forms_.end() ? &*found : nullptr;
}

void FormLifter::slideTo(double y)
{
    cancel();
    if (tracked_ && tracked_->y != y)
        stage.moveTo(*tracked_, {.time = slideTime, .y = y, .tag = slideTag});
}
