#pragma once

#include "ui/ZNButtonView.h"

// The switch that makes the player a trainer, or no longer one.
class TrainerStatusButtonView final : public ZNButtonView {
public:
    // `callbackFunction` runs after each change that the server has made.
    explicit TrainerStatusButtonView(Action callbackFunction);

    // Shows one of its two looks.
    void setStatus(bool isTrainer);
    // The tutorial presses it next, and lets the player only say yes.
    bool isTutorial = false;
    // The last wish has found no connection.
    bool isOffline = false;

private:
    void alert();
    void performAPICall(bool wanted);

    Action callbackFunction_;
};
