#pragma once

#include "features/livebattle/LiveBattle.h"
#include "ui/BaseView.h"

class SelectableCard;
class TableView;

// The player's cards along the bottom of the board, heroes first. He considers one at a time, and may cool off those
// that rest. Cards that he has played are greyed out.
class BattleHand : public BaseView {
public:
    struct Options {
        Size size{};
        // Cards that rest can be played all the same.
        bool isPractice = false;
        // Another card is considered, or none.
        Action onSelect{};
    };

    explicit BattleHand(const Options& options);

    void update(const LiveBattle& battle);

    // The card that he considers, or 0.
    int selected() const { return selected_; }
    void deselect();
    // Null while it is out of sight.
    SelectableCard* view(int cardId) const;
    // In content coordinates; nothing while it is out of sight.
    std::optional<Point> placeOf(int cardId) const;
    // His strongest hero, or his strongest fruit; 0 if he has none to play.
    int strongest(bool isHero) const;
    // Scrolls until the card lies as near as can be to that place.
    void bringTo(int cardId, double contentX);
    // For the lesson: no finger can move it from there.
    void holdInMiddle(int cardId);

private:
    void addCard(Group& cell, int index);
    static void putAway(SelectableCard& card);
    static void takeBack(SelectableCard& card);
    void select(int cardId);
    bool isOut(int cardId) const;

    Action onSelect_;
    bool isPractice_;
    double cardHeight_;
    double pitch_;
    std::vector<int> ids_;
    std::map<int, Ref<SelectableCard>> views_;
    Ref<TableView> scroller_;
    // Played, or a hero beside the one that fights.
    std::set<int> out_;
    int selected_ = 0;
};
