/*
 * Stacks three mascots on one spot above a countdown and shows them in turn. Each walks one round,
 * and its `onEnded` hands the turn to the next through `giveTurnTo`.
 */
#include "features/rewards/WheelOfFortuneButton.h"

#include "ui/ZNTimerIndicator.h"

WheelOfFortuneButton::WheelOfFortuneButton(Seconds endTime, Action onRelease)
    : ZNButtonView({.imageName = {}, .onRelease = std::move(onRelease), .id = "chanceBox"})
{
    for (const int colour : {1, 2, 3}) {
        auto& mascot =
            add<RizazoModel>({0, -4}, {.isLoading = true, .buttonMode = true, .colorNumber = colour, .scale = 0.52});
        mascot.id = "chanceBox.mascot";
        // A finger is meant for the button.
        mascot.onTouch = {};
        // `next` is fixed before the mascot is added, but the modulo is taken when a round ends:
        // the third has `next` 3, and 3 % 3 leads back to the first.
        mascot.view->onEnded = [this, next = mascots_.size() + 1] { giveTurnTo(next % mascots_.size()); };
        mascots_.emplace_back(mascot);
    }
    giveTurnTo(0);
    add<ZNTimerIndicator>({0, 24}, {.endTime = endTime, .id = "chanceBox.countdown"});
}

void WheelOfFortuneButton::giveTurnTo(size_t index)
{
    for (const auto& mascot : mascots_)
        mascot->isVisible = false;
    mascots_[index]->isVisible = true;
    mascots_[index]->play();
}
