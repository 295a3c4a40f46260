#pragma once

#include "scene/Group.h"
#include "scene/Sprite.h"

// The small moving things of the village. Flags and torches play from the start, each from a frame of its own.

class FlagModelView : public Sprite {
public:
    explicit FlagModelView(Color cloth, double scale = 1);
};

class TorchModel : public Sprite {
public:
    explicit TorchModel(double scale = 1);
};

// Lies unseen on the mouth of a chimney.
class Smoke : public Group {
public:
    struct Options {
        // How far a cloud may stray sideways, and how large it may get.
        double spread = 10;
        double largestScale = 1;
        double rise = 50;
        int riseTime = 3000;
    };

    explicit Smoke(const Options& options);

    // One to three clouds.
    void puff();

private:
    Options options_;
};

// A still picture from one of the buildings' sheets.
Image& addSheetPart(Group& group, Point place, const std::string& sheetName, const std::string& partName);
