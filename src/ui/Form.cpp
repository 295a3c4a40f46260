#include "ui/Form.h"

#include "core/KeyboardAvoider.h"
#include "core/Language.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/Panel.h"

namespace {

constexpr double sideMargin = 16;
constexpr double headingHeight = 42;
constexpr double bottomMargin = 14;
constexpr double gap = 8;

constexpr double textSize = 13;
constexpr double tallestText = 110;
constexpr double fieldHeight = 30;
constexpr double captionShare = 0.34;
constexpr Size iconSize{28, 28};
constexpr Size buttonSize{120, 34};
constexpr Size cornerButtonSize{30, 30};
// From the box's corner to the middle of the button that reaches out of it.
constexpr double cornerInset = 8;

// A row of a given height, whatever is drawn in it.
class Row final : public Group {
public:
    explicit Row(Size size) : size_(size) {}

    // A row whose content is all hidden takes no room.
    Rect localBounds() const override { return Group::localBounds().isEmpty() ? Rect{} : Rect::around({}, size_); }

private:
    Size size_;
};

} // namespace

Form::Form(Options options, Action onClose)
    : BaseView("form"), options_(std::move(options)), onClose_(std::move(onClose))
{}

double Form::rowWidth() const
{
    return options_.width - 2 * sideMargin;
}

Text& Form::addText(std::string text, std::string id)
{
    return rows_->add<Text>({}, {.text = std::move(text),
                                 .size = textSize,
                                 .color = Theme::colorsSet::darkBlueColor,
                                 .width = rowWidth(),
                                 .maxHeight = tallestText,
                                 .id = std::move(id)});
}

TextField& Form::addField(const Field& field)
{
    const double height = fieldHeight + (field.lines - 1) * textSize * TextLayout::lineSpacing;
    Group& row = addRow(height);
    const Point start = Language.leadingEdge(Rect::around({}, {rowWidth(), height}));
    double indent = 0;
    if (!field.icon.empty()) {
        row.add<Image>(start, {.name = field.icon, .size = iconSize, .anchor = Language.leadingAnchor()});
        indent = iconSize.width + gap;
    }
    if (!field.caption.empty()) {
        const double room = captionShare * rowWidth();
        row.add<Text>(start + Point{Language.mirrorX(indent), 0}, {.text = field.caption,
                                                                   .color = Theme::colorsSet::darkBlueColor,
                                                                   .maxWidth = room - gap,
                                                                   .anchor = Language.leadingAnchor()});
        indent += room;
    }
    Action onReturn = field.onReturn;
    if (!onReturn && field.lines == 1)
        onReturn = [this] { pressFirstButton(); };
    return row.add<TextField>({Language.mirrorX(indent / 2), 0}, {.size = {rowWidth() - indent, height},
                                                                  .text = field.text,
                                                                  .placeholder = field.placeholder,
                                                                  .fontSize = field.lines > 1 ? textSize : 15,
                                                                  .isMultiline = field.lines > 1,
                                                                  .isNumeric = field.isNumeric,
                                                                  .isSecure = field.isSecure,
                                                                  .maxLength = field.maxLength,
                                                                  .onBegan = [] { KeyboardAvoider.lift(); },
                                                                  .onEdit = field.onEdit,
                                                                  .onSubmit = std::move(onReturn),
                                                                  .onEnded = [] { KeyboardAvoider.drop(); },
                                                                  .id = field.id});
}

RadioButtons& Form::addChoice(RadioButtons::Options options)
{
    options.size.width = rowWidth();
    return addRow(options.size.height).add<RadioButtons>({}, options);
}

ListBox& Form::addList(ListBox::Options options)
{
    options.size.width = rowWidth();
    return addRow(options.size.height).add<ListBox>({}, options);
}

ZNButtonView& Form::addButton(Button button)
{
    return *addButtons({std::move(button)}).front();
}

std::vector<Ref<ZNButtonView>> Form::addButtons(const std::vector<Button>& buttons)
{
    Group& row = addRow(buttonSize.height);
    const double count = double(buttons.size());
    const double pitch = std::min(buttonSize.width + gap, (rowWidth() + gap) / count);
    std::vector<Ref<ZNButtonView>> views;
    for (double place = (1 - count) / 2; const Button& button : buttons) {
        const auto release = [action = button.onRelease] {
            KeyboardAvoider.dismiss();
            callIfSet(action);
        };
        views.emplace_back(row.add<ZNButtonView>(
            {Language.mirrorX(place++ * pitch), 0},
            {.imageName = button.isSecondary ? "BattleItems/next.png" : Theme::battleOutcomeButtonImage,
             .size = {pitch - gap, buttonSize.height},
             .label = button.label,
             .fontSize = 14,
             .onRelease = release,
             .id = button.id}));
        if (!firstButton_)
            firstButton_ = views.back();
    }
    return views;
}

DisplayObject& Form::addDivider()
{
    return rows_->add<Shape>({}, {.size = {rowWidth(), 1}, .fill = Theme::overlayStrokeContentBG});
}

Group& Form::addRow(double height)
{
    return rows_->add<Row>({}, Size{rowWidth(), height});
}

void Form::layOut()
{
    double bottom = headingHeight - gap;
    for (int index = 0; index < rows_->childCount(); ++index) {
        if (DisplayObject& row = rows_->child(index); row.isVisible && !row.size().isEmpty()) {
            row.y = bottom + gap + row.height() / 2;
            bottom += gap + row.height();
        }
    }
    const double height = bottom + bottomMargin;
    rows_->y = -height / 2;
    addFrame({options_.width, height});
    setScale(std::min(1.0, stage.height() / (height + cornerButtonSize.height - cornerInset)));
}

void Form::addFrame(Size size)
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

void Form::pressFirstButton() const
{
    if (firstButton_ && firstButton_->isShowing() && firstButton_->isEnabled())
        callIfSet(firstButton_->onRelease);
}
