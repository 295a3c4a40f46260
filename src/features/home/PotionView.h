#pragma once

#include "features/home/BuildingPage.h"

// The lab, which sells potion for gold: one at a time, or as much as there is room for.
class PotionView : public BuildingPage {
public:
    PotionView();

private:
    std::optional<std::string> lockNotice() const override;
    void refresh(Pace pace) override;
    ZNMultilineButtonView& addButton(int index, const std::string& label, Action onRelease, const std::string& id);
    void buyOne();
    void offerFillUp();
    // Without an amount, up to the brim.
    void buy(std::optional<int> amount, const std::string& busyText);

    FigureRow& stock_;
    FigureRow& price_;
    ZNProgressBarView& potionBar_;
    ZNMultilineButtonView& increasePotionByOne_;
    ZNMultilineButtonView& fillOutPotions_;
};
