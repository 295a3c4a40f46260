#pragma once

#include "base/Global.h"
#include "scene/DisplayObject.h"

#include <string>
#include <variant>
#include <vector>

// Nothing, "hideOverlay", "exit", the path of a scene to go to, or something to call.
using BackAction = std::variant<std::monostate, std::string, Action>;

// The phone's back key, which is Escape on a keyboard. What is uppermost decides what it does, and nothing beneath
// hears of it: a view that has claimed the key, else the overlay, which is hidden, else the screen.
class BackKeyHandler {
public:
    BackKeyHandler();

    // The screen's. Each screen sets it when it is shown, and nobody else does.
    BackAction action;

    // For a view that covers what lies beneath it. It holds whenever the view is showing, and takes the place of that
    // view's earlier claim. Without a wish the key does nothing.
    void claim(DisplayObject& view, BackAction wish = {});
    // For as long as that life lasts, the key does nothing, whatever is uppermost.
    void switchOff(const Life& owner);
    bool isSwitchedOff() const;
    // Nothing covers the screen, and nobody has switched the key off.
    bool isScreenUppermost() const;

private:
    struct Claim {
        Ref<DisplayObject> view;
        BackAction action;
    };

    const Claim* claimOf(const DisplayObject* view) const;
    // A view with a claim, the overlay or the screen.
    const DisplayObject* uppermost() const;
    BackAction uppermostAction() const;
    void act() const;

    std::vector<Claim> claims_;
    std::vector<Life::Watch> switchedOffBy_;
    Life life_;
};

inline BackKeyHandler& backKey = globalPlace<BackKeyHandler>.object;

namespace BackKey {
inline BackAction& _backAction = globalPlace<BackKeyHandler>.object.action;
}
