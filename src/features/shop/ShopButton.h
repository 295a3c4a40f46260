#pragma once

#include "ui/ZNTimerIndicator.h"

// The village's shop. While a sale runs it wears the percentage and a countdown.
class ShopButton : public ZNTimeIndicatorButton {
public:
    explicit ShopButton(Action onRelease);

    // Looks at the player's sales again.
    void update();
};
