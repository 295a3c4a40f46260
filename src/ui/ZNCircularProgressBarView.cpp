/*
 * Shows a percentage by wiping a fill picture over a base picture, at once or step by step.
 */
#include "ui/ZNCircularProgressBarView.h"

#include "scene/Stage.h"

ZNCircularProgressBarView::ZNCircularProgressBarView(const Options& options) : BaseView(options.id)
{
    const Size size{options.size, options.size};
    add<Image>({}, {.name = options.baseImage, .size = size});
    fill_ = add<Image>({}, {.name = options.fillImage, .size = size, .id = id + ".fill"});
    show(options.value);
}

void ZNCircularProgressBarView::setValue(double value, Pace pace, Action onComplete)
{
    // Without a new callback the earlier one stays. Only an animated change calls it.
    if (onComplete)
        completionCallback = std::move(onComplete);
    stage.cancel(*fill_);
    if (pace == Pace::AtOnce)
        return show(value);

    // One frame for each point and one more: 20 to 50 takes 31 frames, and an unchanged value
    // still takes one.
    const double frames = std::abs(value - value_) + 1;
    stage.moveTo(*fill_, {.time = int(frames * Stage::frameTime),
                          .onStep = [this, from = value_, value](double share) { show(std::lerp(from, value, share)); },
                          .onComplete = [this] { callIfSet(completionCallback); }});
}

void ZNCircularProgressBarView::show(double value)
{
    value_ = value;
    fill_->wipe = std::clamp(value / 100, 0.0, 1.0);
}
