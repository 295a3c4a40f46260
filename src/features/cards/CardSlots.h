#pragma once

#include "ui/BaseView.h"

// Places for a few of the player's cards, in rows, centred on its position: a building's workers, or a deck.
class CardSlots : public BaseView {
public:
    static constexpr Size slotSize{60, 80};

    struct Options {
        int count = 4;
        int columns = 4;
        // Rows run from the right.
        bool isReversed = false;
        std::function<void(int cardId)> onCardTap{};
        // With it, a free slot invites with a plus.
        Action onFreeSlotTap{};
        // Otherwise it may show, faintly, what belongs into it.
        std::string freeSlotIcon{};
        // The slots are named after it, from 1: "slot1".
        std::string name = "slot";
    };

    explicit CardSlots(Options options);

    // The cards take the slots from the first on. Of the others, those beyond the limit are locked.
    void show(const std::vector<int>& cardIds, int limit);
    // The middle of a slot, counted from 0.
    Point place(int index) const;
    // What is added to it lasts until the next `show`.
    Group& slot(int index) const { return static_cast<Group&>(child(index)); }

    Rect localBounds() const override;

private:
    int rows() const { return (options_.count + options_.columns - 1) / options_.columns; }
    void addCard(Group& slot, int cardId) const;
    void addFreeSlot(Group& slot) const;

    Options options_;
};
