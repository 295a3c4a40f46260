/*
 * Builds the two timed offer buttons and keeps the bundle's one jumping. Each jump ends by looking
 * at mainPlayer.canBuyBundle, which decides whether another follows. The motions of a jump belong
 * to jumping_, so renewing that ends them together when the button is pressed.
 */
#include "features/offers/OfferButtons.h"

#include "core/Analytics.h"
#include "core/Dialogs.h"
#include "features/navigation/ShopScenes.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

namespace {

constexpr Size pictureSize{36, 36};
// Where the lower edge of the gift rests.
constexpr double ground = pictureSize.height / 2;

ZNTimeIndicatorButton::Options offerButton(const char* picture, Seconds endTime, const char* id)
{
    return {.button = {.imageName = picture, .size = pictureSize, .id = id},
            .endTime = endTime,
            .removable = true,
            .countdownPosition = Point{0, 24}};
}

void fadeOut(DisplayObject& button)
{
    // A button that is still fading could otherwise be pressed.
    button.ignoresTouches = true;
    stage.fadeAway(button, {.time = 500, .easing = Easing::inQuint});
}

} // namespace

LadderButton::LadderButton(const Ladder& ladder)
    : ZNTimeIndicatorButton(offerButton("Ladder/ladder-icon.png", ladder.finishTime, "ladder"))
{
    onRelease = [] { scenes.showOverlay(LadderDetailsParams{}); };
}

void LadderButton::removeLadderButton()
{
    fadeOut(*this);
}

BundleButton::BundleButton(const Bundle& bundle)
    : ZNTimeIndicatorButton(offerButton("Bundle/christmas-gift-box.png", bundle.endTime, "bundle")),
      bundleId_(bundle.id), endTime_(bundle.endTime)
{
    // Scaling then starts from the lower edge, so the gift is squashed against the ground and not
    // around its middle.
    image->anchor = Anchor::bottom;
    image->y = ground;
    onEnded = [] { mainPlayer.canBuyBundle = false; };
    jump();
}

void BundleButton::removeBundleButton()
{
    // It counts as bought only if the offer is off and the bundle has also left the player's list.
    if (mainPlayer.canBuyBundle || mainPlayer.bundles.contains(bundleId_))
        return removeSelf();
    fadeOut(*this);
}

void BundleButton::release()
{
    Analytics::logEvent("Bundle Button Touched");
    // The jump can be cut off at any point, so height and scale have to be reset by hand.
    jumping_.renew();
    image->y = ground;
    image->setScale(1);
    scenes.showOverlay(BundleDetailsParams{});
    afterOverlay(jumping_, [this] {
        if (mainPlayer.canBuyBundle)
            jump();
    });
}

// It falls, is squashed and rises again. After its last jump it only falls.
void BundleButton::jump()
{
    const auto move = [this](Motion motion) {
        motion.owner = &jumping_;
        stage.moveTo(*image, std::move(motion));
    };
    const Motion fall{.time = 500, .y = ground, .easing = Easing::inQuad};
    const auto goOn = [=, this] { mainPlayer.canBuyBundle ? jump() : move(fall); };
    // One round takes 1500 ms: the fall until 500, a stretch from 300 to 550, the squash until
    // 650, then from 800 the return to shape and the rise, after which goOn decides.
    move(fall);
    move({.time = 250, .delay = 300, .xScale = 0.9, .yScale = 1.1});
    move({.time = 100, .delay = 550, .xScale = 1.1, .yScale = 0.9});
    move({.time = 300, .delay = 800, .scale = 1});
    move({.time = 700, .delay = 800, .y = ground - 20, .easing = Easing::outQuad, .onComplete = goOn});
}
