#pragma once

#include "features/adverts/AdController.h"
#include "ui/ZNButtonView.h"

// The gold chest of the home screen, which offers a video for free gold. It shows only while an advert is ready.
class AdButtonView final : public ZNButtonView {
public:
    // `onSale` runs when the player has been told of a sale that has come with his gold.
    explicit AdButtonView(Action onSale);

    // Has the networks prepare adverts, and comes out when one is there.
    void askForAdverts();
    void updateButtonUI();

private:
    void didPressAdButton();
    void didPressWatchVideo();
    void callRewardAPI();
    void didGetRewardForAdCallback(const Adverts::Reward& reward);
    void tellResult(const std::string& text, bool hasSpecialOffer);

    Action onSale_;
};
