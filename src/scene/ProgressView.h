#pragma once

#include "scene/Group.h"
#include "scene/Pictures.h"

class Image;

// A bar that fills from the side on which the language begins, centred on its position.
class ProgressView : public Group {
public:
    struct Options {
        // Six frames: the left, middle and right piece of the track, then those of the fill.
        SpriteSheet sheet{};
        Size size{220, 16};
        // How long the fill takes to follow a new value.
        int time = 400;
        std::string id{};
    };

    explicit ProgressView(const Options& options);

    // From 0 to 1.
    double progress() const { return progress_; }
    void setProgress(double progress, bool isAnimated = true, Action onComplete = {});

private:
    struct Bar {
        Ref<Group> group;
        Ref<Image> middle;
        Ref<Image> end;
    };

    Bar addBar(const SpriteSheet& sheet, int firstFrame);
    void stretch(const Bar& bar, double share) const;

    Size size_;
    int time_;
    double progress_ = 0;
    double shown_ = 0;
    Bar fill_;
};
