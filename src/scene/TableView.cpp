/*
 * Keeps the running ends of all rows, from which the scroll length, the place of a row and the
 * range in sight follow. After a scroll or a change, didScroll searches that range, removes rows
 * outside it and renders the missing ones. To refresh rows already shown, the callers drop them
 * all first and let didScroll build them again.
 */
#include "scene/TableView.h"

#include "base/Strings.h"
#include "scene/Stage.h"

TableView::TableView(Options options)
    : ScrollView({.size = options.size,
                  .axis = options.axis,
                  .isReversed = options.isReversed,
                  .endMargin = options.endMargin,
                  .bounces = options.bounces,
                  .hasScrollBar = options.hasScrollBar,
                  .id = options.id}),
      options_(std::move(options))
{
    setRowCount(options_.rowCount);
}

void TableView::setRowCount(int count)
{
    // Both branches ask for the old count, so they must run before the ends are cleared.
    if (count > 0)
        welcomeLateRows();
    else if (rowCount() > 0)
        emptiedAt_ = stage.now();
    dropRowsOutside(0, 0);
    rowEnds_.clear();
    // In order, because a row starts where the one before it ends: a margin of 10 and a length of
    // 40 give ends of 50, 90 and 130.
    for (int index = 0; index < count; ++index)
        rowEnds_.push_back(rowStart(index) + options_.rowLength);
    setScrollLength(rowStart(rowCount()));
    TableView::didScroll();
}

void TableView::insertRow(std::optional<double> length)
{
    welcomeLateRows();
    rowEnds_.push_back(rowStart(rowCount()) + length.value_or(options_.rowLength));
    setScrollLength(rowEnds_.back());
    didScroll();
}

void TableView::reloadData()
{
    dropRowsOutside(0, 0);
    didScroll();
}

Group* TableView::row(int index) const
{
    const auto found = rows_.find(index);
    return found == rows_.end() ? nullptr : found->second.get();
}

void TableView::scrollToRow(int index, int time, Action onComplete)
{
    // An index past the last row leads to the end of the list. Without the start margin taken off,
    // row 0 would not give offset 0.
    scrollTo(rowStart(std::clamp(index, 0, rowCount())) - options_.startMargin, time, std::move(onComplete));
}

void TableView::didScroll()
{
    const auto rowAt = [this](double distance) {
        return int(std::ranges::upper_bound(rowEnds_, distance) - rowEnds_.begin());
    };
    // With ends at 40, 80 and 120, offset 40 and a window of 60, this gives first 1 and last 3, so
    // rows 1 and 2. A row that ends exactly at the offset is out.
    const int first = rowAt(offset());
    const int last = rowAt(offset() + windowLength()) + 1;
    dropRowsOutside(first, last);
    for (int index = first; index < std::min(last, rowCount()); ++index)
        if (!rows_.contains(index))
            render(index);
}

// They can be touched at once.
void TableView::welcomeLateRows()
{
    if (rowCount() > 0 || emptiedAt_ == stage.now() || !isShowing())
        return;
    // The last ones may still be fading in.
    content.alpha = 0.1;
    stage.moveTo(content, {.time = 150, .alpha = 1, .isBrisk = true});
}

void TableView::render(int index)
{
    const double length = rowEnds_[index] - rowStart(index);
    Group& row = content.add<Group>(placeAt(rowStart(index) + length / 2));
    // Noted before onRowRender runs, so that row(index) already finds it there.
    rows_[index] = row;
    row.id = concat(id, ".row", index);
    row.touchArea = Rect::around({}, options_.axis == Axis::Vertical ? Size{width(), length} : Size{length, height()});
    if (options_.onRowPress) {
        row.onTouch = [this, index](const Touch& touch) {
            if (touch.phase == TouchPhase::Began)
                options_.onRowPress(index);
            return false;
        };
    }
    if (options_.onRowTap)
        row.onTap = [this, index] { options_.onRowTap(index); };
    callIfSet(options_.onRowRender, row, index);
}

// Keeps the rows from `first` up to, but without, `last`.
void TableView::dropRowsOutside(int first, int last)
{
    // A copy, because erasing from the map that the loop walks over would invalidate its iterator.
    const auto rows = rows_;
    for (const auto& [index, row] : rows) {
        if (index >= first && index < last)
            continue;
        rows_.erase(index);
        row.remove();
    }
}
