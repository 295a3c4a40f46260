#pragma once

#include "scene/Group.h"

class Shape;

// An on/off switch, centred on its position.
class Switch : public Group {
public:
    struct Options {
        bool isOn = false;
        // When the player has turned it, with the new state.
        std::function<void(bool isOn)> onChange{};
        std::string id{};
    };

    explicit Switch(Options options);

    bool isOn() const { return isOn_; }
    // Without calling `onChange`.
    void setOn(bool isOn, bool isAnimated = false);

private:
    void showShare(double share);

    bool isOn_ = false;
    double share_ = 0;
    Ref<Shape> track_;
    Ref<Shape> knob_;
};
