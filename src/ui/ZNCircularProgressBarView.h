#pragma once

#include "scene/Image.h"
#include "ui/BaseView.h"
#include "ui/Pace.h"

// A ring that fills clockwise from the top. Its value is a percentage, which may lie beyond 0 and 100.
class ZNCircularProgressBarView : public BaseView {
public:
    struct Options {
        double size = 44;
        double value = 0;
        std::string baseImage = "General/ProgressBase.png";
        std::string fillImage = "General/ProgressFill.png";
        std::string id{};
    };

    explicit ZNCircularProgressBarView(const Options& options);

    // Runs at the end of every animated change.
    Action completionCallback;

    double value() const { return value_; }
    // Animated, it moves by one in each frame. `onComplete` becomes the `completionCallback`.
    void setValue(double value, Pace pace = Pace::Animated, Action onComplete = {});

private:
    void show(double value);

    double value_ = 0;
    Ref<Image> fill_;
};
