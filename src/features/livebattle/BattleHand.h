#pragma once

#include "features/livebattle/LiveBattle.h"
#include "ui/BaseView.h"

class CardView;
class TableView;

// The player's cards along the bottom of the board, heroes first. He considers one at a time, and may cool off those
// that rest. Cards that he has played are greyed out.
class BattleHand : public BaseView {
public:
    struct Options {
        Size size{};
        // Another card is considered, or none.
        Action onSelect{};
    };

    explicit BattleHand(const Options& options);

    void update(const LiveBattle& battle);

    // The card that he considers, or 0.
    int selected() const { return selected_; }
    void deselect();
    // In content coordinates; nothing while it is out of sight.
    std::optional<Point> placeOf(int cardId) const;
    // Scrolls until the card lies as near as can be to that place.
    void bringTo(int cardId, double contentX);

private:
    void addCard(Group& cell, int index);
    static void putAway(CardView& card);
    static void takeBack(CardView& card);
    void select(int cardId);
    bool isOut(int cardId) const;
    CardView* view(int cardId) const;

    Action onSelect_;
    double cardHeight_;
    double pitch_;
    std::vector<int> ids_;
    std::map<int, Ref<CardView>> views_;
    Ref<TableView> scroller_;
    // Played, or a hero beside the one that fights.
    std::set<int> out_;
    int selected_ = 0;
};
