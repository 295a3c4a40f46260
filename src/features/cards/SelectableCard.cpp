/*
 * Adds selection by tap and a resting state to a card. A tap is either passed straight to a
 * handler, or it switches the selection and then reports the new state. Selection, rest and
 * disabling all bear on what the card does next: the last two can stop a tap, and the shade is
 * worked out anew from the first two whenever one of them changes.
 */
#include "features/cards/SelectableCard.h"

#include "features/cards/CardCooldownView.h"
#include "features/cards/CardLayout.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "ui/AudioManager.h"

namespace {

constexpr Color selectionColor = Color::hex(0x2fb8ff);
constexpr Color nightColor = Color::hex(0x1c2450).withAlpha(0.55);

} // namespace

SelectableCard::SelectableCard(Options options)
    : CardView(std::move(options.card)), hasSimpleAction_(options.hasSimpleAction),
      cardSelected_(std::move(options.cardSelected)), cardDeselected_(std::move(options.cardDeselected)),
      selectedView_(add<Group>())
{
    onTap = [this] { handleTap(); };
    // This also gives `isSelected_` its first value, so it must come before the cooldown view,
    // whose update of the shade reads it.
    setSelected(options.selected);
    if (options.hasCooldownView)
        showCooldownView();
}

// ---- Choosing.

void SelectableCard::handleTap()
{
    if (!isSelectable_ || isDisabled() || (!hasSimpleAction_ && cooldownGroup))
        return;
    AudioManager.playEffect(Theme::buttonTouchSoundName);
    if (!hasSimpleAction_)
        setSelected(!isSelected_);
    // The selection has been switched by now, so the handler is that of the new state: a tap on a
    // selected card calls `cardDeselected_`. With a simple action the selection is left alone and
    // `cardSelected_` is called.
    callIfSet(hasSimpleAction_ || isSelected_ ? cardSelected_ : cardDeselected_, cardId());
}

void SelectableCard::setSelected(bool isSelected)
{
    isSelected_ = isSelected;
    selectedView_->removeChildren();
    if (isSelected)
        addSelectionMark();
    updateShade();
}

// The tick keeps to a corner, so that the chosen can still be told apart.
void SelectableCard::addSelectionMark()
{
    const double thickness = 4 * unit();
    // On a card 100 wide the tick measures 29 and is placed 11.6 in from the picture's right edge
    // and 17.4 below its top.
    const double side = width() * 0.29;
    const Rect picture = place(layout.picture);
    selectedView_->add<Shape>({}, {.size = localBounds().grown(-thickness / 4).size(),
                                   .radius = layout.corner * unit(),
                                   .fill = Color::clear(),
                                   .stroke = selectionColor,
                                   .strokeWidth = thickness});
    selectedView_->add<Image>({picture.right() - side * 0.4, picture.top() + side * 0.6},
                              {.name = "CardView/Selected.png", .size = {side, side}, .id = "selectedView"});
}

void SelectableCard::updateShade()
{
    // Rest goes before selection: a selected card that rests has the night colour and keeps its
    // mark.
    shade->fill = cooldownGroup ? nightColor : isSelected_ ? selectionColor.withAlpha(0.2) : Color::clear();
}

void SelectableCard::disable()
{
    deselected();
    isSelectable_ = false;
    CardView::disable();
}

// ---- Resting.

void SelectableCard::showCooldownView()
{
    // Taken away first, so that a second call doesn't stack two views and a card that no longer
    // rests loses its old one.
    hideCooldownView();
    const UserCard* owned = mainPlayer.card(cardId());
    if (!owned || !owned->isUnavailable())
        return;
    const Rect picture = place(layout.picture);
    // A disabled card stays closed to taps when its rest ends. For any other card this overrides
    // an earlier `setSelectable(false)`.
    const auto wake = [this] {
        isSelectable_ = !isDisabled();
        updateShade();
    };
    cooldownGroup = add<CardCooldownView>(
        picture.centre(),
        {.cardId = cardId(), .side = picture.width, .onRelease = [this] { pressCooloffButton(); }, .onReady = wake});
    updateShade();
}

void SelectableCard::pressCooloffButton()
{
    if (didPressCooloffButton)
        didPressCooloffButton(cardId());
    else
        cooldownGroup->buyCooloff();
}

void SelectableCard::hideCooldownView()
{
    cooldownGroup.remove();
    updateShade();
}
