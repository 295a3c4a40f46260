#pragma once

#include "base/Seconds.h"
#include "platform/InputEvent.h"
#include "scene/Stage.h"

#include <functional>
#include <string>
#include <string_view>

// The running game as whoever plays it sees it, and the finger that he plays it with.
//
// Objects are named by their `id`, or by the text that they show. `tap`, `shows`, `canReach`, `text` and `tree` also
// know what the practice phone shows.
class Touchscreen {
public:
    virtual ~Touchscreen() = default;

    // Frame by frame.
    virtual void advance(double milliseconds) = 0;
    // Lets time pass in which the player does nothing.
    virtual void skip(Seconds seconds) { advance(seconds * 1000.0); }
    // Says whether the condition came true in time.
    bool advanceUntil(const std::function<bool()>& condition, double limit = 20000);

    // These go through the real input, so they fail to reach what a finger couldn't. Each takes a frame or more.
    void tap(std::string_view name);
    void tapAt(Point point);
    void drag(Point from, Point to, double milliseconds = 200);
    void type(const std::string& text) { send(TypedText{text}); }
    void press(Key key);
    void pressBack() { press({"back"}); }
    void send(const InputEvent& event);

    // The frontmost object of that name that is showing, or null.
    DisplayObject* find(std::string_view name) const;
    bool shows(std::string_view name) const;
    // The frontmost object at that place that listens to touches; null if there is none, or the phone covers it.
    static DisplayObject* takerAt(Point place);
    // It is showing and listens, and nothing covers its middle.
    bool canReach(std::string_view name) const;
    // Throws if there is none, or it is of another class.
    template <class T = DisplayObject>
    T& get(std::string_view name) const
    {
        return dynamic_cast<T&>(require(name));
    }
    // What a text says, or the first text in a group.
    std::string text(std::string_view name) const;
    // All that is showing, with names, places and sizes.
    std::string tree() const;

private:
    virtual void handle(const InputEvent& event) = 0;
    DisplayObject& require(std::string_view name) const;
};
