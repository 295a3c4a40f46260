#pragma once

#include "scene/Skeleton.h"

// A skeleton that loops one animation and plays others over it, one after the other. Its position is the skeleton's
// origin.
//
//     add<Animation>(stage.centre(), {.jsonPath = "Json/intro.json", .picturesPath = "IntroStory/Noises/",
//                                     .baseAnimate = "@film", .addAnimates = {"@noise_1", "@noise_2"},
//                                     .delayBeforeChangeAnimation = {1000}});
class Animation : public Skeleton {
public:
    struct Options {
        // Both in the art folder. The skeleton is made for a screen 480 points high.
        std::string jsonPath{};
        std::string picturesPath{};
        std::string baseAnimate{};
        std::vector<std::string> addAnimates{};
        // The track of each of these; those that the list doesn't reach play on the first above the base.
        std::vector<int> trackIndex{};
        bool addedAnimationsLoop = false;
        // Milliseconds from the start of each until the next; for those that the list doesn't reach, its first entry.
        std::vector<int> delayBeforeChangeAnimation{};
        // Any of them may follow, even the same again.
        bool makeRandomAnimate = false;
        std::string id{};
    };

    explicit Animation(Options options);

    // It stands still from now on, as it is. Nothing in the game calls it.
    void destroyAnimation();

private:
    void playNext();

    Options options_;
    int next_ = 0;
    Life changes_{life};
};
