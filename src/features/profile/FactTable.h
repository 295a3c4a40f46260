#pragma once

#include "ui/BaseView.h"

// Rows of a label and a value, which share the table's height. Centred on its position.
class FactTable : public BaseView {
public:
    struct Options {
        Size size{};
        // Of a row's width.
        double labelShare = 0.5;
        double fontSize = 10;
        std::string id{};
    };

    struct Row {
        // The key of its label. It is also the row's id, and with ".value" that of its value.
        std::string key;
        // An empty one is shown as missing.
        std::string value;
        // With it, the row has an arrow.
        Action onTap{};
        // For what has no letters, but must not be turned round.
        bool isLeftToRight = false;
    };

    explicit FactTable(Options options) : BaseView(options.id), options_(std::move(options)) {}

    // In place of those that were there.
    void showRows(const std::vector<Row>& rows);

private:
    void createTableRowView(Group& view, const Rect& room, const Row& row) const;

    Options options_;
};
