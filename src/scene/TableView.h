#pragma once

#include "scene/ScrollView.h"

#include <map>

// A scrolling list, down or across, whose rows exist only while they are in sight. Rows are counted from 0. Those that
// come into an empty list before the player's eyes, such as the server's answer, fade in.
class TableView : public ScrollView {
public:
    struct Options {
        Size size{};
        Axis axis = Axis::Vertical;
        bool isReversed = false;
        // A row's height; in a horizontal list its width.
        double rowLength = 40;
        int rowCount = 0;
        double startMargin = 0;
        double endMargin = 0;
        bool bounces = true;
        bool hasScrollBar = false;
        // Fills a row that comes into sight. The row's origin is its centre.
        std::function<void(Group& row, int index)> onRowRender{};
        // A touch on the row that none of its children took: when it begins, and when it turns out to be a tap.
        std::function<void(int index)> onRowPress{};
        std::function<void(int index)> onRowTap{};
        std::string id{};
    };

    explicit TableView(Options options);

    int rowCount() const { return int(rowEnds_.size()); }
    // Rows of the usual length, all rendered afresh. The offset stays as far as it can.
    void setRowCount(int count);
    // One more at the end, of the usual length unless another is given.
    void insertRow(std::optional<double> length = {});
    void deleteAllRows() { setRowCount(0); }
    // Renders the rows in sight afresh.
    void reloadData();

    // Null while that row is out of sight.
    Group* row(int index) const;
    // Brings the row to the start of the window, or as near as it can come.
    void scrollToRow(int index, int time = 0, Action onComplete = {});

private:
    void didScroll() override;
    double rowStart(int index) const { return index == 0 ? options_.startMargin : rowEnds_[index - 1]; }
    void welcomeLateRows();
    void render(int index);
    void dropRowsOutside(int first, int last);

    Options options_;
    std::vector<double> rowEnds_;
    // The frame in which the list was last emptied, perhaps only to be filled afresh.
    double emptiedAt_ = 0;
    std::map<int, Ref<Group>> rows_;
};
