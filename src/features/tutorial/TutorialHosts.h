#pragma once

#include "base/Global.h"
#include "scene/Scene.h"

struct TutorialStep;

// Where screens and the tutorial meet. A screen says once that it hosts the tutorial, and it, or any view in it, offers
// the actions that the script's steps name by their key:
//
//     tutorialHosts.host(*this);
//     tutorialHosts.offer(*this, "hideButtons", [this] { buttons_->isVisible = false; });
//     tutorialHosts.offer(*this, "pointAtShop", [this](const TutorialStep&, Action done) { onShop_ = done; });
//
// An offer lasts as long as its view, which needn't be on the stage yet.
class TutorialHosts {
public:
    // `done` tells the tutorial that the step's work is over: at once, or when the player has pressed what it points
    // at.
    using Operation = std::function<void(const TutorialStep& step, Action done)>;

    // At every visit, once its `show` is over, the screen or overlay is announced under its path.
    void host(Scene& scene);
    // Announces the screen again, once the last overlay above it has closed. A later call takes this one's place.
    void announceAfterOverlay(Scene& screen);
    void offer(DisplayObject& view, std::string key, Operation operation);
    // For a plain effect, which is done at once.
    void offer(DisplayObject& view, std::string key, Action effect);

    // A host is in sight with all its content, and steps for that scene name may run. A view that is no scene emits it
    // itself.
    Signal<const std::string&, DisplayObject&> hostShown;
    // Runs what the host, or a view in it, offers under the step's key. Only the first call of `done` counts. False,
    // and nothing runs, if there is no such offer.
    bool perform(const DisplayObject& host, const TutorialStep& step, Action done);

private:
    struct Offer {
        Ref<DisplayObject> view;
        std::string key;
        Operation operation;
    };

    std::vector<Offer> offers_;
    Life waiting_;
};

inline TutorialHosts& tutorialHosts = globalPlace<TutorialHosts>.object;
