#pragma once

#include "ui/ZNButtonView.h"
#include "ui/ZNNumberLabelView.h"

// A button with a price: an icon and an amount under its label, or in the middle if it has no label.
class ZNMultilineButtonView : public ZNButtonView {
public:
    struct Options {
        ZNButtonView::Options button{};
        std::int64_t subText = 0;
        std::string subImage = Theme::goldIconImage;
    };

    explicit ZNMultilineButtonView(const Options& options);

    Ref<ZNGoldLabelView> subLabel;

    void setSubText(std::int64_t value, Pace pace = Pace::AtOnce) { subLabel->setValue(value, pace); }
    void setGreyed(bool isGreyed) override;
};
