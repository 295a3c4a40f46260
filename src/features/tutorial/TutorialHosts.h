#pragma once

#include "base/Global.h"
#include "scene/Scene.h"
#include "ui/Spotlight.h"

struct TutorialStep;

// Where screens and the tutorial meet. A screen says once that it hosts the tutorial, and it, or any view in it, offers
// the actions that the script's steps name by their key:
//
//     tutorialHosts.host(*this);
//     tutorialHosts.offer(*this, "hideButtons", [this] { buttons_->isVisible = false; });
//     tutorialHosts.offer(*this, "pointAtShop", [this](const TutorialStep&, Action done) {
//         spotlight.shineOn(*shopButton_, std::move(done));
//     });
//
// An offer lasts as long as its view, which needn't be on the stage yet.
class TutorialHosts {
public:
    // `done` tells the tutorial that the step's work is over: at once, or when the player has pressed what it points
    // at. Keep it until then: once nobody holds it any more, the step counts as broken off, and its sequence begins
    // again.
    using Operation = std::function<void(const TutorialStep& step, Action done)>;

    // A host in sight, under the name that steps know it by.
    struct Host {
        std::string name{};
        Ref<DisplayObject> view{};
    };

    // At every visit, once its `show` is over, the screen or overlay is announced under its path.
    void host(Scene& scene);
    // For a view that is no scene, once it is there with all its content.
    void announce(const std::string& name, DisplayObject& view);
    // Announces the screen again, once the last overlay above it has closed. A later call takes this one's place.
    void announceAfterOverlay(Scene& screen);
    // The last one announced that is still showing.
    Host inSight() const;

    void offer(DisplayObject& view, std::string key, Operation operation);
    // For a plain effect, which is done at once.
    void offer(DisplayObject& view, std::string key, Action effect);

    // A host has been announced, and steps for it may run.
    Signal<const std::string&, DisplayObject&> hostShown;
    // The running lesson has been given up. Whoever has hidden or barred something for it puts that back.
    Signal<> lessonDropped;

    // Runs what the host, or a view in it, offers under the step's key. Only the first call of `done` counts. False,
    // and nothing runs, if there is no such offer.
    bool perform(const DisplayObject& host, const TutorialStep& step, Action done);
    // The keys on offer in the host, for the test that compares them with the script.
    std::vector<std::string> keysOf(const DisplayObject& host) const;

private:
    struct Offer {
        Ref<DisplayObject> view;
        std::string key;
        Operation operation;
    };

    std::vector<Offer> offers_;
    std::vector<Host> hosts_;
    Life waiting_;
};

inline TutorialHosts& tutorialHosts = globalPlace<TutorialHosts>.object;
