#pragma once

#include "ui/ZNButtonView.h"

// Shows one item of a short list, between two arrows that step to its neighbours. In Persian the next is on the left.
//
//     add<ZNCarouselView>(place, {.contents = {{.id = 1, .addView = ZNCarouselView::text(Language["Open"])}, ...}});
class ZNCarouselView : public BaseView {
public:
    // Draws an item around the origin of the group.
    using ViewMaker = std::function<void(Group&)>;

    struct Item {
        // Its place, from 1. Those beyond a gap are left out.
        int id = 0;
        ViewMaker addView{};
        // A touch ends on it while it is the shown one.
        Action touchCallback{};
        // It has become the shown one. For the first, that is before the carousel's constructor returns.
        Action actionCallback{};
    };

    struct Options {
        std::vector<Item> contents{};
        int activeID = 1;
        Size arrowSize{60, 60};
        // Between the widest item and each arrow.
        double paddingAmount = 15;
        // The arrows are this with ".left" and ".right".
        std::string id{};
    };

    static ViewMaker text(std::string value, double fontSize = 18, Color color = Palette::blackColor);
    static ViewMaker image(std::string name, Size size);

    explicit ZNCarouselView(const Options& options);

    Ref<ZNButtonView> leftArrow;
    Ref<ZNButtonView> rightArrow;

    int currentViewID() const { return currentViewID_; }
    // Changes only what can be seen.
    void setCurrentView(int itemId);

    // Each arrow is enabled if there is an item on its side, and dimmed otherwise.
    void updateArrows();
    // Until `updateArrows`. They look as before.
    void setDisable();

    // Nothing in the game calls these, for the arrows step by themselves.
    void gotoNextView() { stepTo(currentViewID_ + 1); }
    void gotoPreviousView() { stepTo(currentViewID_ - 1); }

private:
    bool has(int itemId) const { return itemId >= 1 && itemId <= std::ssize(contents_); }
    void addItem(const Item& item);
    // Those after the shown one are where a line ends.
    static int stepTowards(double x);
    ZNButtonView& addArrow(const std::string& side, double x, Size size);
    void stepTo(int itemId);
    void fade(int itemId, double alpha);

    // Both in the order of the ids.
    std::vector<Item> contents_;
    std::vector<Ref<Group>> mainViews_;
    int currentViewID_;
};
