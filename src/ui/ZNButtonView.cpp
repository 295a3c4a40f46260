/*
 * Turns touches into presses and shows them by scale and brightness. `handle` starts a press when
 * a touch begins, follows the finger while `isFocus_` is set, and calls the virtual `release` only
 * if the touch ends on the button. Press and pulse both write `feedbackScale`, so the pulse holds
 * still during a press. `scaling_`, `badgePulse_` and `pulsing_` each own one kind of animation,
 * and renewing one ends what runs under it without touching the others.
 */
#include "ui/ZNButtonView.h"

#include "core/Build.h"
#include "scene/Stage.h"
#include "ui/AudioManager.h"

namespace {

constexpr int pressTime = 100;
constexpr int overshootTime = 150;
constexpr int settleTime = 50;
// A little longer than the 1000 that one swell is given in `setBadge`.
constexpr int badgePulsePeriod = 1010;

} // namespace

ZNButtonView::ZNButtonView(const Options& options)
    : BaseView(options.id.empty() ? options.label : options.id), onRelease(options.onRelease),
      soundName_(options.soundName)
{
    onTouch = [this](const Touch& touch) { return handle(touch); };
    if (!options.imageName.empty())
        image = add<Image>({}, {.name = options.imageName, .size = options.size});
    else if (!options.size.isEmpty())
        touchArea = Rect::around({}, options.size);
    if (options.label.empty())
        return;

    const Size size = image ? image->size() : options.size;
    // The offset counts twice because the label is centred on it and must keep its margin on the
    // nearer side too. A picture 100 wide with a margin of 6 and an offset of 10 leaves 100 - 12 -
    // 20 = 68.
    const double room = std::max(0.0, size.width - 2 * options.textMargin - 2 * std::abs(options.labelOffset.x));
    // The face of our button pictures lies a little above their middle.
    label = add<Text>(options.labelOffset - Point{0, 1}, {.text = options.label,
                                                          .size = options.fontSize,
                                                          .font = options.font,
                                                          .color = options.labelColor,
                                                          .outline = Theme::outlineFor(options.labelColor),
                                                          .width = options.isMultiLine ? room : 0,
                                                          .maxWidth = room,
                                                          .maxHeight = options.isMultiLine ? size.height : 0});
}

void ZNButtonView::setEnabled(bool isEnabled)
{
    isEnabled_ = isEnabled;
    // Disabling in the middle of a press gives the focus back and restores the look, without
    // calling `release`.
    if (!isEnabled && isFocus_)
        endPress();
}

void ZNButtonView::setGreyed(bool isGreyed)
{
    setEnabled(!isGreyed);
    if (image)
        image->isMonotone = isGreyed;
    if (label)
        label->alpha = isGreyed ? greyedAlpha : 1;
}

void ZNButtonView::setLabel(std::string text)
{
    if (label)
        label->setText(std::move(text));
}

void ZNButtonView::setFillColor(Color color)
{
    if (image)
        image->tint = color;
}

void ZNButtonView::setBadge(const Badge& options)
{
    // The picture, size, font and offset are taken only when the badge is made. Later calls change
    // the text and, if asked, start the animation anew.
    if (!badge) {
        const Rect face = image ? image->bounds() : localBounds();
        badge = add<Group>(Point{face.right(), face.top()} + options.offset);
        badge->add<Image>({}, {.name = options.imageName, .size = options.size});
        badgeLabel_ = badge->add<Text>({}, {.size = options.fontSize,
                                            .font = options.font,
                                            .color = Theme::buttonBadgeFontColor,
                                            .maxWidth = options.size.width - 4,
                                            .isLeftToRight = true,
                                            .id = id + ".badge"});
    }
    badgeLabel_->setText(options.text);
    if (!options.animate)
        return;

    // Ends an earlier pulse, which would otherwise go on beside the new one.
    cancelAnimation();
    badge->setScale(0.5);
    stage.moveTo(*badge, {.time = 300, .scale = 1, .easing = Easing::outBack, .owner = &badgePulse_});
    const auto swell = [this, scale = 1 + options.scaleAmount] {
        stage.moveTo(*badge, {.time = 1000, .scale = scale, .goesBack = true, .owner = &badgePulse_});
    };
    // A count of 0 repeats without end. With the usual `scaleAmount` of 0.2 each swell goes to 1.2
    // and back.
    stage.every(badgePulse_, badgePulsePeriod, swell, options.loop ? 0 : 1);
}

void ZNButtonView::removeBadge()
{
    // Comes before the removal, because a pending swell would dereference `badge`.
    cancelAnimation();
    badge.remove();
}

void ZNButtonView::cancelAnimation()
{
    badgePulse_.renew();
    if (badge)
        badge->setScale(1);
}

void ZNButtonView::startPulsating()
{
    // Drops an earlier connection, so calling this twice still leaves one pulse. It swings between
    // 0.9 and 1.1.
    pulsing_.renew();
    stage.enterFrame.connect(pulsing_, [this] {
        if (!isFocus_)
            feedbackScale = 1 + 0.1 * std::sin(stage.beat() / 500);
    });
}

void ZNButtonView::stopPulsating()
{
    pulsing_.renew();
    feedbackScale = 1;
}

bool ZNButtonView::handle(const Touch& touch)
{
    // False leaves the touch to others, while true consumes it.
    if (!isEnabled_)
        return false;
    if (touch.phase == TouchPhase::Began)
        beginPress();
    // A touch that began elsewhere is swallowed.
    if (!isFocus_ || touch.phase == TouchPhase::Began)
        return true;

    const bool isOnIt = whitinArea(touch);
    if (touch.phase == TouchPhase::Moved) {
        // Stops the press animation, which would overwrite the scale set here. Sliding off only
        // restores the look: the focus stays, so sliding back on resumes the press.
        scaling_.renew();
        feedbackScale = isOnIt ? 1 - scaleDecreaseAmount : 1;
        brighten(isOnIt);
        return true;
    }

    // The press is over before `release` runs, whatever phase ended it. Any phase but `Ended`
    // stops here without an action.
    endPress();
    if (touch.phase == TouchPhase::Ended && isOnIt) {
        if (!soundName_.empty())
            AudioManager.playEffect(soundName_);
        // Replaces the return to 1 that `endPress` has just begun: up to 1.1 by default, then back
        // to 1.
        scaleTo(1 + scaleDecreaseAmount, overshootTime, [this] { scaleTo(1, settleTime); });
        release();
    }
    return true;
}

void ZNButtonView::beginPress()
{
    isFocus_ = true;
    stage.input.setFocus(*this);
    brighten(true);
    scaleTo(1 - scaleDecreaseAmount, pressTime);
}

void ZNButtonView::endPress()
{
    isFocus_ = false;
    stage.input.releaseFocus(*this);
    brighten(false);
    scaleTo(1, pressTime);
}

void ZNButtonView::brighten(bool isPressed)
{
    if (image && Build::_isFillterSupport)
        image->brightness = isPressed ? intensityBrightnessAmount : 0;
}

void ZNButtonView::scaleTo(double factor, int time, Action then)
{
    scaling_.renew();
    // Starts from the scale of this moment, so a press cut short at 0.95 goes on from there
    // without a jump.
    const auto step = [this, from = feedbackScale, factor](double share) {
        feedbackScale = std::lerp(from, factor, share);
    };
    stage.moveTo(*this, {.time = time, .owner = &scaling_, .onStep = step, .onComplete = std::move(then)});
}
