#pragma once

#include "features/cards/CardView.h"

class CardCooldownView;

// A card that takes taps, and may show that it rests.
//
//     row.add<SelectableCard>({}, {.card = {.cardId = id}, .hasCooldownView = true,
//                                  .cardSelected = [this](int cardId) { choose(cardId); }});
class SelectableCard : public CardView {
public:
    using Handler = std::function<void(int cardId)>;

    struct Options {
        CardView::Options card{};
        // A tap is only reported, as `cardSelected`. Otherwise taps select and deselect the card, unless it shows that
        // it rests.
        bool hasSimpleAction = false;
        bool selected = false;
        // While the player's card rests it shows the time, the price and the cool-off button.
        bool hasCooldownView = false;
        Handler cardSelected{};
        Handler cardDeselected{};
    };

    explicit SelectableCard(Options options);

    // Neither tells the handlers.
    void didSelect() { setSelected(true); }
    void deselected() { setSelected(false); }
    bool selected() const { return isSelected_; }

    void setSelectable(bool isSelectable) { isSelectable_ = isSelectable; }
    bool selectable() const { return isSelectable_; }
    // It is then no longer selected, and back in colour it is still not selectable.
    void disable() override;

    // Nothing unless the card rests. Once it is ready the view goes, and the card becomes selectable.
    Ref<CardCooldownView> cooldownGroup;
    // In place of buying the cool-off.
    Handler didPressCooloffButton;
    // Anew, as the card is now.
    void showCooldownView();
    void hideCooldownView();

private:
    void handleTap();
    void pressCooloffButton();
    void setSelected(bool isSelected);
    void addSelectionMark();
    void updateShade();

    bool hasSimpleAction_;
    bool isSelected_;
    bool isSelectable_ = true;
    Handler cardSelected_;
    Handler cardDeselected_;
    Ref<Group> selectedView_;
};
