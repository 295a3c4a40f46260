#pragma once

#include "model/Offers.h"
#include "ui/ZNTimerIndicator.h"

// The offers' buttons on the home screen. Each goes by itself when its time is up.

class LadderButton final : public ZNTimeIndicatorButton {
public:
    explicit LadderButton(const Ladder& ladder);

    // Fades it out. Nothing in the game calls it.
    void removeLadderButton();
};

// It jumps, except while its bundle is being looked at.
class BundleButton final : public ZNTimeIndicatorButton {
public:
    explicit BundleButton(const Bundle& bundle);

    bool standsFor(const Bundle& bundle) const { return bundle.id == bundleId_ && bundle.endTime == endTime_; }
    // Fades it out if its bundle has been bought, and else removes it at once.
    void removeBundleButton();

private:
    void release() override;
    void jump();

    int bundleId_;
    Seconds endTime_;
    Life jumping_{life};
};
