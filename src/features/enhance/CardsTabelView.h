#pragma once

#include "scene/TableView.h"
#include "ui/BaseView.h"

#include <set>

// A scrolling column of the player's cards to pick from, the weakest first, centred on its position. Cards at work and
// the active hero are never listed. It sets no limit to the marks; what they mean is up to its owner.
class CardsTabelView : public BaseView {
public:
    using Handler = std::function<void(int cardId)>;

    static constexpr double rowWidth = 150;

    struct Options {
        double height = 0;
        // Free room below the last row.
        double endMargin = 0;
        // Otherwise a tap is only reported.
        bool selectable = true;
        Handler didSelectedRow{};
        Handler didDeselectedRow{};
        // At every tap, after those two.
        Handler didPressRowWithCardId{};
    };

    explicit CardsTabelView(Options options);

    // Those of these cards that get a row, in the rows' order.
    static std::vector<int> sortCardsWithPower(std::vector<int> cardIds);

    // From the top, and without marks.
    void reloadTabelWithNewContent(const std::vector<int>& cardIds);
    const std::vector<int>& sortedCardKeys() const { return sortedCardKeys_; }
    // The card's row, scrolled to if need be. Null if the list lacks it.
    Group* bringIntoSight(int cardId) const;

    Ref<TableView> list;

private:
    void onRowRender(Group& row, int index) const;
    void onRowTouch(int index);

    Options options_;
    std::vector<int> sortedCardKeys_;
    std::set<int> selected_;
};
