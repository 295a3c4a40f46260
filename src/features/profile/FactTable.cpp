/*
 * Draws a list of labels and values as rows of equal height. showRows() clears the table, gives
 * each row its own view and has createTableRowView() fill it, then adds an arrow and a tap to rows
 * with an action. Positions are measured from the leading edge that Language gives, so the layout
 * follows the direction of the language.
 */
#include "features/profile/FactTable.h"

#include "core/Language.h"
#include "core/Palette.h"
#include "core/Toolbox.h"
#include "scene/Shape.h"
#include "scene/Text.h"
#include "ui/AudioManager.h"
#include "ui/Theme.h"

namespace {

constexpr double rowGap = 3;
constexpr double padding = 3;
constexpr double arrowRoom = 12;
// A value of up to so many characters shrinks rather than breaks.
constexpr int longestLine = 18;

void createPointerForTouchRow(Group& view, const Rect& room)
{
    constexpr double arm = 4;
    const Point tip = Language.trailingEdge(room.grown(-6));
    // Two strokes run back from the tip, one up and one down, and make the arrowhead. mirrorX
    // turns it with the language.
    for (const double rise : {-arm, arm})
        view.add<Line>(tip, {.by = {Language.mirrorX(-arm), rise}, .width = 2, .color = Palette::brightBlueColor});
}

} // namespace

void FactTable::showRows(const std::vector<Row>& rows)
{
    // The new rows may use the same ids, so the old ones go first.
    removeChildren();
    const double pitch = options_.size.height / double(rows.size());
    const Rect room = Rect::around({}, {options_.size.width, pitch - rowGap});
    // Positions are row centres around the table's own centre. With a height of 100 and 4 rows the
    // pitch is 25, each row is 22 high, and y runs -37.5, -12.5, 12.5, 37.5. Without rows the loop
    // does nothing.
    for (double y = (pitch - options_.size.height) / 2; const Row& row : rows) {
        auto& view = add<BaseView>({0, std::exchange(y, y + pitch)}, row.key);
        createTableRowView(view, room, row);
        if (!row.onTap)
            continue;
        createPointerForTouchRow(view, room);
        // Keeps its own copy of the action, since the rows belong to the caller and may be gone
        // when the tap comes.
        view.onTap = [action = row.onTap] {
            AudioManager.playEffect(Theme::buttonTouchSoundName);
            action();
        };
    }
}

void FactTable::createTableRowView(Group& view, const Rect& room, const Row& row) const
{
    constexpr double radius = 6;
    const double labelWidth = options_.labelShare * room.width;
    // A row 200 wide with a share of 0.5 gives the label 100 and the value 100, or 88 if there is
    // an arrow.
    const double valueWidth = room.width - labelWidth - (row.onTap ? arrowRoom : 0);
    // Gives the point at that distance from the leading edge, halfway up the row.
    const auto along = [&room](double distance) {
        return Language.leadingEdge(room) + Point{Language.mirrorX(distance), 0};
    };

    view.add<Shape>({}, {.size = room.size(),
                         .radius = radius,
                         .fill = Palette::whiteColor,
                         .stroke = Theme::overlayStrokeContentBG,
                         .strokeWidth = 1.5});
    // Being 4 smaller leaves a margin of 2 all round, and the radius shrinks by the same 2 to keep
    // the corners parallel.
    view.add<Shape>(along(labelWidth / 2),
                    {.size = {labelWidth - 4, room.height - 4}, .radius = radius - 2, .fill = Palette::lightBlueColor});
    view.add<Text>(along(labelWidth / 2), {.text = Language[row.key],
                                           .size = options_.fontSize,
                                           .color = Palette::darkBlueColor,
                                           .width = labelWidth - 2 * padding,
                                           .maxHeight = room.height});
    // Counts characters, not bytes, as a letter outside ASCII takes several bytes in UTF-8. A
    // value of 18 stays on one line, one of 19 may break.
    const bool breaks = Toolbox::stringUTFLength(row.value) > longestLine;
    const double textWidth = valueWidth - 2 * padding;
    view.add<Text>(along(labelWidth + valueWidth / 2), {.text = row.value.empty() ? Language["_"] : row.value,
                                                        .size = options_.fontSize,
                                                        .color = Palette::darkBlueColor,
                                                        .width = breaks ? textWidth : 0,
                                                        .maxWidth = textWidth,
                                                        .maxHeight = room.height,
                                                        .isLeftToRight = row.isLeftToRight,
                                                        .id = row.key + ".value"});
}
