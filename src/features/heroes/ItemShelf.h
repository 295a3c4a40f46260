#pragma once

#include "features/heroes/ItemView.h"
#include "scene/ScrollView.h"
#include "ui/ZNCarouselView.h"

// All hero items, a category at a time and the cheapest first, with the carousel of the categories above them. Its
// position is the middle of its lower edge.
class ItemShelf : public BaseView {
public:
    struct Options {
        double width = 0;
        std::function<void(int itemId)> onItemTap{};
    };

    explicit ItemShelf(const Options& options);

    Ref<ZNCarouselView> itemTypeCarousel;

    // Null for an item that the table lacks.
    ItemView* icon(int itemId) const;
    // That of the cheapest item of the first category, if there is one.
    ItemView* firstIcon() const { return firstIcon_.get(); }
    void makeItemsTouchEnable(bool isEnabled);

private:
    void addScroller(int category, const Options& options);
    void showScroller(int category);

    std::map<int, Ref<ScrollView>> itemScrollers_;
    std::map<int, Ref<ItemView>> allItems_;
    Ref<ItemView> firstIcon_;
};
