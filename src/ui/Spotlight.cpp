/*
 * Lays a layer over a scene that darkens all but a hole around one target, and runs an action once
 * that target has been pressed. `shineOn` builds the layer, and `follow` then fits it to the
 * target in every frame. The dark shape passes each touch to `handle`, which notes whether it
 * began on the target; the listener for ended touches decides whether that made a press. What
 * belongs to the layer ends with it, while the waiting for a press hangs on `shining_`, which
 * `remove` renews.
 */
#include "ui/Spotlight.h"

#include "core/BackKey.h"
#include "scene/ScrollView.h"
#include "scene/Stage.h"
#include "scene/Text.h"
#include "ui/EffectsManager.h"
#include "ui/Exhibits.h"

namespace {

constexpr double margin = 5;
constexpr double radius = 12;
constexpr Color darkness = Color::black(0.6);
constexpr int fadeTime = 250;

// Wide enough to reach from any hole over the whole screen.
constexpr double frameWidth = 1200;

// The screen or overlay that it belongs to.
Group& sceneOf(DisplayObject& object)
{
    // The climb ends two levels beneath the stage's root and nowhere else, so the object must
    // already be on the stage, at that depth or deeper.
    DisplayObject* scene = &object;
    while (scene->parent()->parent() != &stage.root)
        scene = scene->parent();
    return dynamic_cast<Group&>(*scene);
}

// Then a touch that has wandered is no press, for the object hears only of taps, or a list scrolls beneath it.
bool needsTap(const DisplayObject& object)
{
    if (object.onTap)
        return true;
    for (const Group* group = object.parent(); group; group = group->parent())
        if (dynamic_cast<const ScrollView*>(group))
            return true;
    return false;
}

// With the names above and beneath it that its edge would cut.
Rect holeAround(const Rect& lit, const Group& scene)
{
    // Names are tested against the edge and not against the growing hole, or one name could pull
    // in the next. A name counts if its middle lies between the sides of the target.
    const Rect edge = lit.grown(margin);
    Rect hole = edge;
    scene.forEachDescendant([&](const DisplayObject& object) {
        if (!dynamic_cast<const Text*>(&object))
            return;
        const Rect name = object.contentBounds();
        const double middle = name.centre().x;
        if (middle > lit.left() && middle < lit.right() && edge.overlap(name).area() > 0 && object.isShowing())
            hole = hole.joined(name.grown(2));
    });
    return hole;
}

} // namespace

void Spotlight::shineOn(DisplayObject& view, Target target, Action onPress)
{
    remove();
    layer_ = sceneOf(view).add<Group>();
    layer_->id = "spotlight";
    // Also in the first moment of its fading in.
    layer_->isHitTestable = true;
    layer_->isVisible = false;
    // A stroke lies half on each side of its outline. With the outline 600 outside the hole, a
    // stroke of 1200 begins just at the hole's edge, and the radius of 612 leaves corners of 12
    // there.
    dark_ = layer_->add<Shape>({}, {.radius = radius + frameWidth / 2,
                                    .fill = Color::clear(),
                                    .stroke = darkness,
                                    .strokeWidth = frameWidth,
                                    .id = "darkness"});
    dark_->isHitTestable = true;
    dark_->onTouch = [this](const Touch& touch) { return handle(touch); };
    rim_ = layer_->add<Shape>(
        {}, {.radius = radius, .fill = Color::clear(), .stroke = Color::white(0.9), .strokeWidth = 2});
    rim_->ignoresTouches = true;
    exhibits.add(*rim_);
    finger_ = layer_->add<Group>();
    finger_->ignoresTouches = true;
    stage.moveFrom(*layer_, {.time = fadeTime, .alpha = 0});
    EffectsManager.performPointing(*finger_, {});
    backKey.claim(*layer_);

    follow(target);
    stage.enterFrame.connect(layer_->life, [this, target] { follow(target); });
    if (!onPress)
        return;
    // Shared, since two callbacks hold it: the one that runs the action and the one that lets go
    // of it.
    const auto press = std::make_shared<Action>(std::move(onPress));
    // Closed without a press. The lesson that waits for one begins again once the callback has gone.
    stage.await(
        shining_, [this] { return !layer_ && !isPressed_; }, [press] { *press = {}; });
    stage.input.touchEnded.connect(shining_, [this, press](const Touch& touch) {
        const bool hasWandered = needsTap_ && (touch.position - touch.start).length() > Input::dragDistance;
        // The exchange stands first so that the mark is cleared however the touch has ended.
        if (!std::exchange(isPressed_, false) || touch.phase != TouchPhase::Ended || hasWandered ||
            !lit_.contains(touch.position))
            return;
        // Copied out first, because `remove` renews the life that this very callback hangs on. The
        // action runs last, so it can call `shineOn` again without its new light being removed.
        const Action next = *press;
        remove();
        next();
    });
}

void Spotlight::shineOn(DisplayObject& object, Action onPress)
{
    shineOn(
        object, [target = Ref(object)] { return target.get(); }, std::move(onPress));
}

void Spotlight::remove()
{
    shining_.renew();
    isPressed_ = false;
    // Done while the finger is still there, for it lies in the layer.
    if (finger_)
        EffectsManager.removePoint();
    layer_.remove();
}

void Spotlight::follow(const Target& target)
{
    const DisplayObject* object = target();
    layer_->isVisible = object && object->isShowing();
    if (!layer_->isVisible)
        return;

    // Again in every frame, or whatever the scene adds later would cover the darkness.
    layer_->toFront();
    lit_ = object->contentBounds();
    needsTap_ = needsTap(*object);
    // Puts the layer's origin on that of the content coordinates, so the rectangles measured there
    // serve as positions within the layer.
    layer_->setPosition(layer_->parent()->contentToLocal({}));
    const Rect hole = holeAround(lit_, *layer_->parent());
    rim_->setPosition(hole.centre());
    rim_->setSize(hole.size());
    dark_->setPosition(hole.centre());
    dark_->setSize(hole.grown(frameWidth / 2).size());
    finger_->setPosition(lit_.centre());
}

bool Spotlight::handle(const Touch& touch)
{
    const bool isOnTarget = lit_.contains(touch.position);
    if (touch.phase == TouchPhase::Began)
        isPressed_ = isOnTarget;
    // True keeps the touch here; false lets it through to the target beneath.
    return !isOnTarget;
}
