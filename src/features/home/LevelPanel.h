#pragma once

#include "ui/ZNButtonView.h"
#include "ui/ZNNumberLabelView.h"

// The player's level, its bar and the gold, on a button that leads to the profile. It turns golden in the golden hour,
// which it counts down and ends.
class LevelPanel : public Group {
public:
    LevelPanel();

    void refresh();
    // With effects only if there is something new.
    void updateGold(Pace pace);
    // Coins spring up at a point of the screen and fly into the gold's icon: the more gold, the more of them.
    void catchCoins(Point from, std::int64_t gold);

private:
    void bonusTimer();
    void throwCoin(Point from, int delay);

    Ref<ZNButtonView> button_;
    Ref<Text> levelNumber_;
    Ref<Image> barFill_;
    Ref<Image> goldIcon_;
    Ref<ZNNumberLabelView> goldLabel_;
    std::int64_t shownGold_ = 0;
    Ref<DifferenceLabel> difference_;
    Ref<Group> goldenHour_;
    Ref<Text> goldenTime_;
};
