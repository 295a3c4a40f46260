#pragma once

#include "features/home/RizazoRoutes.h"
#include "scene/Group.h"

#include <array>

// Sends rizazos through the village, no more than one on each route.
class RizazoWalks {
public:
    explicit RizazoWalks(Life& owner) : sending_(owner) {}

    // Beneath the buildings, and above them.
    Ref<Group> backAnimationGroup;
    Ref<Group> frontAnimationGroup;

    // A few set out at once, and another every few seconds.
    void start();
    // Removes them all, and sends no more.
    void cancelAllSequences();

    // Nobody sets out while all routes are taken.
    void runRandomSequence();
    void runSequence(int sequenceId);

private:
    // A route is free again as soon as its walker is removed, by its end or by a finger.
    std::array<Ref<Group>, rizazoRouteCount> walkers_;
    Life sending_;
};
