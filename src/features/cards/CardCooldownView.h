#pragma once

#include "ui/ZNButtonView.h"

// Lies over the picture of one of the player's cards while it rests: the cool-off button, the time that is left and the
// price. It goes when the card is ready.
class CardCooldownView : public BaseView {
public:
    struct Options {
        int cardId = 0;
        // Of the picture.
        double side = 0;
        Action onRelease{};
        // After it has gone.
        Action onReady{};
    };

    explicit CardCooldownView(const Options& options);

    Ref<ZNButtonView> cooldownViewButton;

    // Sees to a failure's dialog too.
    void buyCooloff();
    // While a cool-off is being bought only the button shows, and spins.
    void animateCooldown();
    // It no longer follows the clock, and so outlasts the rest until `stopAnimatingCooldown`.
    void linger() { ticking_.end(); }
    void stopAnimatingCooldown();

private:
    Text& addRow(const std::string& icon, double y, const std::string& id);
    void click();

    int cardId_;
    Action onReady_;
    Ref<Group> rows_;
    Ref<Text> cooldownTimeLabel_;
    Ref<Text> cooldownCostLabel_;
    Life spinning_{life};
    Life ticking_{life};
};
