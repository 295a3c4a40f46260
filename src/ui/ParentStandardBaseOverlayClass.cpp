/*
 * Gives overlays a dimmed ground, a pop in and out, and a guarded way to close. `create` builds
 * the mask and the content, `show` starts the opening, and `hideWithAnimation` plays the closing,
 * which ends in `scenes.hideOverlay`. The content's `ignoresTouches` is the mark that the overlay
 * is leaving, and `isLeaving` reads it.
 */
#include "ui/ParentStandardBaseOverlayClass.h"

#include "core/BackKey.h"
#include "core/KeyboardAvoider.h"
#include "core/Palette.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

namespace {

constexpr int popTime = 120;
constexpr double popScale = 1.08;
constexpr char hideTag[] = "hideOverlay";

} // namespace

ParentStandardBaseOverlayClass::ParentStandardBaseOverlayClass()
{
    // The action looks up `close` only when it runs, so an override in a derived class counts.
    backKey.claim(*this, closer());
    // The end of its closing animation would close whatever has taken its place.
    willHide.connect(life, [] { stage.cancel(hideTag); });
}

void ParentStandardBaseOverlayClass::create(const SceneParams&)
{
    mask = add<Shape>(stage.centre(), {.size = Stage::fullScreen, .fill = Palette::blackColor, .id = "mask"});
    mask->alpha = 0.6;
    mask->isHitTestable = true;
    mask->onTouch = [](const Touch& touch) {
        if (touch.phase == TouchPhase::Began)
            KeyboardAvoider.dismiss();
        return true;
    };
    contentGroup = add<Group>(stage.centre());
}

void ParentStandardBaseOverlayClass::show(Phase phase, const SceneParams&)
{
    // The opening has started in the phase before; acting here as well would play it twice.
    if (phase == Phase::Did)
        return;
    // Another overlay has interrupted it on its way out. It waits a frame, for yet another may be about to open.
    if (isLeaving()) {
        // Its closing animation was cancelled when it was hidden, so nothing else would finish the
        // job.
        stage.after(shown, 0, [] { scenes.hideOverlay(); });
        return;
    }
    KeyboardAvoider.reset(*contentGroup);
    showWithAnimation();
}

Action ParentStandardBaseOverlayClass::closer()
{
    return [this] {
        if (!isLeaving())
            close();
    };
}

void ParentStandardBaseOverlayClass::showWithAnimation()
{
    contentGroup->alpha = 0;
    const auto settle = [this] {
        stage.moveTo(*contentGroup, {.time = popTime, .scale = 1, .alpha = 1, .easing = Easing::outBounce});
    };
    stage.moveTo(*contentGroup,
                 {.time = popTime, .scale = popScale, .alpha = 0.7, .easing = Easing::outQuart, .onComplete = settle});
}

void ParentStandardBaseOverlayClass::hideWithAnimation()
{
    if (!contentGroup || isLeaving())
        return;
    // A second tap on a fading "Buy" must not buy again.
    contentGroup->ignoresTouches = true;
    mask->onTap = {};
    stage.input.setKeyboardFocus(nullptr);
    // Otherwise an opening still under way could go on to `settle` and bring the content back to
    // full alpha.
    stage.cancel(*contentGroup);

    const auto vanish = [this] {
        stage.moveTo(*contentGroup,
                     {.time = popTime, .scale = 1, .alpha = 0, .easing = Easing::outBounce, .tag = hideTag});
        // The mask takes 200 and the content 120, so the mask ends last and does the hiding. The
        // closing moves share `hideTag`, so one cancel stops whichever is running.
        stage.moveTo(*mask, {.time = 200, .alpha = 0, .tag = hideTag, .onComplete = [] { scenes.hideOverlay(); }});
    };
    stage.moveTo(*contentGroup, {.time = popTime,
                                 .scale = popScale,
                                 .alpha = 0.3,
                                 .easing = Easing::outQuart,
                                 .tag = hideTag,
                                 .onComplete = vanish});
}
