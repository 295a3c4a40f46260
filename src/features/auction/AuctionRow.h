#pragma once

#include "features/auction/AuctionItem.h"
#include "ui/BaseView.h"

// A lot as the auction lists it: its card, who sells it, who leads, its price and time, and a button while it is open.
class AuctionRow : public BaseView {
public:
    static constexpr double height = 66;

    struct Options {
        AuctionItem item{};
        double width = 0;
        // One that the player sells. It has the button that ends the sale in place of the one for a bid.
        bool isOwnSale = false;
        Action onPress{};
    };

    explicit AuctionRow(const Options& options);

    // What a menu about the lot points at.
    Ref<DisplayObject> picture;

private:
    void addPicture(const BaseCard& card);
    void addNames(const BaseCard& card);
    void addPrice();
    void addTimeAndButton();
    Point at(double x, double y = 0) const;

    Options options_;
    const bool isOpen_;
    // Of the column with price, time and button.
    const double columnWidth_;
};
