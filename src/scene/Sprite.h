#pragma once

#include "scene/Image.h"
#include "scene/Pictures.h"

#include <vector>

// Shows the frames of a sheet one after the other. It stands on the first frame until `play` is called.
class Sprite : public Image {
public:
    struct Sequence {
        std::string name{};
        // Frame numbers; all frames of the sheet if empty.
        std::vector<int> frames{};
        // For one run through them.
        int time = 1000;
        // 0 for no end.
        int loopCount = 0;
    };

    struct Options {
        SpriteSheet sheet{};
        std::vector<Sequence> sequences{Sequence{}};
        std::string id{};
    };

    explicit Sprite(Options options);

    // After the last loop of a sequence that has an end.
    Action onEnded;

    // Stops on the first frame of that sequence.
    void setSequence(std::string_view name);
    const std::string& sequence() const { return current().name; }
    // By its place in the sequence, from 1.
    void setFrame(int place);
    int frame() const;

    // Goes on from where it stands, or from the start if it has ended.
    void play();
    void pause();
    bool isPlaying() const { return startedAt_.has_value(); }

    void paint(Painter& painter) const override;

private:
    const Sequence& current() const { return sequences_[current_]; }
    double playedTime() const;

    SpriteSheet sheet_;
    std::vector<Sequence> sequences_;
    size_t current_ = 0;
    Size firstFrameSize_;
    // The frame follows from the clock, so a sprite that isn't drawn costs nothing.
    double playedBefore_ = 0;
    std::optional<double> startedAt_;
    Life run_{life};
};
