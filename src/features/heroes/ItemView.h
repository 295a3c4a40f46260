#pragma once

#include "model/ItemModel.h"
#include "scene/Image.h"
#include "ui/BaseView.h"

enum class ItemState { locked, forSale, owned, worn, justBought };

// The icon of a hero item, centred on its position. Whoever makes it says what a touch does.
class ItemView : public BaseView {
public:
    enum class Backdrop { none, circle, square };

    struct Options {
        int itemId = 0;
        double side = 100;
        Backdrop backdrop = Backdrop::none;
        std::string id{};
    };

    explicit ItemView(const Options& options);

    int itemId() const { return itemId_; }

    // A new icon shows no state.
    void setStatusOfItem(ItemState state);
    // The state that the player's item is in.
    void determineStatusOfItem();

    // Dims it a little, and swallows all touches on it.
    void disableTouch();
    void enableTouch() { hiddenCircle_.remove(); }

    Rect localBounds() const override { return Rect::around({}, {side_, side_}); }
    bool covers(Point point) const override { return localBounds().contains(point); }

private:
    void addMark(Color shade, const char* imageName, double share, const char* name);

    int itemId_;
    double side_;
    // Beneath the picture and above it.
    Ref<Group> ground_;
    Ref<Group> status_;
    Ref<Image> picture_;
    Ref<DisplayObject> hiddenCircle_;
};

// What the player can do with an item. Never `justBought`.
ItemState stateOf(const ItemModel& item);
// It is for sale, and the player has the nectar for it.
bool canBuyItem(int itemId);
