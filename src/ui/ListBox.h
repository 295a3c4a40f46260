#pragma once

#include "scene/TableView.h"
#include "ui/BaseView.h"

// A scrolling list on a ground of its own, centred on its position. It is blank until it is given its rows, and says so
// if there are none.
class ListBox : public BaseView {
public:
    struct Options {
        Size size{0, 110};
        double rowHeight = 26;
        std::string emptyText{};
        std::function<void(int index)> onRowTap{};
        std::string id = "list";
    };
    // `room` lies around the row's origin.
    using RowMaker = std::function<void(Group& row, const Rect& room, int index)>;

    explicit ListBox(const Options& options);

    Ref<TableView> table;

    // Each takes the place of the rows that were there. `makeRow` runs whenever a row comes into sight.
    void showRows(int count, RowMaker makeRow);
    void showTexts(std::vector<std::string> texts);

private:
    RowMaker makeRow_;
    Ref<DisplayObject> emptyText_;
};
