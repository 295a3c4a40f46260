/*
 * Puts a form into a titled panel whose height follows from its rows. Each `layOut` stacks the
 * rows, centres them, builds the frame anew for the height found and shrinks the whole if the
 * stage is too low.
 */
#include "ui/FormBox.h"

#include "core/KeyboardAvoider.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Panel.h"

namespace {

constexpr double sideMargin = 16;
constexpr double headingHeight = 42;
constexpr double bottomMargin = 14;
// A corner button reaches out of the box, which stays in the middle.
constexpr double overhang = 22;

} // namespace

// The base is built first, so the width is read before `options` is moved from.
FormBox::FormBox(Options options, Action onClose)
    : Form(options.width - 2 * sideMargin), options_(std::move(options)), onClose_(std::move(onClose))
{}

void FormBox::layOut()
{
    const double height = stackRows(headingHeight) + bottomMargin;
    // Rows are stacked downwards from 0, the box's upper edge, so half the height brings the
    // middle to the origin.
    rows.y = -height / 2;
    addFrame({options_.width, height});
    // Never enlarges. On a stage 320 high, a box of 378 gets 320 / 400 = 0.8.
    setScale(std::min(1.0, stage.height() / (height + overhang)));
}

void FormBox::addFrame(Size size)
{
    frame_.remove();
    frame_ = add<Group>();
    // The frame is newer than the rows and would otherwise cover them.
    frame_->toBack();
    const auto& panel = frame_->add<Panel>({}, {.size = size, .title = options_.title});
    // Catches taps on the bare panel. The corner buttons are added after it, so they lie above it.
    frame_->add<Shape>({}, {.size = size, .fill = Color::clear()}).onTap = [] { KeyboardAvoider.dismiss(); };
    if (options_.isClosable)
        frame_->add<ZNButtonView>(panel.corner(-1), {.imageName = "BattleItems/close.png",
                                                     .size = Panel::cornerButtonSize,
                                                     .onRelease = onClose_,
                                                     .id = "close"});
    if (options_.help.helpId != 0)
        frame_->add<ZNButtonView>(panel.corner(1), {.imageName = "Navbar/GV-navbar-help.png",
                                                    .size = Panel::cornerButtonSize,
                                                    .onRelease = [this] { openHelp(options_.help); },
                                                    .id = "help"});
}

void FormBox::didPressReturn()
{
    // Return does nothing here while the button is hidden or disabled, so it can't get round a
    // button that may not be pressed.
    if (firstButton && firstButton->isShowing() && firstButton->isEnabled())
        callIfSet(firstButton->onRelease);
}
