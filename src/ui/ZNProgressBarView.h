#pragma once

#include "scene/Text.h"
#include "scene/Transitions.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"
#include "ui/Theme.h"

// A bar that fills from the side on which the language begins, or upwards. What has just been gained can be shown
// behind the filled part in a second colour.
class ZNProgressBarView : public BaseView {
public:
    // Of the animations of all bars. Cancelling it stops them where they stand.
    static constexpr char tag[] = "progressBar";

    struct Options {
        Size size{200, 15};
        double initialValue = 0;
        double maxValue = 100;
        bool isVertical = false;
        // In the middle. It shrinks to fit.
        std::string label{};
        Color labelColor = Palette::whiteColor;
        // Of the groove, which shows around the fill and where the bar is empty.
        Color borderColor = Theme::progressGrooveColor;
        Color initialBarColor = Theme::progressBarColor;
        Color incrementalBarColor = Palette::goldColor;
        // Pictures in place of the groove's and the filled part's colours.
        std::string boxImage{};
        std::string filledImage{};
        std::string id{};
    };

    explicit ZNProgressBarView(const Options& options);

    // There even while it is empty.
    Ref<Text> label;

    Rect localBounds() const override { return Rect::around({}, size_); }

    void setValue(double value, Pace pace = Pace::Animated, int time = 900, Action onComplete = {});
    // An increment that runs past the end empties the bar and goes on from its start, in the same time again.
    void increaseBar(double increment, Pace pace = Pace::Animated, int time = 1500);

private:
    // A piece of the fill in a colour of its own, from one value to another.
    struct Part {
        Ref<Group> view{};
        Ref<DisplayObject> fill{};
        // A picture has it already.
        Ref<DisplayObject> gloss{};
        double from = 0;
        double to = 0;
    };

    Part addPart(Group& bar, Color color, const std::string& picture, const std::string& name);
    void show(Part& part, double from, double to);
    void roundEnds();
    double glossInset() const { return std::min(0.3 * inside_.height, 4.0); }
    double lengthOf(double value) const { return maxValue_ > 0 ? value * inside_.width / maxValue_ : 0; }
    void extend(Part& part, double to, Pace pace, Motion motion);

    Size size_;
    double maxValue_;
    double value_;
    // What the fill has of the groove, as if the bar lay from left to right.
    Rect inside_;
    Part filledBar_;
    Part increasedBar_;
};

// A bar of percentages, made of the pictures of the rankings unless it is given others.
class AdjustableProgressBar : public ZNProgressBarView {
public:
    explicit AdjustableProgressBar(Options options);

    void setProgress(double percent) { setValue(percent, Pace::AtOnce); }
};

// Picture bars differ only in their options.
using ZNMaskedProgressBarView = AdjustableProgressBar;
using ProgressBar = AdjustableProgressBar;
