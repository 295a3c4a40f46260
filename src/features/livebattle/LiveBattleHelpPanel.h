#pragma once

#include "features/livebattle/LiveBattle.h"
#include "scene/Shape.h"
#include "ui/ZNMultilineButtonView.h"

// With this the player calls his tribe to the battle, once and for a price. A bar shrinks until it is too late.
class LiveBattleHelpPanel : public BaseView {
public:
    struct Options {
        Size size{};
    };

    explicit LiveBattleHelpPanel(const Options& options);

    void update(const LiveBattle& battle);

    // For the lesson's light.
    DisplayObject& button() const { return *requestHelpButton_; }

private:
    void showTimeLeft(Seconds left);
    void requestHelpButtonPressed();
    void swing();

    // Full, it is as high as this.
    double barHeight_ = 0;
    Ref<Shape> helpTimeRect_;
    Ref<ZNButtonView> requestHelpButton_;
    Ref<ZNMultilineButtonView> helpCostLabel_;
    // Nothing in a practice, whatever the label says.
    std::int64_t helpCost_ = 0;
    std::optional<Seconds> shownTime_;
    // The server hasn't answered yet.
    bool isAsking_ = false;
    bool isSwinging_ = false;
};
