/*
 * Draws a hero item's icon and works out what the player can do with the item. The state comes
 * from ownership, wearer and unlock level in the player's table, and the icon shows it through a
 * shade, a corner mark and the picture's colour. The constructor stacks backdrop, shade group,
 * picture and mark group; later state changes only refill the two groups, so the depth order
 * holds. Blocking touches is separate from the state and lays a cover over the whole icon.
 */
#include "features/heroes/ItemView.h"

#include "core/CachedImageView.h"
#include "core/Palette.h"
#include "model/Player.h"
#include "scene/Shape.h"
#include "ui/EffectsManager.h"
#include "ui/Theme.h"

namespace {

constexpr double radius = 24;
// Of the icon's side. A square leaves its corners to the picture.
constexpr double pictureShare = 0.8;
constexpr double pictureShareInSquare = 1;
constexpr double markShare = 100.0 / 256;
constexpr double tickShare = 80.0 / 256;
constexpr Color wornColor = Palette::lightGreenColor.withAlpha(0.6);
constexpr Color missingColor = Color::black(0.25);

} // namespace

ItemState stateOf(const ItemModel& item)
{
    // Ownership comes first, so an owned item is never shown as locked, whatever its level. For
    // the others, a rarity of 3 locks level 4 and leaves level 3 for sale.
    if (item.isOwned())
        return item.assignedHeroID > 0 ? ItemState::worn : ItemState::owned;
    return mainPlayer.heroMaxRarity < item.unlock_level ? ItemState::locked : ItemState::forSale;
}

bool canBuyItem(int itemId)
{
    const ItemModel* item = findRow(mainPlayer.heroItems, itemId);
    return item && stateOf(*item) == ItemState::forSale && mainPlayer.nectar >= item->cost;
}

ItemView::ItemView(const Options& options) : BaseView(options.id), itemId_(options.itemId), side_(options.side)
{
    if (options.backdrop == Backdrop::circle)
        add<Circle>({}, {.radius = radius, .fill = Palette::heroItemBack, .stroke = Theme::ink, .strokeWidth = 2});
    else if (options.backdrop == Backdrop::square)
        add<Shape>({}, {.size = size(), .radius = 4, .fill = Palette::heroItemBack});
    ground_ = add<Group>();
    const double share = options.backdrop == Backdrop::square ? pictureShareInSquare : pictureShare;
    if (const ItemModel* item = findRow(mainPlayer.heroItems, itemId_))
        picture_ = add<CachedImageView>({}, {.name = "Heroes/Items/" + item->image + ".png", .size = size() * share});
    status_ = add<Group>();
}

void ItemView::setStatusOfItem(ItemState state)
{
    // Both groups are emptied first, so a new state replaces the old mark instead of adding to it.
    ground_->removeChildren();
    status_->removeChildren();
    if (picture_)
        picture_->isMonotone = state == ItemState::locked || state == ItemState::forSale;
    switch (state) {
    case ItemState::locked: return addMark(missingColor, "Quest/lock.png", markShare, ".locked");
    case ItemState::forSale: return addMark(missingColor, "Heroes/Items/Buy.png", markShare, ".forSale");
    case ItemState::owned: return;
    case ItemState::worn: return addMark(wornColor, "General/GV-tick.png", tickShare, ".worn");
    case ItemState::justBought: return EffectsManager.sparkle(*this, 1000, localBounds(), 20);
    }
}

void ItemView::determineStatusOfItem()
{
    if (const ItemModel* item = findRow(mainPlayer.heroItems, itemId_))
        setStatusOfItem(stateOf(*item));
}

// It covers the corners too, which belong to the icon although nothing is drawn there.
void ItemView::disableTouch()
{
    // Takes off an earlier cover, so that repeated calls don't darken the icon further or leave a
    // cover that `enableTouch` can't reach.
    enableTouch();
    auto& cover = add<Group>();
    cover.add<Circle>({}, {.radius = radius + 1, .fill = Color::black(0.1)});
    cover.touchArea = localBounds();
    cover.blockTouches();
    hiddenCircle_ = cover;
}

// The shade lies beneath the picture and the mark in a corner, so that the item can still be seen.
void ItemView::addMark(Color shade, const char* imageName, double share, const char* name)
{
    const double markSide = side_ * share;
    // Brings the mark's outer edges flush with the icon's: for a side of 100 a lock is about 39
    // wide, its centre lies 30.5 out, and its edge at 50.
    const double offset = (side_ - markSide) / 2;
    ground_->add<Circle>({}, {.radius = radius - 1, .fill = shade});
    status_->add<Image>({offset, offset}, {.name = imageName, .size = {markSide, markSide}, .id = id + name});
}
