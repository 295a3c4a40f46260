/*
 * Draws the two panels beside the hero: his attributes, and the slots of the items he wears. The
 * attributes panel shows the values it is given, with a flash if asked. The items panel finds a
 * slot for each new item, frees that slot and puts the icon there. It doesn't touch the player's
 * data: `onFreed_` reports what was taken off or displaced, and the owner has to keep the hero's
 * list of items in step.
 */
#include "features/heroes/HeroPanels.h"

#include "core/Language.h"
#include "core/Palette.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "ui/WarningOverlay.h"

namespace {

constexpr char effectTag[] = "updateEffect";
constexpr char equipTag[] = "equipAnime";
constexpr double slotSide = 40;
constexpr double slotGap = 8;

Shape::Options panelLook()
{
    return {.size = heroPanelSize,
            .radius = 10,
            .fill = Theme::overlayContentBG,
            .stroke = Theme::overlayStrokeContentBG,
            .strokeWidth = 2};
}

// The attribute's value is the index of its title, so the titles must stay in the order of
// `HeroType`. A title is also the start of a second key: "Power Attribute" leads to "Power
// Attribute Details" for the description.
void didPressIcon(HeroType attribute)
{
    constexpr const char* titles[] = {"Power Attribute", "Wisdom Attribute", "Blessing Attribute"};
    const std::string title = titles[int(attribute)];
    scenes.showOverlay(WarningParams{.title = Language[title],
                                     .description = Language[title + " Details"],
                                     .image = concat("Heroes/", AttributeRow::nameOf(attribute), "Icon-Large.png"),
                                     .imageWidth = 130,
                                     .imageHeight = 130});
}

// Three moves, each beginning when the one before it ends, at 0, 300 and 600: the icon fades in a
// little too large, settles at its size while it dims to 0.8, and returns to full strength by 900.
void animateEquipping(ItemView& icon)
{
    constexpr int time = 300;
    icon.alpha = 0;
    // Lets the icon take touches while it is still transparent.
    icon.isHitTestable = true;
    stage.moveTo(icon, {.time = time, .scale = 1.01, .alpha = 1, .tag = equipTag});
    stage.moveTo(icon, {.time = time, .delay = time, .scale = 1, .alpha = 0.8, .tag = equipTag});
    stage.moveTo(icon, {.time = time, .delay = 2 * time, .alpha = 1, .tag = equipTag});
}

} // namespace

HeroAttributesView::HeroAttributesView() : BaseView("attributes")
{
    add<Shape>({}, panelLook());
    attributes_ = add<AttributeRow>({}, {.values = HeroAttributes{},
                                         .gains = HeroAttributes{},
                                         .plus = " + ",
                                         .layout = AttributeRow::Layout::column,
                                         .size = {heroPanelSize.width - 14, heroPanelSize.height - 10},
                                         .fontSize = 13,
                                         .onTap = didPressIcon});
    effectBackground_ = add<Shape>({}, panelLook());
    // It is added after the attributes and so lies above them. Without this it would catch the
    // taps that are meant for their icons.
    effectBackground_->ignoresTouches = true;
    effectBackground_->alpha = 0;
}

void HeroAttributesView::updateAttributes(const HeroAttributes& base, const HeroAttributes& gained, Pace pace)
{
    attributes_->show(base, gained);
    if (pace == Pace::AtOnce)
        return;
    animateBackground();
    for (const HeroType attribute : AttributeRow::attributes)
        animateAttributeIcon(attributes_->icon(attribute));
}

void HeroAttributesView::animateBackground()
{
    // A flash that is still running would go on changing the scale and alpha that are set next.
    stage.cancel(*effectBackground_);
    effectBackground_->setScale(0.5);
    effectBackground_->alpha = 1;
    stage.moveTo(*effectBackground_,
                 {.time = 450, .scale = 1.4, .alpha = 0, .easing = Easing::outCubic, .tag = effectTag});
}

