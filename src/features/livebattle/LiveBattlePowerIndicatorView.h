#pragma once

#include "scene/Image.h"
#include "scene/Text.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"

// The power bar of a live battle. From its middle a green fill grows to the left, into the player's half, or a red one
// to the right.
class LiveBattlePowerIndicatorView : public BaseView {
public:
    struct Options {
        Size size{};
        // Left free in the middle.
        double gap = 14;
        // Of the enemy's side and of the player's.
        std::string greenSideName{};
        std::string redSideName{};
        std::string id = "powerIndicator";
    };

    explicit LiveBattlePowerIndicatorView(const Options& options);

    // From -1, all the enemy's, to 1. To change sides, one fill empties before the other grows.
    void setNumber(double value, Pace pace = Pace::Animated);

private:
    struct Half {
        Ref<Image> fill;
        double length = 0;
    };

    Half addHalf(const Options& options, bool isOwn);
    Half& leading() { return isOwnLeading_ ? own_ : enemy_; }
    void grow();

    Half own_;
    Half enemy_;
    bool isOwnLeading_ = true;
    double finalValue_ = 0;
    Life moving_{life};
};
