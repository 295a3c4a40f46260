#pragma once

#include "scene/Skeleton.h"

// One moving figure: a hero's body, an item or an empty hand. All figures keep time with the game's clock, so those of
// one hero move in step whenever each was made.
class HeroAnimation : public Skeleton {
public:
    struct Options {
        // Below "Heroes/": where its pictures are.
        std::string folder{};
        // The path of the skeleton, as `ResourceManager.findSkeleton` gives it.
        std::string file{};
        double scale = 0.2;
        bool hasToFlipX = false;
        std::string id{};
    };

    // It can't be seen until it is started.
    explicit HeroAnimation(const Options& options);

    void addEnterFrame();
    // Freezes it as it stands.
    void removeEnterFrame() { pause(); }
};
