#pragma once

#include "scene/Scene.h"

// The base of the screens that show a reward in the dark, and then wait for a tap. It serves as an overlay too. The
// back key is a tap. Each visit begins with an empty stage and without a way on; times are in milliseconds.
//
//     props->add<CardView>({}, {.cardId = id});
//     scatterJunk({.time = 800, .earliest = 100, .latest = 500});
//     flash({.growTime = 400, .fadeTime = 900, .onPeak = [this] { showContinueLabel(500); allowContinue(); }});
class BlackStage : public Scene {
public:
    BlackStage();

    bool holdsPlayer() const override { return true; }

protected:
    // Of twenty pieces, each of which starts at its own moment.
    struct Swarm {
        int time = 0;
        int earliest = 0;
        int latest = 0;
    };

    struct Flash {
        int delay = 0;
        int growTime = 0;
        int fadeTime = 0;
        // The middle of the stage can't be seen just then.
        Action onPeak{};
        Action onEnd{};
    };

    static constexpr int swarmSize = 20;

    // What a tap does after `allowContinue`, and before it.
    virtual void goOn() = 0;
    virtual void tapEarly() {}

    void allowContinue() { mayContinue_ = true; }
    // "Tap to continue", in the lower right corner.
    void showContinueLabel(int fadeTime = 0);

    // Debris flies from the middle out of the screen.
    void scatterJunk(const Swarm& swarm);
    // Such pictures fly in from all sides, and vanish in the middle. They are counted from 0.
    void flyIn(const std::string& picture, const std::function<void(int index)>& onArrival);
    // A glow swells over the whole stage, and fades.
    void flash(const Flash& flash);
    // Rays of light come up behind the props, and stay.
    void shine(Color color = Color::hex(0xff7a14));
    // Ends debris, flights and glow at once. Their callbacks don't run.
    void clearEffects() { effects_->removeChildren(); }

    // For what a visit shows. Its origin is the middle of the screen.
    Ref<Group> props;

private:
    void clear();

    Ref<Group> light_;
    Ref<Group> effects_;
    Ref<DisplayObject> continueLabel_;
    bool mayContinue_ = false;
};
