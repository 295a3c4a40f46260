#pragma once

#include "core/BackKey.h"
#include "scene/Scene.h"
#include "scene/Shape.h"

// The base of every overlay. It dims the screen, keeps touches from it, and pops its content in and out.
// An overlay that overrides `create` or `show` calls the base's first.
class ParentStandardBaseOverlayClass : public Scene {
public:
    void create(const SceneParams& params) override;
    void show(Phase phase, const SceneParams& params) override;

    void showWithAnimation();
    // Ends with the overlay being hidden. It takes no more touches meanwhile.
    void hideWithAnimation();
    bool isLeaving() const { return contentGroup && contentGroup->ignoresTouches; }

protected:
    // What the back key does for as long as the overlay shows. Then it is the screen's again.
    void setBackAction(BackAction action);

    // Its origin is the middle of the screen.
    Ref<Group> contentGroup;
    // Give it an `onTap` to close the overlay by a tap beside it.
    Ref<Shape> mask;

private:
    // The overlay's while it is hidden, the screen's while it shows.
    std::optional<BackAction> backAction_;
};
