/*
 * Lays out a row of rings and lets one request at a time go to the owner. A touch locks all rings
 * through `touchIsActive_` and calls the ring's callback. A refusal unlocks them, while an
 * animated success marks the ring as used and unlocks the others when they have refilled.
 */
#include "ui/ZNHeroAbilityButtonView.h"

#include "scene/Stage.h"
#include "ui/AudioManager.h"
#include "ui/Label.h"
#include "ui/Theme.h"

namespace {

constexpr double gap = 2;
constexpr int pressTime = 300;
constexpr double fullRing = 110;
constexpr double spentRing = -10;
constexpr double fadedRing = 0.6;
constexpr double fadedLabel = 0.5;

} // namespace

ZNHeroAbilityButtonView::ZNHeroAbilityButtonView(const Options& options) : BaseView(options.id)
{
    // Starting at -gap leaves gaps only between rings: two of 28 make 58, with centres at -15 and
    // 15.
    double width = -gap;
    for (const Item& item : options.items)
        width += item.size + gap;
    double left = -width / 2;
    // Of all labels, so that the longest decides.
    double fontSize = 11;
    for (const Item& item : options.items) {
        auto& view = add<ZNCircularProgressBarView>(
            {left + item.size / 2, 0},
            {.size = item.size, .value = fullRing, .fillImage = item.fillImage, .id = item.id});
        auto& label = view.add<Label>({}, {.text = item.label, .size = fontSize, .maxWidth = item.size});
        // Rings are small for a thumb.
        view.touchArea = Rect::around({}, {item.size + gap, 1.5 * item.size});
        view.onTouch = [this, index = int(rings_.size())](const Touch& event) {
            if (event.phase == TouchPhase::Began)
                touch(index);
            return true;
        };
        rings_.push_back({view, label, item.touchCallback});
        left += item.size + gap;
        // Each label starts from the smallest size so far, and the loop below gives the final one
        // to all.
        fontSize = std::min(fontSize, label.fontSize());
    }
    for (const Ring& ring : rings_)
        ring.label->setFontSize(fontSize);
}

void ZNHeroAbilityButtonView::touch(int index)
{
    const Ring& ring = rings_[index];
    if (!touchIsActive_ || ring.isTouched)
        return;
    // Must precede the callback, which may answer at once and unlock the rings again.
    touchIsActive_ = false;
    AudioManager.playEffect(Theme::buttonTouchSoundName);
    stage.moveFrom(*ring.view, {.time = pressTime, .scale = 0.8, .easing = Easing::outBack});
    callIfSet(ring.touchCallback);
}

void ZNHeroAbilityButtonView::touchSuccessCallback(int index, Pace pace)
{
    for (Ring& ring : rings_) {
        if (ring.isTouched)
            continue;
        const bool isThis = &ring == &rings_.at(index);
        if (isThis) {
            ring.isTouched = true;
            ring.view->setValue(spentRing, Pace::AtOnce);
            ring.view->alpha = fadedRing;
            ring.label->alpha = fadedLabel;
        } else if (pace == Pace::Animated) {
            ring.label->alpha = fadedLabel;
            ring.view->setValue(0, Pace::AtOnce);
            // At one step in each frame this takes 110 frames, and the rings, all starting from 0,
            // finish together.
            ring.view->setValue(fullRing, Pace::Animated, [this, label = ring.label] {
                label->alpha = 1;
                touchIsActive_ = true;
            });
        }
    }
}
