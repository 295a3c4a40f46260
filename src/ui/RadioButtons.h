#pragma once

#include "ui/BaseView.h"

// A choice of one among a few, side by side in the direction of reading and centred on its position.
class RadioButtons : public BaseView {
public:
    struct Options {
        std::vector<std::string> labels{};
        // From 0.
        int selected = 0;
        // When the player has chosen another.
        std::function<void(int index)> onChange{};
        Size size{240, 26};
        // Each button has this id, followed by its index.
        std::string id = "radio";
    };

    explicit RadioButtons(const Options& options);

    int selected() const { return selected_; }
    // Without calling `onChange`.
    void select(int index);

private:
    int selected_ = 0;
    std::vector<Ref<DisplayObject>> dots_;
};