// Squeezes the icon to 0.7 of its width and 1.2 of its height, then lets it return. The delay of
// the second move equals the time of the first, so they don't overlap.
void HeroAttributesView::animateAttributeIcon(DisplayObject& icon)
{
    constexpr int time = 200;
    stage.moveTo(icon, {.time = time, .xScale = 0.7, .yScale = 1.2, .easing = Easing::inBack, .tag = effectTag});
    stage.moveTo(icon, {.time = time, .delay = time, .scale = 1, .easing = Easing::inOutSine, .tag = effectTag});
}

HeroItemsView::HeroItemsView(std::function<void(int)> onFreed) : BaseView("slots"), onFreed_(std::move(onFreed))
{
    add<Shape>({}, panelLook());
    for (int slot = 0; slot < std::ssize(equippedItems_); ++slot)
        add<Shape>(
            placeOf(slot),
            {.size = {slotSide, slotSide}, .radius = 5, .stroke = Theme::overlayStrokeContentBG, .strokeWidth = 2});
}

// An id that the player's table doesn't have is ignored. The slot is freed before the new icon is
// made, so `onFreed_` hears of a displaced item while the caller can still put its own list in
// order before adding the new one.
void HeroItemsView::setItem(int itemId, Pace pace)
{
    const ItemModel* item = findRow(mainPlayer.heroItems, itemId);
    if (!item)
        return;
    const int slot = slotFor(*item);
    unequipItem(slot);
    auto& icon = add<ItemView>(placeOf(slot), {.itemId = itemId,
                                               .side = slotSide - 2,
                                               .backdrop = ItemView::Backdrop::square,
                                               .id = concat("slot", slot + 1)});
    // The slot can be held by value, as an icon stays in its slot for life: a displaced one is
    // removed, not moved.
    icon.onTouch = [this, slot](const Touch& touch) {
        if (touch.phase != TouchPhase::Cancelled)
            unequipItem(slot);
        return true;
    };
    equippedItems_[slot] = icon;
    if (pace == Pace::Animated)
        animateEquipping(icon);
}

void HeroItemsView::updateView(const std::vector<int>& itemIds)
{
    // Goes past `unequipItem` on purpose, for `onFreed_` must not hear of this. The items are only
    // out of sight while the player looks at another hero, and nobody has taken them off.
    for (const auto& icon : equippedItems_)
        icon.remove();
    for (const int itemId : itemIds)
        setItem(itemId, Pace::AtOnce);
}

Point HeroItemsView::placeOf(int slot)
{
    // Half a slot and half a gap make 24. Slots 0 and 1 are thus 24 above the panel's middle and
    // slots 2 and 3 are 24 below it, with the even ones on the side where reading starts.
    constexpr double reach = (slotSide + slotGap) / 2;
    return {Language.mirrorX(slot % 2 == 0 ? -reach : reach), slot < 2 ? -reach : reach};
}

int HeroItemsView::slotFor(const ItemModel& item) const
{
    const auto isAlike = [&item](const Ref<ItemView>& icon) {
        return icon && mainPlayer.heroItems.at(icon->itemId()).category == item.category;
    };
    // Decides what to look for: the first item of the same category if that category is full,
    // otherwise the first empty slot. With a limit of two and the slots holding A, B, A and
    // nothing, another A gets slot 0 and another B gets slot 3. If neither search finds one, slot
    // 0 is used.
    const bool isFull = std::ranges::count_if(equippedItems_, isAlike) >= Heroes::itemsPerCategory;
    const auto found =
        std::ranges::find_if(equippedItems_, [&](const auto& icon) { return isFull ? isAlike(icon) : !icon; });
    return found == equippedItems_.end() ? 0 : int(found - equippedItems_.begin());
}

// The icon is removed before `onFreed_` is called, and the local reference still tells which item
// it was. An empty slot is left alone and reported to nobody.
void HeroItemsView::unequipItem(int slot)
{
    if (const Ref<ItemView> icon = equippedItems_[slot]) {
        icon.remove();
        onFreed_(icon->itemId());
    }
}
