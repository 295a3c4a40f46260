/*
 * Draws a framed, scrolling list whose rows are made on demand. The table asks for a row by index,
 * and the render callback passes that on to the maker last given to `showRows`. `showTexts` is a
 * ready-made maker for plain strings.
 */
#include "ui/ListBox.h"

#include "core/Language.h"
#include "scene/Shape.h"
#include "scene/Text.h"
#include "ui/Theme.h"

namespace {

constexpr double padding = 8;

} // namespace

ListBox::ListBox(const Options& options) : BaseView(options.id)
{
    add<Shape>({}, {.size = options.size,
                    .radius = 8,
                    .fill = Theme::overlayContentBG,
                    .stroke = Theme::overlayStrokeContentBG,
                    .strokeWidth = 2});
    // The part of a row that its content may use, centred on the row's origin: full height, but
    // with padding at the sides.
    const Rect room = Rect::around({}, {options.size.width - 2 * padding, options.rowHeight});
    const auto render = [this, room](Group& row, int index) {
        // Each row draws the line above itself, so the first has none and lines stand only between
        // rows.
        if (index > 0)
            row.add<Line>({room.left(), room.top()}, {.by = {room.width, 0}, .color = Theme::overlayStrokeContentBG});
        makeRow_(row, room, index);
    };
    table = add<TableView>({}, {.size = {options.size.width - 4, options.size.height - 4},
                                .rowLength = options.rowHeight,
                                .hasScrollBar = true,
                                .onRowRender = render,
                                .onRowTap = options.onRowTap});
    table->fadeAtEnds();
    emptyText_ = add<Text>({}, {.text = options.emptyText,
                                .color = Palette::middleBlueColor,
                                .width = room.width,
                                .maxHeight = options.size.height - padding,
                                .id = id + ".empty"});
    // Hidden until `showRows` is given a count of 0, so a list that hasn't been filled yet doesn't
    // claim to be empty.
    emptyText_->isVisible = false;
}

void ListBox::showRows(int count, RowMaker makeRow)
{
    // Must be set before the row count, since the table may ask for rows as soon as it has one.
    makeRow_ = std::move(makeRow);
    table->setRowCount(count);
    emptyText_->isVisible = count == 0;
}

void ListBox::showTexts(std::vector<std::string> texts)
{
    // Taken beforehand, because the call below moves `texts` into the callback, which then owns
    // the strings for as long as rows may be drawn.
    const int count = int(texts.size());
    showRows(count, [texts = std::move(texts)](Group& row, const Rect& room, int index) {
        row.add<Text>(Language.leadingEdge(room), {.text = texts[index],
                                                   .color = Palette::darkBlueColor,
                                                   .maxWidth = room.width,
                                                   .maxHeight = room.height,
                                                   .anchor = Language.leadingAnchor()});
    });
}
