#pragma once

#include "features/offers/OfferButtons.h"

// The buttons of what runs for a time: the bundle, the ladder, the chance box and the store's competition.
class HomeOffers : public Group {
public:
    // Shows those that run now.
    void refresh();

private:
    void createBundleButton();
    void createLadderButton();
    void createWheelOfFortuenBotton();
    void createStoreCompetitionButton();

    // It is kept through a redraw, so that its jump goes on. The others are made anew.
    Ref<BundleButton> bundleButton_;
    Group& others_ = add<Group>();
};
