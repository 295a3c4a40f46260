#pragma once

#include "base/Global.h"
#include "scene/Group.h"
#include "scene/Shape.h"

// Darkens a screen or an overlay but for one thing on it, which the tutorial's finger points at. Nothing else there can
// be touched, and the back key does nothing. There is only one: each takes the place of the last.
class Spotlight {
public:
    // Asked in every frame, for a list drops its rows and makes new ones. While it finds nothing that is showing, there
    // is no darkness, and all can be touched.
    using Target = std::function<DisplayObject*()>;

    // `view` is the screen or overlay, or anything in it. Once the player has pressed what is lit the light goes out,
    // and `onPress` runs, after all that the press itself does. If the screen or overlay goes first, `onPress` is let
    // go of. Without `onPress` the light stays until somebody removes it.
    void shineOn(DisplayObject& view, Target target, Action onPress = {});
    void shineOn(DisplayObject& object, Action onPress = {});
    void remove();

    // The finger on what is lit now comes from above, and hides no name beneath a small thing.
    void pointFromAbove() { finger_->rotation = -90; }

    bool isShowing() const { return layer_ && layer_->isShowing(); }

private:
    void follow(const Target& target);
    bool handle(const Touch& touch);

    // In content coordinates.
    Rect lit_;
    bool needsTap_ = false;
    // A touch has begun on what is lit.
    bool isPressed_ = false;

    // Outlasts the layer, for the press may close the overlay that it lies in.
    Life shining_;
    Ref<Group> layer_;
    Ref<Shape> dark_;
    Ref<Shape> rim_;
    Ref<Group> finger_;
};

inline Spotlight& spotlight = globalPlace<Spotlight>.object;
