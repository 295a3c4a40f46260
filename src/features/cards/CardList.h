#pragma once

#include "features/cards/SelectableCard.h"
#include "model/CardUtils.h"
#include "scene/TableView.h"

// The player's cards in two rows that scroll sideways, centred on its position. Only the cards in sight have a view,
// so keep what a view shows elsewhere, and tell it through `optionsFor`.
class CardList : public BaseView {
public:
    struct Options {
        Size size{};
        // Of a card that comes into sight.
        std::function<SelectableCard::Options(int cardId)> optionsFor{};
        // Free room at the left end, which is the last one in Persian.
        double leftRoom = 3;
        std::string id = "cardList";
    };

    explicit CardList(Options options);

    // Each `show` makes a new one.
    Ref<TableView> scroller;
    // A card has come into sight.
    Signal<SelectableCard&> cardShown;

    // From the start of the list.
    void show(CardUtils::Rows rows);
    // Null while the card is out of sight.
    SelectableCard* view(int cardId) const;
    // Brings the card into sight, if it isn't there already.
    void scrollTo(int cardId);

private:
    void addColumn(Group& column, int index);

    Options options_;
    // Cards shrink where two of them are higher than the list.
    double cardScale_;
    CardUtils::Rows rows_;
    std::map<int, Ref<SelectableCard>> views_;
};
