#pragma once

#include "base/Global.h"
#include "base/Signal.h"

#include <string>
#include <variant>

// Nothing, "hideOverlay", "exit", the path of a scene to go to, or something to call.
using BackAction = std::variant<std::monostate, std::string, Action>;

// The phone's back key, which is Escape on a keyboard.
class BackKeyHandler {
public:
    BackKeyHandler();

    // What the key does next. Each screen sets it when it is shown; an overlay leaves it as it is.
    BackAction action;

private:
    void act() const;

    Life life_;
};

namespace BackKey {
inline BackAction& _backAction = globalPlace<BackKeyHandler>.object.action;
}
