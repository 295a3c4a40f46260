#pragma once

#include "scene/Text.h"
#include "ui/ZNCircularProgressBarView.h"

// The rings with which a hero's abilities are used, each once. While the owner finds out whether one is granted, and
// until the others have filled up again after it, none can be touched.
class ZNHeroAbilityButtonView : public BaseView {
public:
    struct Item {
        double size = 28;
        std::string fillImage = "General/ProgressFill.png";
        std::string label{};
        // It ends in either `touchSuccessCallback` or `touchFailureCallback`.
        Action touchCallback{};
        std::string id{};
    };

    struct Options {
        // From left to right.
        std::vector<Item> items{};
        std::string id{};
    };

    explicit ZNHeroAbilityButtonView(const Options& options);

    // The ability of that ring, from 0, has been granted. With `Pace::AtOnce` the others don't have to fill up first.
    void touchSuccessCallback(int index, Pace pace = Pace::Animated);
    // It has been refused, so any may be tried again.
    void touchFailureCallback() { touchIsActive_ = true; }

    bool isUsed(int index) const { return rings_.at(index).isTouched; }
    DisplayObject& ring(int index) const { return *rings_.at(index).view; }

private:
    struct Ring {
        Ref<ZNCircularProgressBarView> view;
        Ref<Text> label;
        Action touchCallback;
        bool isTouched = false;
    };

    void touch(int index);

    std::vector<Ring> rings_;
    bool touchIsActive_ = true;
};
