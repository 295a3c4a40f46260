#pragma once

#include "core/CommonScenes.h"
#include "scene/Scene.h"
#include "ui/Pace.h"
#include "ui/ZNButtonView.h"

class GoldPill;
class ZNCurrencyHUDView;

// What the navigation bar and the tab bar share: the way back, the way to the help, and the player's money. Its origin
// is that of its screen.
class TopBar : public BaseView {
public:
    static constexpr double barHeight = 42;
    // Where a screen's own buttons stand in the bar.
    static constexpr double centreY = barHeight / 2;

    // Where the back button leads, and with what. An action takes the place of both.
    std::string previousScene;
    SceneParams backParams;
    Action backButtonAction;
    // Where the help leads back to; the current screen if empty.
    std::string currentScene;

    Ref<ZNButtonView> backButton;
    Ref<ZNButtonView> helpButton;
    // For a player with `rollingGold`. The others have a plain pill, which shows no nectar.
    Ref<ZNCurrencyHUDView> hudGold;
    // Shown in place of the player's own gold, where a lesson lends him some.
    std::optional<std::int64_t> fakeGold;

    // The room that the bar leaves of the screen, around the origin of a screen's content or of a tab's page.
    static Rect contentArea();
    // Where that origin lies on the screen.
    static Point contentCentre();

    virtual void goBack();
    void goHelp() const;
    // The help button stays as it is.
    virtual void setEnableButtons(bool isEnabled) { backButton->setEnabled(isEnabled); }
    // Without a topic, 0, there is no help button.
    void setHelpId(int helpId);

    // Shows what the player has now, of gold and of nectar. It does so at once, and then the gold is in front; or with
    // effects for what is new, which comes to the front.
    void updateGold(Pace pace);

protected:
    enum class Money { none, player, tribe };

    TopBar(std::string id, std::string previousScene, Money money);

    // The left edge of the money display, which moves with the amount; the right margin where there is none.
    double moneyLeft() const;
    virtual void layOut() = 0;

    // All that `hideItems` and its like hide.
    Group& controls = add<Group>();
    Group& moneyGroup = add<Group>();
    Group& helpGroup = add<Group>();

private:
    Money money_;
    int helpId_ = 0;
    Ref<GoldPill> pill_;
};
