#pragma once

#include "ui/ZNButtonView.h"

// The buttons of what runs for a time: the bundle, the ladder, the chance box and the store's competition.
class HomeOffers : public Group {
public:
    // Shows those that run now.
    void refresh();
    // Of the bundle's button.
    void setEnabled(bool isEnabled);

private:
    void createBundleButton();
    void createLadderButton();
    void createWheelOfFortuenBotton();
    void createStoreCompetitionButton();

    Ref<ZNButtonView> bundleButton_;
    bool isEnabled_ = true;
};
