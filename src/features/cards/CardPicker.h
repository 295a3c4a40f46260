#pragma once

#include "features/cards/CardList.h"
#include "features/cards/CardSlots.h"
#include "ui/FigureRow.h"
#include "ui/ZNButtonView.h"

#include <set>

// Where the player picks up to four cards: first a list, and then a column with the chosen ones, some figures and a
// button. It is centred on its position. A card beyond the limit takes the place of the weakest.
//
//     picker_ = content->add<CardPicker>({}, {.size = body.size(), .onChange = [this] { showPower(); }, ...});
//     power_ = picker_->addFigure(Language["Selected Power"], "totalPower");
//     picker_->offer({.rows = rows});
class CardPicker : public BaseView {
public:
    struct Options {
        Size size{};
        double leftRoom = 3;
        std::string buttonLabel{};
        std::string buttonId{};
        Action onAccept{};
        // After each offer, and after each card that is picked or dropped.
        Action onChange{};
    };

    enum class Heroes {
        // They take slots like any card, and are the last to be pushed out.
        amongTheCards,
        // One may be picked beside the cards, and is shown in a slot of its own.
        inOwnSlot,
        // One may be marked in the list, but there is no slot for it.
        onlyMarked,
    };

    struct Offer {
        std::string title{};
        CardUtils::Rows rows{};
        std::vector<int> chosen{};
        // The slots beyond it are locked.
        int limit = 4;
        Heroes heroes = Heroes::amongTheCards;
        // Picked from the start beside the cards, and there to stay.
        int presetHero = 0;
    };

    explicit CardPicker(Options options);

    Ref<CardList> list;
    Ref<Group> column;
    Ref<Text> title;
    Ref<CardSlots> slots;
    Ref<CardSlots> heroSlot;
    Ref<ZNButtonView> button;

    // The player has picked or dropped this card, and all shows it.
    Signal<int> picked;
    Signal<int> dropped;

    // Beneath the slots and the earlier figures.
    FigureRow& addFigure(const std::string& caption, const std::string& valueId);
    // Begins a new choice.
    void offer(Offer offer);

    // Heroes first, then the stronger before the weaker.
    const std::vector<int>& chosen() const { return chosen_; }
    // The hero that has been picked beside the cards, or 0.
    int hero() const { return hero_; }
    // The player can't drop this card any more. A fifth card may still push it out.
    void keep(int cardId) { kept_.insert(cardId); }

private:
    SelectableCard::Options listCard(int cardId);
    void layOutColumn();
    void pick(int cardId);
    void drop(int cardId);
    void unmark(int cardId) const;
    void didChange();

    Action onChange_;
    // The inside of the column, in its own coordinates.
    Rect room_;
    Ref<Group> allSlots_;
    std::vector<Ref<FigureRow>> figures_;

    int limit_ = 0;
    Heroes heroes_ = Heroes::amongTheCards;
    std::vector<int> chosen_;
    int hero_ = 0;
    std::set<int> kept_;
};
