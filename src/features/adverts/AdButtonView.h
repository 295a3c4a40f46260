#pragma once

#include "features/adverts/AdController.h"
#include "ui/ZNButtonView.h"

// The gold chest of the home screen, which offers a video for free gold. It shows only while an advert is ready.
class AdButtonView final : public ZNButtonView {
public:
    struct Options {
        // The player has been told of his gold, or of a failure; and of a sale that has come with it.
        Action refreshGold{};
        Action refreshShopButton{};
    };

    explicit AdButtonView(Options options);

    // Has the networks prepare adverts, and comes out when one is there.
    void askForAdverts();
    void updateButtonUI();

private:
    void didPressAdButton();
    void didPressWatchVideo();
    void callRewardAPI();
    void didGetRewardForAdCallback(const Adverts::Reward& reward);
    void tellResult(const std::string& text, bool hasSpecialOffer);

    Options options_;
};
