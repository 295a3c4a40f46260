/*
 * Draws a small grid of slots, each with a card, free, or locked. `show` throws the old slots away
 * and builds them again from the ids and the limit, with `place` giving the position of each. The
 * size follows from the options alone, so it is known before anything is shown.
 */
#include "features/cards/CardSlots.h"

#include "base/Strings.h"
#include "features/cards/SelectableCard.h"
#include "ui/ZNButtonView.h"

namespace {

constexpr double gap = 4;
constexpr Size pitch{CardSlots::slotSize.width + gap, CardSlots::slotSize.height + gap};

void addLock(Group& slot)
{
    slot.add<Image>({}, {.name = "Buildings/GV-slot-shut.png"});
    slot.add<Image>({}, {.name = "General/GV-lock.png", .size = {34, 34}, .id = slot.id + ".lock"});
}

} // namespace

CardSlots::CardSlots(Options options) : options_(std::move(options)) {}

void CardSlots::show(const std::vector<int>& cardIds, int limit)
{
    removeChildren();
    for (int index = 0; index < options_.count; ++index) {
        auto& slot = add<BaseView>(place(index), concat(options_.name, index + 1));
        // Cards come before the limit: with three cards and a limit of 2, the third is still
        // shown, and the lock starts at the fourth slot.
        if (index < std::ssize(cardIds))
            addCard(slot, cardIds[index]);
        else if (index < limit)
            addFreeSlot(slot);
        else
            addLock(slot);
    }
}

// With four slots in two columns, index 2 is column 0 of row 1, which gives x = -0.5 * 64 = -32
// and y = 0.5 * 84 = 42. Reversing flips x alone.
Point CardSlots::place(int index) const
{
    const double x = (index % options_.columns - (options_.columns - 1) / 2.0) * pitch.width;
    return {options_.isReversed ? -x : x, (index / options_.columns - (rows() - 1) / 2.0) * pitch.height};
}

Rect CardSlots::localBounds() const
{
    // The last column and row have no gap after them: four columns measure 4 * 64 - 4 = 252.
    return Rect::around({}, {options_.columns * pitch.width - gap, rows() * pitch.height - gap});
}

void CardSlots::addCard(Group& slot, int cardId) const
{
    slot.add<SelectableCard>({}, {.card = {.size = CardSize::small, .cardId = cardId, .id = slot.id + ".card"},
                                  .hasSimpleAction = true,
                                  .cardSelected = options_.onCardTap});
}

void CardSlots::addFreeSlot(Group& slot) const
{
    constexpr char picture[] = "Buildings/GV-slot-free.png";
    // Without an action the slot is a plain picture that can't be pressed, with the faint icon if
    // one is set.
    if (!options_.onFreeSlotTap) {
        slot.add<Image>({}, {.name = picture});
        if (!options_.freeSlotIcon.empty())
            slot.add<Image>({}, {.name = options_.freeSlotIcon}).alpha = 0.45;
        return;
    }
    slot.add<ZNButtonView>({}, {.imageName = picture, .onRelease = options_.onFreeSlotTap})
        .add<Image>({}, {.name = "Buildings/GV-slot-plus.png"});
}
