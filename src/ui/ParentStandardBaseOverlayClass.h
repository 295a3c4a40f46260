#pragma once

#include "scene/Scene.h"
#include "scene/Shape.h"

// The base of every overlay. It dims the screen, keeps touches and the back key from it, and pops its content in and
// out. An overlay that overrides `create` or `show` calls the base's first.
class ParentStandardBaseOverlayClass : public Scene {
public:
    ParentStandardBaseOverlayClass();

    void create(const SceneParams& params) override;
    void show(Phase phase, const SceneParams& params) override;

    void showWithAnimation();
    // Ends with the overlay being hidden. It takes no more touches meanwhile.
    void hideWithAnimation();
    bool isLeaving() const { return contentGroup && contentGroup->ignoresTouches; }

protected:
    // What the back key does, unless the overlay claims it for something else. One that leads back to another overlay
    // does that here.
    virtual void close() { hideWithAnimation(); }
    // For its close button and the like. It does nothing once the overlay is leaving.
    Action closer();

    // Its origin is the middle of the screen.
    Ref<Group> contentGroup;
    // Give it an `onTap` to close the overlay by a tap beside it.
    Ref<Shape> mask;
};
