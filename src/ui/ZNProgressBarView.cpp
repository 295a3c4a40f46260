/*
 * Draws a bar whose fill is made of two parts, each laid over the inside from its left edge and
 * cut by a clip to its own range of values. setValue and increaseBar go through extend, which
 * calls show for each step, and show moves the clip and has roundEnds fit both parts to the common
 * end. value_ is the target and is set at once, while a part's `to` is what is drawn. increaseBar
 * doesn't add to value_ but draws from it, so the gain counts only after a setValue.
 */
#include "ui/ZNProgressBarView.h"

#include "core/Language.h"
#include "scene/Image.h"
#include "scene/Shape.h"
#include "scene/Stage.h"

namespace {

constexpr double outlineWidth = 1.5;
constexpr double rim = 2;
constexpr double largestRadius = 8;
constexpr double largestFontSize = 13;

ZNProgressBarView::Options withPictures(ZNProgressBarView::Options options)
{
    if (options.boxImage.empty())
        options.boxImage = "Progressbars/Achievements/barbox_background.png";
    if (options.filledImage.empty())
        options.filledImage = "Progressbars/Achievements/blue.png";
    return options;
}

} // namespace

// A negative maximum becomes 0, which keeps the clamp's bounds in order. maxValue_ has to stay
// declared before value_, which reads it here.
ZNProgressBarView::ZNProgressBarView(const Options& options)
    : BaseView(options.id), size_(options.size), maxValue_(std::max(options.maxValue, 0.0)),
      value_(std::clamp(options.initialValue, 0.0, maxValue_))
{
    // It is built lying down and from the left, and then turned as a whole.
    const Size lying = options.isVertical ? Size{size_.height, size_.width} : size_;
    // The default size of 200 by 15 leaves 196 by 11 for the fill.
    inside_ = Rect::around({}, lying).grown(-rim);
    auto& bar = add<Group>();
    if (options.isVertical)
        bar.rotation = -90;
    else
        bar.xScale = Language.mirrorX(1);

    if (options.boxImage.empty())
        bar.add<Shape>({}, {.size = lying,
                            .radius = largestRadius,
                            .fill = options.borderColor,
                            .stroke = Theme::ink,
                            .strokeWidth = outlineWidth});
    else
        bar.add<Image>({}, {.name = options.boxImage, .size = lying});
    filledBar_ = addPart(bar, options.initialBarColor, options.filledImage, "filled");
    increasedBar_ = addPart(bar, options.incrementalBarColor, {}, "increased");
    show(filledBar_, 0, value_);
    show(increasedBar_, 0, 0);

    label = add<Text>({}, {.text = options.label,
                           .size = std::min(largestFontSize, 0.75 * lying.height),
                           .font = Font::Title,
                           .color = options.labelColor,
                           .outline = Theme::outlineFor(options.labelColor),
                           .maxWidth = inside_.width - 2 * rim});
    // The label belongs to the view and not to `bar`, so that mirroring the bar doesn't mirror the
    // letters. It takes over the rotation alone.
    label->rotation = bar.rotation;
}

void ZNProgressBarView::setValue(double value, Pace pace, int time, Action onComplete)
{
    value_ = std::clamp(value, 0.0, maxValue_);
    extend(filledBar_, value_, pace, {.time = time, .easing = Easing::outCubic, .onComplete = std::move(onComplete)});
}

void ZNProgressBarView::increaseBar(double increment, Pace pace, int time)
{
    const double end = value_ + std::max(increment, 0.0);
    show(increasedBar_, value_, value_);
    if (end <= maxValue_)
        return extend(increasedBar_, end, pace, {.time = time, .easing = Easing::outCubic});

    // With 80 of 100 and an increment of 50 the end is 130: the part runs to 100, the bar is
    // emptied and the remaining 30 is drawn from 0. The rest is capped at one full bar, so there
    // is one further round at most.
    const auto beginAgain = [=, this] {
        setValue(0, Pace::AtOnce);
        increaseBar(std::min(end - maxValue_, maxValue_), pace, time);
    };
    extend(increasedBar_, maxValue_, pace, {.time = time, .onComplete = beginAgain});
}

ZNProgressBarView::Part ZNProgressBarView::addPart(Group& bar, Color color, const std::string& picture,
                                                   const std::string& name)
{
    auto& view = bar.add<Group>();
    view.id = concat(id, '.', name);
    const Point start{inside_.x, 0};
    // The picture takes the place of the fill and the gloss stays empty, which roundEnds allows
    // for.
    if (!picture.empty())
        return {view, view.add<Image>(start, {.name = picture, .size = inside_.size(), .anchor = Anchor::left})};
    return {view,
            view.add<Shape>(
                start, {.size = inside_.size(), .radius = largestRadius - rim, .fill = color, .anchor = Anchor::left}),
            view.add<Shape>(start + Point{glossInset(), -0.2 * inside_.height}, {.size = {0, 0.26 * inside_.height},
                                                                                 .radius = largestRadius,
                                                                                 .fill = Color::white(0.4),
                                                                                 .anchor = Anchor::left})};
}

void ZNProgressBarView::show(Part& part, double from, double to)
{
    part.from = from;
    part.to = to;
    // In an inside 196 wide, a part from 25 to 50 of 100 is cut to a strip that starts 49 in and
    // is 49 wide.
    part.view->clip = Rect{inside_.x + lengthOf(from), inside_.y, lengthOf(to - from), inside_.height};
    roundEnds();
}

// Those of the fill as a whole: where it changes its colour it is cut straight.
void ZNProgressBarView::roundEnds()
{
    // Both shapes get the length of the whole fill, and the clips divide it. With 40 filled and a
    // gain up to 60 both reach to 60, so the round end is seen on the gain alone.
    const double end = increasedBar_.to > increasedBar_.from ? increasedBar_.to : filledBar_.to;
    // Any shorter, they would be squeezed.
    const double length = std::max(lengthOf(end), inside_.height);
    for (const Part& part : {filledBar_, increasedBar_}) {
        if (part.fill)
            part.fill->setWidth(length);
        if (part.gloss)
            part.gloss->setWidth(length - 2 * glossInset());
    }
}

void ZNProgressBarView::extend(Part& part, double to, Pace pace, Motion motion)
{
    stage.cancel(*part.view);
    motion.tag = tag;
    // The motion starts from what is drawn, so a change in the middle of another doesn't jump. The
    // part is held by reference and must therefore be one of the two members.
    motion.onStep = [=, this, &part, start = part.to](double share) {
        show(part, part.from, std::lerp(start, to, share));
    };
    if (pace == Pace::Animated) {
        stage.moveTo(*part.view, std::move(motion));
    } else {
        // The last step and onComplete run here too, so that callers can rely on the same end at
        // either pace.
        motion.onStep(1);
        callIfSet(motion.onComplete);
    }
}

AdjustableProgressBar::AdjustableProgressBar(Options options) : ZNProgressBarView(withPictures(std::move(options))) {}
