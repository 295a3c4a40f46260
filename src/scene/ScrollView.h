#pragma once

#include "scene/Group.h"
#include "scene/Transitions.h"

class Shape;

enum class Axis { Vertical, Horizontal };

// A window on something longer, centred on its position. It is dragged, flung or turned with the wheel.
//
// Things go into `content`, whose origin starts at the window's top left corner. In a reversed one, a horizontal list
// for a right-to-left language, the origin starts at the top right corner and things lie at negative x.
class ScrollView : public Group {
public:
    struct Options {
        Size size{};
        Axis axis = Axis::Vertical;
        bool isReversed = false;
        // Free room after the end of the content.
        double endMargin = 0;
        bool bounces = true;
        bool hasScrollBar = false;
        std::string id{};
    };

    explicit ScrollView(const Options& options);

    Group& content = add<Group>();
    // Only code can move a locked view.
    bool isLocked = false;
    // After each move, with the new offset.
    std::function<void(double offset)> onScroll;

    // How far it has been scrolled: from 0 to `maxOffset`, and a little beyond while it bounces.
    double offset() const { return offset_; }
    double maxOffset() const;
    // Without it the length is that of what lies in `content`.
    void setScrollLength(double length);
    void scrollTo(double offset, int time = 0, Action onComplete = {});
    // From now on the content fades away where it goes on beyond the window. For one without a frame around it.
    void fadeAtEnds();

    Rect localBounds() const override { return *clip; }

    // For the stage's input. A finger that comes down stops a fling, and is no tap if the content was moving fast.
    bool catchFling();
    bool wantsDrag(const Touch& touch) const;
    void beginDrag(const Touch& touch);
    void turnWheel(double steps);

protected:
    virtual void didScroll() {}
    double windowLength() const { return std::abs(along({clip->width, clip->height})); }
    // The place in `content` that lies this far along and in the middle across.
    Point placeAt(double distance) const;

private:
    double along(Point way) const;
    double fingerAt(Point contentPoint) const { return along(contentToLocal(contentPoint)); }
    bool handle(const Touch& touch);
    void stop();
    void moveFrame();
    void setOffset(double offset);
    void showScrollBar();
    void showFading();

    Options options_;
    std::optional<double> length_;
    double offset_ = 0;
    bool fadesAtEnds_ = false;
    // Points a frame.
    double speed_ = 0;
    std::optional<double> finger_;
    double offsetLastFrame_ = 0;
    std::optional<double> wheelTarget_;
    Ref<Shape> scrollBar_;
    // What moves it by itself: a fling, a bounce or `scrollTo`.
    Life motion_{life};
};
