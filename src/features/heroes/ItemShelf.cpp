/*
 * Lays out hero items as rows of tappable icons, one horizontal scroller per item type, under a
 * carousel that picks the row to show. The constructor builds each scroller together with its
 * carousel entry, whose callback shows that scroller and hides the others. Icons are also kept by
 * item id, so that a caller can reach one of them or switch touches for all at once. Rows, prices
 * and states are read from the player's table at construction, and nothing here follows later
 * changes.
 */
#include "features/heroes/ItemShelf.h"

#include "core/Enumerations.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "model/Player.h"
#include "scene/Shape.h"

namespace {

constexpr double shelfHeight = 62;
constexpr double iconSide = 50;
constexpr double iconPitch = iconSide + 6;
constexpr double sideMargin = 8;

std::vector<int> sortItemsTableByCost(int category)
{
    std::vector<int> ids;
    for (const auto& [id, item] : mainPlayer.heroItems)
        if (int(item.category) == category)
            ids.push_back(id);
    // Stable, so items of equal cost stay in the order in which the table gave them.
    std::ranges::stable_sort(ids, {}, [](int id) { return mainPlayer.heroItems.at(id).cost; });
    return ids;
}

} // namespace

ItemShelf::ItemShelf(const Options& options) : BaseView("shelf")
{
    add<Shape>({0, -shelfHeight / 2}, {.size = {options.width, shelfHeight},
                                       .radius = 10,
                                       .fill = Theme::overlayContentBG,
                                       .stroke = Theme::overlayStrokeContentBG,
                                       .strokeWidth = 2});
    std::vector<ZNCarouselView::Item> categories;
    for (const ItemType& type : ItemTypes) {
        addScroller(type.id, options);
        categories.push_back({.id = type.id,
                              .addView = ZNCarouselView::text(Language[type.name], 15, Palette::darkBlueColor),
                              .actionCallback = [this, category = type.id] { showScroller(category); }});
    }
    itemTypeCarousel = add<ZNCarouselView>({0, -shelfHeight - 16},
                                           {.contents = categories, .arrowSize = {25, 25}, .id = "categories"});
}

ItemView* ItemShelf::icon(int itemId) const
{
    const auto found = allItems_.find(itemId);
    return found == allItems_.end() ? nullptr : found->second.get();
}

void ItemShelf::makeItemsTouchEnable(bool isEnabled)
{
    for (const auto& [id, view] : allItems_)
        isEnabled ? view->enableTouch() : view->disableTouch();
}

void ItemShelf::addScroller(int category, const Options& options)
{
    const double width = options.width - 2 * sideMargin;
    auto& scroller = add<ScrollView>({0, -shelfHeight / 2}, {.size = {width, shelfHeight},
                                                             .axis = Axis::Horizontal,
                                                             .isReversed = Language.isLanguageRightToLeft(),
                                                             .id = concat("items", category)});
    itemScrollers_[category] = scroller;

    // A few items stand in the middle.
    const std::vector<int> ids = sortItemsTableByCost(category);
    // The centre of the first icon. With a width of 300, three icons at a pitch of 56 start at
    // (132 + 56) / 2 = 94 and end at 206, around the middle 150. Ten would overflow, so the first
    // then stands half a pitch from the edge, at 28.
    double x = (std::max(0.0, width - std::ssize(ids) * iconPitch) + iconPitch) / 2;
    for (const int itemId : ids) {
        auto& view = scroller.content.add<ItemView>(
            {Language.mirrorX(x), shelfHeight / 2},
            {.itemId = itemId, .side = iconSide, .backdrop = ItemView::Backdrop::circle, .id = concat("item", itemId)});
        view.determineStatusOfItem();
        // The handler takes its own copy of the callback, because `options` is only a reference
        // and may end with the constructor.
        view.onTap = [onItemTap = options.onItemTap, itemId] { onItemTap(itemId); };
        allItems_[itemId] = view;
        x += iconPitch;
    }
    // An empty first category leaves it null, even if a later one has items.
    if (category == ItemTypes[0].id && !ids.empty())
        firstIcon_ = allItems_.at(ids.front());
}

void ItemShelf::showScroller(int category)
{
    for (const auto& [each, scroller] : itemScrollers_)
        scroller->isVisible = each == category;
}
