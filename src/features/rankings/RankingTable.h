#pragma once

#include "features/rankings/Rank.h"
#include "scene/TableView.h"
#include "ui/MoreView.h"

// The list of a page: players or tribes beneath headings, and whatever else the page puts among them. The own row is
// green. A tap on another player's offers his profile and, to the leaders of a tribe, his invitation.
class RankingTable final : public Group {
public:
    enum class Of { Players, Tribes };

    // What it shows of each row beside place and name.
    struct Columns {
        Of of = Of::Players;
        // A text key, above the values.
        const char* value = "XP";
        bool hasLevel = false;
        // Every digit, without separators. Otherwise more than a million is shortened.
        bool showsPlainValue = false;
    };

    // The best have more room, for their avatars.
    enum class Look { Large, Small };

    // `room` is the part of the page that it fills.
    RankingTable(TabContentView& page, const Rect& room, const Columns& columns);

    void clear();
    void addHeading(const std::string& text);
    // `mark` is a picture at the row's end.
    void addRow(const RankedRow& row, Look look, const std::string& mark = {});
    void addOther(double height, std::function<void(Group& row)> render);

    double rowWidth() const { return width_; }

private:
    struct Entry {
        std::function<void(Group& row)> render;
        // A player's row, and not the own one.
        std::optional<RankedRow> player{};
    };

    bool isOwn(const RankedRow& row) const;
    void append(double height, Entry entry);
    void renderHeading(Group& row, const std::string& text) const;
    void renderRow(Group& row, const RankedRow& record, Look look, const std::string& mark) const;
    void openMenu(int index);

    TabContentView& page_;
    Columns columns_;
    double width_;
    std::vector<Entry> entries_;
    Ref<TableView> list_;
    Ref<MoreView> menu_;
};
