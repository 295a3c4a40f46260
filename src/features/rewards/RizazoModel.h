#pragma once

#include "scene/Group.h"
#include "scene/Sprite.h"

// A rizazo: the small creature of the village, the daily rewards and the chance box. It stands until `play` is called,
// and any finger that meets it squashes it. Its origin is its middle.
class RizazoModel : public Group {
public:
    static constexpr double normalScale = 0.4;

    struct Options {
        // Its squash counts for no achievement.
        bool isLoading = false;
        // It takes one round of steps at each `play`, and colour 2 is blue.
        bool buttonMode = false;
        // From 1 to 4; any of them if absent.
        std::optional<int> colorNumber{};
        double scale = normalScale;
        Color tint = Color::white();
    };

    explicit RizazoModel(const Options& options);

    // The side walk faces right, unless its `xScale` is negative.
    Ref<Sprite> view;

    void play() { view->play(); }
    void stop() { view->pause(); }
    // Each stops it on the first frame of a walk.
    void setupForButton() { view->setSequence("frontMove2"); }
    void setupForStraight() { view->setSequence("frontMove"); }
    void setupForSide() { view->setSequence("sideMove"); }
    void setupForBack() { view->setSequence("backMove"); }

    // Stops it where it is, and removes it after a fade or at once.
    void removeAndCancel(bool fade);

private:
    void squash();
    void leaveSplat() const;

    Options options_;
    int colorNumber_;
};
