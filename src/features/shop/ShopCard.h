#pragma once

#include "ui/ZNMultilineButtonView.h"
#include "ui/ZNTimerIndicator.h"

// What a product, a bundle and a step of the ladder are shown on: a picture, a few words beneath it, a title above the
// card and a button on its lower edge. Its position is the middle of the card. Whatever is left out isn't there.
class ShopCard : public BaseView {
public:
    static constexpr Size fullSize{128, 185};
    // From one card of a row to the next.
    static constexpr double pitch = 140;

    struct Options {
        // Texts and button follow the width.
        Size size = fullSize;
        // With the golden rim of an offer.
        bool isSpecial = false;
        std::string title{};
        std::string image{};
        // It is fitted into this, as far as the card has room.
        Size imageSize{100, 100};
        std::string description{};

        // The button has either a label, or a price with its icon.
        std::string label{};
        std::optional<std::int64_t> price{};
        std::string priceIcon = Theme::goldIconImage;
        Action onRelease{};
        // Its parts are named after it: "pack1.buy", "pack1.description", "pack1.countdown".
        std::string id{};
    };

    explicit ShopCard(const Options& options);

    Ref<Image> box;
    Ref<Image> image;
    Ref<Text> description;
    Ref<ZNButtonView> buyButton;

    // At the foot of the picture. It hides when the time is past.
    ZNTimerIndicator& addCountdown(Seconds endTime);
    // A disabled card has a grey button.
    void setEnabled(bool isEnabled) const { buyButton->setGreyed(!isEnabled); }

protected:
    // Between the picture and the button.
    Rect textRoom() const;

private:
    void addImage(const Options& options);
    void addButton(const Options& options);

    Rect face_;
    double scale_;
};
