/*
 * Draws a number in a row with an optional icon and remark, and animates a change in three chained
 * phases: grow swells the label, count runs the digits to the target, shrink brings the label back
 * to rest. The count starts from value_ and runs to finalValue_; at rest the two are equal. The
 * phases and the waiting retries all belong to change_, so renewing it drops them together.
 * DifferenceLabel stands apart and floats a gain or a loss with two moves under one shared tag.
 */
#include "ui/ZNNumberLabelView.h"

#include "core/Language.h"
#include "core/Toolbox.h"
#include "scene/Stage.h"

#include <charconv>

namespace {

// A change is timed in steps, the first of each phase taking no time.
constexpr int stepTime = 30;
constexpr int swellTime = 9 * stepTime;
constexpr int retryTime = 1000;
constexpr double additionalTextGap = 5;

constexpr char differenceTag[] = "diffTransition";
constexpr int driftTime = 1400;
constexpr int fadeTime = 1600;
constexpr double driftDistance = 15;

// A number of 0 gets no plus, and a minus is left to the formatting. While it counts the number
// has a fraction, which the long form rounds: 12.6 becomes 13.
std::string textOf(double number, bool isShort, bool showSign)
{
    return (showSign && number > 0 ? "+" : "") + (isShort ? Language.adjustNumber(Toolbox::shortenLongNumber(number))
                                                          : Language.mediumAmount(std::llround(number)));
}

bool isLeft(Align side)
{
    // Where the language runs right to left, End is the left side, elsewhere Start is. layOut
    // takes whatever isn't left as right.
    return side == Align::Left || side == (Language.isLanguageRightToLeft() ? Align::End : Align::Start);
}

ZNNumberLabelView::Options withGoldIcon(ZNNumberLabelView::Options options)
{
    // This must happen before the base constructor runs, since that makes an icon only if the
    // image has a name.
    if (options.image.empty())
        options.image = Theme::goldIconImage;
    return options;
}

} // namespace

ZNNumberLabelView::ZNNumberLabelView(const Options& options)
    : BaseView(options.id), scaleIncreaseAmount(options.scaleIncreaseAmount),
      numberUpdateAnimationLength(options.numberUpdateAnimationLength), look_(options), value_(options.value),
      finalValue_(options.value)
{
    label = add<Text>({}, {.size = options.fontSize,
                           .font = options.font,
                           .color = options.labelColor,
                           .outline = Theme::outlineFor(options.labelColor),
                           .maxWidth = options.maxWidth,
                           .isLeftToRight = true});
    if (!options.additionalText.empty())
        additionalLabel_ = add<Text>({}, {.text = Language.adjustNumber(options.additionalText),
                                          .size = 11,
                                          .font = Font::Title,
                                          .color = Theme::gainedAttributeColor,
                                          .isLeftToRight = true});
    if (!options.image.empty()) {
        icon = add<Image>({}, {.name = options.image, .size = {0, options.imageSize.height}});
        icon->shrinkToFit(options.imageSize);
    }
    setLabelText(value_);
}

void ZNNumberLabelView::setValue(std::int64_t value, Pace pace)
{
    if (isAnimating_) {
        // A later value overwrites this one. The attempt is repeated every 1000 until the change
        // is over: by default that lasts 270 + 870 + 270 = 1410, so a value that arrives at its
        // start is taken at the second attempt.
        setQueuedValue_ = [=, this] { setValue(value, pace); };
        stage.after(change_, retryTime, [this] { callIfSet(setQueuedValue_); });
        return;
    }

    setQueuedValue_ = {};
    finalValue_ = value;
    // An equal value takes the other way, which still writes the digits: after a setText with
    // words value_ is 0, and setValue(0) replaces the words.
    if (pace == Pace::Animated && value != value_)
        grow();
    else
        cancelAndFinishAnimation();
}

void ZNNumberLabelView::cancelAndFinishAnimation()
{
    change_.renew();
    setQueuedValue_ = {};
    // Cleared before the text is set, or beside an icon layOut would keep the room of the widest
    // number so far.
    isAnimating_ = false;
    setSwelling(0);
    setLabelText(value_ = finalValue_);
}

void ZNNumberLabelView::setText(const std::string& text)
{
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be a number. "12" passes; "12 left", "+5", an empty text and a number
    // beyond 64 bits don't, and are shown as they are with the value 0.
    const bool isNumber = error == std::errc{} && end == text.data() + text.size();
    finalValue_ = isNumber ? number : 0;
    cancelAndFinishAnimation();
    if (!isNumber) {
        label->setText(text);
        layOut();
    }
}

void ZNNumberLabelView::setFillColor(Color color, bool keepAnimationColor)
{
    // This reads labelColor before the next line replaces it: a label without an animation colour
    // keeps its old colour as one. Otherwise the new colour serves for both, and swelling no
    // longer tints.
    look_.labelAnimationColor = keepAnimationColor ? look_.labelAnimationColor.value_or(look_.labelColor) : color;
    label->color = look_.labelColor = color;
}

