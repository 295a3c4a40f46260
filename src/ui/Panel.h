#pragma once

#include "scene/Shape.h"
#include "ui/BaseView.h"
#include "ui/Theme.h"

// The board that dialogs and pages stand on, centred on its position. It takes the touches on it.
class Panel : public BaseView {
public:
    struct Options {
        Size size{};
        // A heading with a line beneath it.
        std::string title{};
        Color fill = Theme::overlayBackGroundColor;
        Color border = Theme::overlayStrokeColor;
        std::string id{};
    };

    static constexpr double borderWidth = 5;
    static constexpr Size cornerButtonSize{30, 30};

    explicit Panel(const Options& options);

    // The border alone, for what reaches to it and would cover its round corners. It lies above that, where the panel
    // of this size lies beneath.
    static Shape::Options rim(Size size);

    // The room inside the border and below the heading, in the panel's own coordinates.
    Rect body() const { return body_; }
    // The middle of a round button that reaches out of an upper corner: the left with -1, the right with 1.
    Point corner(int side) const;

private:
    Size size_;
    Rect body_;
};
