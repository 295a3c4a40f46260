#pragma once

#include "features/cards/AttributeRow.h"
#include "features/heroes/ItemView.h"
#include "ui/Pace.h"

// The two panels beside the hero. Each is centred on its position.
inline constexpr Size heroPanelSize{100, 115};

// The hero's attributes, and what its items add. A tap on one explains it.
class HeroAttributesView : public BaseView {
public:
    HeroAttributesView();

    void updateAttributes(const HeroAttributes& base, const HeroAttributes& gained, Pace pace);

private:
    void animateBackground();
    static void animateAttributeIcon(DisplayObject& icon);

    Ref<DisplayObject> effectBackground_;
    Ref<AttributeRow> attributes_;
};

// The four slots of the items that the hero wears. A touch on one takes it off.
class HeroItemsView : public BaseView {
public:
    // `onFreed` hears of each item that has been taken off or displaced.
    explicit HeroItemsView(std::function<void(int itemId)> onFreed);

    // If there are two of its category already, it displaces the first of them.
    void setItem(int itemId, Pace pace);
    void updateView(const std::vector<int>& itemIds);

private:
    static Point placeOf(int slot);
    int slotFor(const ItemModel& item) const;
    void unequipItem(int slot);

    std::function<void(int itemId)> onFreed_;
    // Row by row.
    std::array<Ref<ItemView>, 4> equippedItems_;
};