void ZNNumberLabelView::grow()
{
    isAnimating_ = true;
    const auto step = [this](double share) { setSwelling(share); };
    animate(scaleIncreaseAmount == 0 ? stepTime : swellTime, step, [this] { count(); });
}

void ZNNumberLabelView::count()
{
    // value_ must stay the old number until the phase is over, as the interpolation starts from
    // it: between 100 and 200 a share of 0.25 shows 125.
    const auto step = [this](double share) { setLabelText(std::lerp(value_, finalValue_, share)); };
    animate(numberUpdateAnimationLength - stepTime, step, [this] {
        value_ = finalValue_;
        shrink();
    });
}

void ZNNumberLabelView::shrink()
{
    const auto step = [this](double share) { setSwelling(1 - share); };
    animate(scaleIncreaseAmount == 0 ? stepTime : swellTime, step, [this] {
        isAnimating_ = false;
        layOut();
    });
}

void ZNNumberLabelView::animate(int time, std::function<void(double)> onStep, Action onComplete)
{
    // No target is given, so nothing moves; the stage serves as a clock that calls onStep.
    stage.moveTo(*label,
                 {.time = time, .owner = &change_, .onStep = std::move(onStep), .onComplete = std::move(onComplete)});
}

void ZNNumberLabelView::setSwelling(double share)
{
    label->setScale(1 + scaleIncreaseAmount * share);
    label->color = look_.labelColor.mixed(look_.labelAnimationColor.value_or(look_.labelColor), share);
}

void ZNNumberLabelView::setLabelText(double number)
{
    label->setText(textOf(number, look_.isShort, look_.showSign));
    layOut();
}

void ZNNumberLabelView::layOut()
{
    // While it counts the number gives no room back, or the row would shiver with the width of each digit.
    numberWidth_ = icon && isAnimating_ ? std::max(numberWidth_, label->width()) : label->width();
    const double iconWidth = icon ? icon->bounds().width : 0;
    const double numberStart = icon ? iconWidth + look_.gap : 0;
    const double numberEnd = numberStart + numberWidth_;
    // An icon of 18, a gap of 4, a number of 30 and a remark of 10 put the number from 22 to 52
    // and make the row 52 + 5 + 10 = 67 long.
    const double length = numberEnd + (additionalLabel_ ? additionalTextGap + additionalLabel_->width() : 0);
    const double middle = (0.5 - look_.anchor.y) * std::max(label->height(), icon ? icon->bounds().height : 0);

    const bool beginsLeft = isLeft(look_.mode);
    // Distances run from the icon's side and are mirrored if that is the right. With an anchor.x
    // of 0.5 the middle of that icon, at 9 of 67, lands at -24.5 or 24.5.
    const auto along = [&](double distance) {
        return Point{(beginsLeft ? distance : length - distance) - look_.anchor.x * length, middle};
    };
    if (icon)
        icon->setPosition(along(iconWidth / 2));
    if (additionalLabel_)
        additionalLabel_->setPosition(along(length - additionalLabel_->width() / 2));
    // Beside an icon the number swells away from it.
    label->anchor = !icon ? Anchor::centre : beginsLeft ? Anchor::left : Anchor::right;
    label->setPosition(along(icon ? numberStart : numberWidth_ / 2));
}

ZNGoldLabelView::ZNGoldLabelView(Options options) : ZNNumberLabelView(withGoldIcon(std::move(options))) {}

DifferenceLabel::DifferenceLabel()
{
    ignoresTouches = true;
    diffText_ = add<Label>({}, {.size = 10, .isLeftToRight = true, .id = "difference"});
    diffText_->isVisible = false;
}

void DifferenceLabel::show(std::int64_t difference)
{
    // This goes before the text is shown, since cancelling an earlier fade of this same label
    // hides it.
    stage.cancel(differenceTag);
    if (difference == 0)
        return;

    const bool isGain = difference > 0;
    diffText_->setText(textOf(double(difference), true, true));
    diffText_->color = isGain ? Palette::brightGreen : Palette::sharpRedColor;
    // Red can't be read within the dark outline.
    diffText_->outline = isGain ? Theme::ink : Palette::whiteColor;
    diffText_->isVisible = true;
    diffText_->alpha = 1;
    diffText_->y = 0;
    // It leaves the amount quickly and fades late, so that both can be read.
    const auto hide = [this] { diffText_->isVisible = false; };
    stage.moveTo(*diffText_, {.time = driftTime,
                              .y = isGain ? -driftDistance : driftDistance,
                              .easing = Easing::outExpo,
                              .tag = differenceTag});
    // The fade outlasts the drift, so it is the one that hides the text. It does so when cancelled
    // too, or a difference that another label ends would stay on the screen.
    stage.moveTo(*diffText_, {.time = fadeTime,
                              .alpha = 0,
                              .easing = Easing::inCubic,
                              .tag = differenceTag,
                              .onComplete = hide,
                              .onCancel = hide});
}
