#pragma once

#include "base/Global.h"
#include "scene/Group.h"
#include "scene/Input.h"
#include "scene/Timers.h"
#include "scene/Transitions.h"

struct DrawItem;

// The display tree with its clock: timers, transitions, input and the frame event.
class Stage : public Timers, public Transitions {
public:
    // Milliseconds. There is one frame rate, 60 a second.
    static constexpr double frameTime = 1000.0 / 60;
    // Covers the content area of every device.
    static constexpr Size fullScreen{570, 360};

    explicit Stage(Size contentSize) : contentSize_(contentSize) {}
    ~Stage() { clear(); }

    // Lasts as long as the game: the owner of what belongs to no view.
    Life life;

    Group root;
    Group& sceneLayer = root.add<Group>();
    Group& overlayLayer = root.add<Group>();
    // Above every scene and overlay, and outliving them: banners, the mentor, the activity indicator.
    Group& topLayer = root.add<Group>();

    Input input{root};
    // The direction of the language, for texts whose letters don't tell.
    bool isRightToLeft = false;

    Signal<> enterFrame;
    Signal<const SystemEvent&> systemEvent;
    // What a handler threw, at the end of that frame.
    Signal<const std::string&> unhandledError;

    Size contentSize() const { return contentSize_; }
    double width() const { return contentSize_.width; }
    double height() const { return contentSize_.height; }
    Point centre() const { return {width() / 2, height() / 2}; }

    // The time of the last frame on the beat, which is every second one. All that moves slowly or without end moves on
    // the beat only, so that a screen which merely stands is drawn half as often.
    double beat() const { return beat_; }
    bool isOnBeat() const { return beat_ == now(); }

    // Asks in every frame from the next one on. The action runs the first time that the condition holds.
    void await(const Life& owner, std::function<bool()> condition, Action action);

    // One frame: timers, transitions, the frame event. Then what was removed is freed.
    void step(double elapsed = frameTime);
    // Replaces the list with what there is to see.
    void paint(std::vector<DrawItem>& list) const;

    // Drops all that runs and all that shows, without calling any handler.
    void clear();

private:
    friend class DisplayObject;

    void retire(std::unique_ptr<DisplayObject> object);

    Size contentSize_;
    double beat_ = 0;
    std::vector<std::unique_ptr<DisplayObject>> retired_;
};

inline Stage& stage = globalPlace<Stage>.object;
