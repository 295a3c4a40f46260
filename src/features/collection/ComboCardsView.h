#pragma once

#include "data/CardComboData.h"
#include "ui/ZNNumberLabelView.h"

// One combo, centred on its position: a fan of sample cards with the seal of its bonus, its cost, its rule and its
// story.
class ComboCardsView : public BaseView {
public:
    explicit ComboCardsView(Size size);

    // Of one that has yet to be discovered it shows only blank cards and a hint.
    void setValue(const CardCombo& combo, bool isDiscovered);
    // Sparkles over the texts, and then lets a ring blink around the potion until that is removed.
    Ref<DisplayObject> highlightPotion();

private:
    void addCards(const CardCombo& combo, bool isDiscovered);

    Ref<Group> cards_;
    Ref<ZNGoldLabelView> potionCostLabel_;
    Ref<Text> detailsDataLabel_;
    Ref<Text> comboExplanationLabel_;
    Rect textArea_;
};
