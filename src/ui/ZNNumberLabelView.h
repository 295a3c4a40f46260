#pragma once

#include "scene/Image.h"
#include "ui/BaseView.h"
#include "ui/Label.h"
#include "ui/Pace.h"
#include "ui/Theme.h"

// A number in short form and in the digits of the language, perhaps in a row with an icon and a remark. To change, it
// swells, counts to the new value and shrinks back.
class ZNNumberLabelView : public BaseView {
public:
    struct Options {
        std::int64_t value = 0;
        Font font = Font::Title;
        double fontSize = Theme::textStyle(5).fontSize;
        // A light one gets the dark outline.
        Color labelColor = Theme::textStyle(5).fontColor;
        // While it counts.
        std::optional<Color> labelAnimationColor{};
        // A plus before numbers above 0.
        bool showSign = false;
        // Otherwise there is room for six digits: "12,345" in place of "12K".
        bool isShort = true;
        // The number shrinks to fit this.
        double maxWidth = 0;

        // The icon, fitted into `imageSize`.
        std::string image{};
        Size imageSize{18, 18};
        // The icon's side.
        Align mode = Align::Left;
        double gap = 4;
        // On the far side of the number: "+12".
        std::string additionalText{};

        // The point of the whole row that stays in place when the number gets longer.
        Point anchor = Anchor::centre;
        double scaleIncreaseAmount = 0.3;
        int numberUpdateAnimationLength = 900;
        std::string id{};
    };

    explicit ZNNumberLabelView(const Options& options);

    // Both are read when a change begins. Without swelling the counting begins almost at once.
    double scaleIncreaseAmount;
    int numberUpdateAnimationLength;

    Ref<Text> label;
    Ref<Image> icon;

    // During a change it is the old value, until the counting has ended.
    std::int64_t value() const { return value_; }
    // A value that arrives during a change waits until that is over. Of several only the latest is shown.
    void setValue(std::int64_t value, Pace pace = Pace::Animated);
    bool isAnimating() const { return isAnimating_; }
    // Shows the target of the running change at once, and forgets a value that waits.
    void cancelAndFinishAnimation();

    // Shows any text in place of the number. The value is then the number that the text reads as, or 0.
    void setText(const std::string& text);
    void setFillColor(Color color, bool keepAnimationColor = false);

private:
    void grow();
    void count();
    void shrink();
    void animate(int time, std::function<void(double share)> onStep, Action onComplete);
    void setSwelling(double share);
    void setLabelText(double number);
    void layOut();

    Options look_;
    Ref<Text> additionalLabel_;
    std::int64_t value_;
    std::int64_t finalValue_;
    Action setQueuedValue_;
    bool isAnimating_ = false;
    double numberWidth_ = 0;
    Life change_{life};
};

// The same with the gold coin as its icon, unless it is given another.
class ZNGoldLabelView : public ZNNumberLabelView {
public:
    explicit ZNGoldLabelView(Options options);
};

// Lies unseen on an amount. What is gained rises from there in green, what is lost sinks in red.
class DifferenceLabel : public Group {
public:
    DifferenceLabel();

    // Ends the difference that is floating, here or elsewhere. 0 shows nothing.
    void show(std::int64_t difference);

private:
    Ref<Label> diffText_;
};
