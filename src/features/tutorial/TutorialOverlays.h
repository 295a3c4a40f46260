#pragma once

#include "ui/BaseView.h"
#include "ui/Pace.h"
#include "ui/Panel.h"
#include "ui/ZNDialogView.h"

// The mentor of the lessons on live battles. `next` runs when he has left, so guard it.
ZNDialogView& openLessonMentor(std::vector<std::string> texts, ZNDialogView::Side side, Action next);

// The message boxes of the lessons on single features. They belong to no screen, and stay until one of their buttons is
// pressed or somebody removes them.
class TutorialBox : public BaseView {
public:
    // How dark it is behind the box, from 0 to 1, and whether touches reach the screen all the same.
    struct Backdrop {
        double bgAlpha = 0.5;
        bool touchEnabled = false;
    };

    // Animated, it slides down out of the screen.
    void remove(Pace pace);
    // All that show, of either kind.
    static void removeCurrentOverlay();

protected:
    TutorialBox(const Panel::Options& options, const Backdrop& backdrop);

    // Removes the box, and then acts.
    void addButton(Point place, const std::string& label, Action action);

    Panel& panel_;
};

// A banner as wide as the screen: a picture, a message and a button.
class HorizontalOverlayView : public TutorialBox {
public:
    enum class Position { top, middle, bottom };

    struct Options {
        std::string message{};
        Position position = Position::middle;
        Backdrop backdrop{};
        std::string imageName{};
        // The button needs both.
        std::string buttonText{};
        Action buttonAction{};
    };

    static HorizontalOverlayView& open(const Options& options);
    explicit HorizontalOverlayView(const Options& options);
};

// A tall box: a title, a text, a mentor and up to two buttons.
class VerticalOverlayView : public TutorialBox {
public:
    enum class Position { left, centre, right };

    struct Options {
        std::string title{};
        std::string text{};
        Position position = Position::centre;
        Backdrop backdrop{};
        std::string imageName{};
        std::string button1Text{};
        Action button1Action{};
        // Only beside the first.
        std::string button2Text{};
        Action button2Action{};
    };

    static VerticalOverlayView& open(const Options& options);
    explicit VerticalOverlayView(const Options& options);
};
