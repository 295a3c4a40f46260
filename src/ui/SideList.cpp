/*
 * Builds a scrolling table at the leading edge of a page, with a separator beside it, and works
 * out the rectangle that is left over. The page hands its rows to `showRows`. A press, or the page
 * itself, goes through `choose`, which keeps the index, redraws the table and tells the page. The
 * table draws through `render`, which reads `rows_` and `chosen_`, so both must be current before
 * the table is told of a change.
 */
#include "ui/SideList.h"

#include "core/CachedImageView.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "scene/Shape.h"
#include "scene/Text.h"

namespace {

constexpr Size rowSize{165, 42};
constexpr double margin = 5;
// The last row can be drawn clear of the chat or help button in the corner.
constexpr double cornerRoom = 30;
constexpr double separatorWidth = 3;
constexpr double iconRoom = 52;
constexpr double plainStart = 14;
constexpr double fadedAlpha = 0.5;

} // namespace

SideList::SideList(const Options& options) : BaseView(options.id + ".list"), onChoose_(options.onChoose)
{
    const Rect body = options.body;
    const auto at = [&](double x) { return Language.leadingEdge(body) + Point{Language.mirrorX(x), 0}; };
    // `chosen_` is read at the press and not here, so a locked list opens up with the page's first
    // `choose`.
    const auto press = [this, always = options.canBePressedAtOnce](int index) {
        if (always || chosen_)
            choose(index);
    };
    table = add<TableView>(at(rowSize.width / 2), {.size = {rowSize.width, body.height},
                                                   .rowLength = rowSize.height,
                                                   .startMargin = margin,
                                                   .endMargin = cornerRoom,
                                                   .hasScrollBar = true,
                                                   .onRowRender = [this](Group& row, int index) { render(row, index); },
                                                   .onRowPress = press,
                                                   .id = options.id});
    add<Shape>(at(rowSize.width + separatorWidth / 2),
               {.size = {separatorWidth, body.height}, .fill = Palette::greenColorSceneBorder});

    // On a page 400 wide, 165 + 3 = 168 are taken. The rest is 232 wide about a middle at 284, and
    // so reaches from 168 to 400.
    const double taken = rowSize.width + separatorWidth;
    rest_ = Rect::around(at((body.width + taken) / 2), {body.width - taken, body.height});
}

void SideList::showRows(std::vector<Row> rows)
{
    // The rows must be in place before the table hears of their count, for `render` indexes them
    // unchecked. An empty choice compares as less than any number and stays empty; one that has
    // lost its row is dropped without a call of `onChoose_`.
    rows_ = std::move(rows);
    if (chosen_ >= std::ssize(rows_))
        chosen_.reset();
    table->setRowCount(int(rows_.size()));
}

void SideList::choose(int index)
{
    if (index < 0 || index >= std::ssize(rows_))
        return;
    chosen_ = index;
    // The new background is asked for before the page reacts. Choosing the same row again also
    // calls back.
    table->reloadData();
    callIfSet(onChoose_, index);
}

void SideList::render(Group& group, int index) const
{
    const Row& row = rows_[index];
    const Size size{rowSize.width - 2 * margin, rowSize.height};
    const double alpha = row.isFaded ? fadedAlpha : 1;
    if (index == chosen_)
        group.add<Image>({}, {.name = "cell_background_selected.png", .size = size, .id = group.id + ".chosen"});
    else
        group.add<Image>({}, {.name = "cell_background.png", .size = size}).alpha = alpha;

    const double start = -size.width / 2;
    // Within its margins a row is 155 wide. Beside an icon the text gets 155 - 52 - 5 = 98,
    // without one 155 - 14 - 5 = 136.
    const double textStart = row.icon.empty() ? plainStart : iconRoom;
    if (!row.icon.empty())
        group
            .add<CachedImageView>({Language.mirrorX(start + iconRoom / 2), 0},
                                  {.name = row.icon, .size = row.iconSize, .id = group.id + ".icon"})
            .alpha = alpha;
    const auto write = [&](const std::string& text, double y, double fontSize, const char* part) {
        group
            .add<Text>({Language.mirrorX(start + textStart), y}, {.text = text,
                                                                  .size = fontSize,
                                                                  .color = Palette::darkBlueColor,
                                                                  .maxWidth = size.width - textStart - margin,
                                                                  .anchor = Language.leadingAnchor(),
                                                                  .id = group.id + part})
            .alpha = alpha;
    };
    write(row.name, row.note.empty() ? 0 : -6, 12, ".name");
    if (!row.note.empty())
        write(row.note, 9, 10, ".note");
}
