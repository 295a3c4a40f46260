#pragma once

#include "scene/Image.h"
#include "scene/Text.h"
#include "ui/BaseView.h"
#include "ui/Theme.h"

// The push button: a picture, perhaps with a label and a badge, that shrinks and brightens under the finger.
class ZNButtonView : public BaseView {
public:
    struct Options {
        // Empty for a button whose look its owner adds as children.
        std::string imageName = Theme::battleOutcomeButtonImage;
        // The picture's own if empty.
        Size size{};
        // It shrinks to fit the picture.
        std::string label{};
        Font font = Theme::buttonFont;
        double fontSize = Theme::buttonFontSize;
        Color labelColor = Theme::buttonFontColor;
        Point labelOffset{};
        bool isMultiLine = false;
        double textMargin = 6;
        // Empty for a silent one.
        std::string soundName = Theme::buttonTouchSoundName;
        Action onRelease{};
        // The label if empty.
        std::string id{};
    };

    struct Badge {
        std::string text{};
        // Swells once, or with `loop` for as long as it is there.
        bool animate = false;
        bool loop = false;
        // From the picture's top right corner.
        Point offset{};
        std::string imageName = Theme::buttonBadgeImage;
        Size size = Size{2, 2} * Theme::buttonBadgeRadius;
        Font font = Theme::buttonBadgeFont;
        double fontSize = Theme::buttonBadgeFontSize;
        double scaleAmount = 0.2;
    };

    explicit ZNButtonView(const Options& options);

    Action onRelease;
    // How much it shrinks while pressed, and overshoots when let go.
    double scaleDecreaseAmount = 0.1;
    // Negative darkens.
    double intensityBrightnessAmount = 0.1;

    Ref<Image> image;
    Ref<Text> label;
    Ref<Group> badge;

    // A disabled button lets touches through. It looks the same unless it is also greyed.
    void setEnabled(bool isEnabled);
    bool isEnabled() const { return isEnabled_; }
    // Disabled and grey, or enabled and in colour.
    virtual void setGreyed(bool isGreyed);

    void setLabel(std::string text);
    void setFillColor(Color color);

    // Makes the badge, or changes the text of the one that is there.
    void setBadge(const Badge& options);
    void removeBadge();
    void cancelAnimation();

    void startPulsating();
    // Nothing in the game calls it.
    void stopPulsating();

protected:
    // Of what is written on a greyed button.
    static constexpr double greyedAlpha = 0.7;

    // What a completed press does. Buttons that ask or refuse first override it.
    virtual void release() { callIfSet(onRelease); }

private:
    bool handle(const Touch& touch);
    void beginPress();
    void endPress();
    void brighten(bool isPressed);
    void scaleTo(double factor, int time, Action then = {});

    std::string soundName_;
    bool isEnabled_ = true;
    bool isFocus_ = false;
    Ref<Text> badgeLabel_;
    Life scaling_{life};
    Life badgePulse_{life};
    Life pulsing_{life};
};
