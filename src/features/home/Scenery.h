#pragma once

#include "scene/Group.h"

// The valley behind the village, in the look of the season: drifting clouds, the waterfall and a leaping fish.
class Scenery : public Group {
public:
    Scenery();

    static std::string getBackgroundFileName();

private:
    void addClouds();
    void addWaterfall();
    void addFish();
};
