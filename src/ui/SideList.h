#pragma once

#include "scene/TableView.h"
#include "ui/BaseView.h"

// A list down the side of a page on which the language begins. One row is chosen, and the page shows it beside the
// list. It lies at the page's origin.
class SideList : public BaseView {
public:
    struct Row {
        std::string name{};
        // It may be one that has to be downloaded, or none.
        std::string icon{};
        Size iconSize{36, 36};
        bool isFaded = false;
        // In small letters beneath the name.
        std::string note{};
    };

    struct Options {
        // All of the page.
        Rect body{};
        // A finger has come down on a row, which is chosen by then.
        std::function<void(int index)> onChoose{};
        // Otherwise the rows can't be pressed until the page has chosen one.
        bool canBePressedAtOnce = false;
        // The list is this with ".list", and its rows with ".row0", ".row1" and so on.
        std::string id{};
    };

    explicit SideList(const Options& options);

    Ref<TableView> table;

    // What the list leaves of the page.
    Rect rest() const { return rest_; }

    // The choice stays as far as there is still such a row.
    void showRows(std::vector<Row> rows);
    // None until the page or a finger has chosen one.
    std::optional<int> chosen() const { return chosen_; }
    // As a finger would.
    void choose(int index);

private:
    void render(Group& group, int index) const;

    std::function<void(int index)> onChoose_;
    Rect rest_;
    std::vector<Row> rows_;
    std::optional<int> chosen_;
};
