#pragma once

#include "platform/Platform.h"
#include "ui/ZNButtonView.h"

// Lies over the picture of a resting card: the cool-off button, the time that is left and the price.
class CardCooldownView : public BaseView {
public:
    struct Options {
        // Of the picture.
        double side = 0;
        std::string goldIcon{};
        Action onRelease{};
    };

    explicit CardCooldownView(const Options& options);

    Ref<ZNButtonView> cooldownViewButton;

    void show(Seconds remaining, std::int64_t cost);
    // Busy, the button stands alone and can't be pressed.
    void setBusy(bool isBusy);
    // Busy, with the button turning in the middle, until it is no longer busy.
    void spin();

private:
    Text& addRow(const std::string& icon, double y, const std::string& id);

    Ref<Group> rows_;
    Ref<Text> cooldownTimeLabel_;
    Ref<Text> cooldownCostLabel_;
    Life spinning_{life};
};
