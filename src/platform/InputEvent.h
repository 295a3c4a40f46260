#pragma once

#include "base/Geometry.h"

#include <string>
#include <variant>

enum class TouchPhase { Began, Moved, Ended, Cancelled };

// A finger, or the mouse with its left button down. Places are in content coordinates.
struct Touch {
    TouchPhase phase = TouchPhase::Began;
    Point position{};
    // Where this touch began. The stage fills it in.
    Point start{};
};

struct Wheel {
    Point position{};
    // In notches; positive is onwards.
    double steps = 0;
};

struct Key {
    // In lower case: "a", "left", "backspace", "return". Escape is "back".
    std::string name{};
    bool isDown = true;
    bool shift = false;
    bool control = false;
};

struct TypedText {
    std::string text{};
};

// Input goes to another window or to a sheet of the phone from now on, or comes to the game again.
struct Focus {
    bool isGained = true;
};

struct SystemEvent {
    enum class Type { applicationStart, applicationSuspend, applicationResume, applicationOpen, applicationExit };

    Type type = Type::applicationStart;
    // Set if the game was opened through a link.
    std::string url{};
};

using InputEvent = std::variant<Touch, Wheel, Key, TypedText, Focus, SystemEvent>;
