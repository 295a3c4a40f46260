#include "ui/FormBox.h"

#include "core/KeyboardAvoider.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Panel.h"

namespace {

constexpr double sideMargin = 16;
constexpr double headingHeight = 42;
constexpr double bottomMargin = 14;
constexpr Size cornerButtonSize{30, 30};
// From the box's corner to the middle of the button that reaches out of it.
constexpr double cornerInset = 8;

} // namespace

FormBox::FormBox(Options options, Action onClose)
    : Form(options.width - 2 * sideMargin), options_(std::move(options)), onClose_(std::move(onClose))
{}

void FormBox::layOut()
{
    const double height = stackRows(headingHeight) + bottomMargin;
    rows.y = -height / 2;
    addFrame({options_.width, height});
    setScale(std::min(1.0, stage.height() / (height + cornerButtonSize.height - cornerInset)));
}

void FormBox::addFrame(Size size)
{
    frame_.remove();
    frame_ = add<Group>();
    frame_->toBack();
    frame_->add<Panel>({}, {.size = size,
                            .title = options_.title,
                            .fill = Theme::overlayBackGroundColor,
                            .border = Theme::overlayStrokeColor});
    frame_->add<Shape>({}, {.size = size, .fill = Color::clear()}).onTap = [] { KeyboardAvoider.dismiss(); };
    const Rect corners = Rect::around({}, size).grown(-cornerInset);
    if (options_.isClosable)
        frame_->add<ZNButtonView>(
            {corners.left(), corners.top()},
            {.imageName = "BattleItems/close.png", .size = cornerButtonSize, .onRelease = onClose_, .id = "close"});
    if (options_.help.helpId != 0)
        frame_->add<ZNButtonView>({corners.right(), corners.top()}, {.imageName = "Navbar/GV-navbar-help.png",
                                                                     .size = cornerButtonSize,
                                                                     .onRelease = [this] { openHelp(options_.help); },
                                                                     .id = "help"});
}

void FormBox::didPressReturn()
{
    if (firstButton && firstButton->isShowing() && firstButton->isEnabled())
        callIfSet(firstButton->onRelease);
}
