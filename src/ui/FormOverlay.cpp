/*
 * Joins a `FormBox` to an overlay's life. `addBox` creates the overlay and the box and has
 * `fitBox` run before each showing, so it must come before any call of `fitBox`, which uses the
 * box.
 */
#include "ui/FormOverlay.h"

#include "core/BackKey.h"
#include "core/Dialogs.h"
#include "core/KeyboardAvoider.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

Form& FormOverlay::addBox(FormBox::Options options)
{
    ParentStandardBaseOverlayClass::create({});
    if (!options.isClosable)
        backKey.claim(*this);
    // Read here because `options` is moved into the box below.
    if (options.closesBeside)
        mask->onTap = closer();

    box_ = contentGroup->add<FormBox>({}, std::move(options), closer());
    willShow.connect(life, [this](const SceneParams&) { fitBox(); });
    return *box_;
}

void FormOverlay::fitBox()
{
    // The close button reaches out of the box, and must stay in sight.
    constexpr double overhang = 30;
    box_->layOut();
    KeyboardAvoider.track(*contentGroup, box_->bounds().height + overhang, *box_);
    // It may have been on its way down.
    if (!stage.input.keyboardFocus())
        KeyboardAvoider.drop();
}

void FormOverlay::complain(std::string title, std::string text)
{
    AlertParams alert{.title = std::move(title), .text = std::move(text)};
    // Only an overlay that is on show and not leaving can be interrupted and come back; otherwise
    // the alert stands alone.
    if (shown.isAlive() && !isLeaving())
        scenes.interruptOverlay(AlertParams::scenePath, std::move(alert));
    else
        showSimpleDialog(std::move(alert));
}

FailureCallback FormOverlay::complainOfFailure(std::string title)
{
    return life.guard([this, title = std::move(title)](const Failure& failure) { complain(title, failure.text); });
}
