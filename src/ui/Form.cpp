/*
 * Builds the rows of a form as children of `rows` and later stacks them in that order. Adding a
 * row doesn't place it: rows get their height on the page from `stackRows`, which `layOut` calls,
 * so that has to follow the last addition and each change of what is visible. Buttons and fields
 * also steer the keyboard, and the return key ends in the virtual `didPressReturn`, which a
 * subclass can redirect.
 */
#include "ui/Form.h"

#include "core/KeyboardAvoider.h"
#include "core/Language.h"
#include "scene/Shape.h"

namespace {

constexpr double gap = 8;

constexpr double textSize = 13;
constexpr double tallestText = 110;
constexpr double fieldHeight = 30;
constexpr double captionShare = 0.34;
constexpr Size iconSize{28, 28};
constexpr Size buttonSize{120, 34};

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

Text& Form::addText(std::string text, std::string id)
{
    // Stands in `rows` directly, without a `Row`, so it takes the height of the text itself.
    return rows.add<Text>({}, {.text = std::move(text),
                               .size = textSize,
                               .color = Palette::darkBlueColor,
                               .width = rowWidth_,
                               .maxHeight = tallestText,
                               .id = std::move(id)});
}

TextField& Form::addField(const Field& field)
{
    // One line is 30 high, and each further one adds the height of a line of text.
    const double height = fieldHeight + (field.lines - 1) * textSize * TextLayout::lineSpacing;
    // With a caption the field gets the other 66 percent: in a row of 248 that is 163.68.
    const double width = field.caption.empty() ? rowWidth_ : (1 - captionShare) * rowWidth_;
    Group& place = field.caption.empty() ? addRow(height) : addRow(height, field.caption);
    double indent = 0;
    if (!field.icon.empty()) {
        place.add<Image>(Language.leadingEdge(Rect::around({}, {width, height})),
                         {.name = field.icon, .size = iconSize, .anchor = Language.leadingAnchor()});
        indent = iconSize.width + gap;
    }
    // A caller's own action goes first. A field of several lines without one is left with none, so
    // that return can break the line.
    Action onReturn = field.onReturn;
    if (!onReturn && field.lines == 1)
        onReturn = [this] { didPressReturn(); };
    // The icon's room is taken from the leading side only: the field is narrower by `indent` and
    // moves by half of it, which keeps the far edge in place. With an icon, 163.68 becomes 127.68,
    // moved by 18.
    return place.add<TextField>({Language.mirrorX(indent / 2), 0}, {.size = {width - indent, height},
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
    // Overwrites the caller's width, but the height is the caller's and becomes the row's.
    options.size.width = rowWidth_;
    return addRow(options.size.height).add<RadioButtons>({}, options);
}

ListBox& Form::addList(ListBox::Options options)
{
    options.size.width = rowWidth_;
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
    // Distance between the middles of neighbours. In a row of 248, two buttons keep their full 120
    // at a pitch of 128; three get a pitch of 85.33 and shrink to 77.33, so that they still fit.
    const double pitch = std::min(buttonSize.width + gap, (rowWidth_ + gap) / count);
    std::vector<Ref<ZNButtonView>> views;
    // Counts in pitches from the middle of the row: -0.5 and 0.5 for two buttons, -1, 0 and 1 for
    // three.
    for (double place = (1 - count) / 2; const Button& button : buttons) {
        // Holds a copy of the action, for `button` refers to the caller's vector, which may be
        // gone by the time of the press. The keyboard is dismissed before the action runs.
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
        // The first button added to the whole form, secondary or not. Later rows don't change it.
        if (!firstButton)
            firstButton = views.back();
    }
    return views;
}

DisplayObject& Form::addDivider()
{
    return rows.add<Shape>({}, {.size = {rowWidth_, 1}, .fill = Theme::overlayStrokeContentBG});
}

Group& Form::addRow(double height)
{
    return rows.add<Row>({}, Size{rowWidth_, height});
}

Group& Form::addRow(double height, const std::string& caption)
{
    Group& row = addRow(height);
    const double room = captionShare * rowWidth_;
    row.add<Text>(
        Language.leadingEdge(Rect::around({}, {rowWidth_, height})),
        {.text = caption, .color = Palette::darkBlueColor, .maxWidth = room - gap, .anchor = Language.leadingAnchor()});
    // The middle of what the caption leaves: in a row of 248 the caption takes 84.32, and the rest
    // is centred at 42.16.
    return row.add<Group>({Language.mirrorX(room / 2), 0});
}

double Form::stackRows(double top)
{
    // Cancels the gap that the loop puts before each row, so the first one touches `top`. With
    // `top` 42 and rows of 30 and 34, the centres are 57 and 97 and the result is 114. Without
    // rows it is `top` less one gap.
    double bottom = top - gap;
    for (int index = 0; index < rows.childCount(); ++index) {
        // The test for an empty size drops a `Row` whose content is all hidden although the row
        // itself is visible.
        if (DisplayObject& row = rows.child(index); row.isVisible && !row.size().isEmpty()) {
            row.y = bottom + gap + row.height() / 2;
            bottom += gap + row.height();
        }
    }
    return bottom;
}

void Form::didPressReturn()
{
    KeyboardAvoider.dismiss();
}
