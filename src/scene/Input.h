#pragma once

#include "scene/Group.h"

#include <set>

class ScrollView;
class TextField;

// Brings touches and keys to the objects they are meant for.
//
// A touch goes to what lies under the finger, from the top down, until an object takes it. An object that sets the
// focus gets the rest of that touch wherever the finger goes. A scroll view takes over a touch that began in it as soon
// as it is a drag, and whoever had it hears "cancelled".
class Input {
public:
    // Further than this from its start, a touch is a drag and no tap.
    static constexpr double dragDistance = 8;

    explicit Input(Group& root) : root_(root) {}

    // Touches that no object took, and keys that no text field took.
    Signal<const Touch&> unclaimedTouch;
    Signal<const Key&> key;
    // Every touch as it ends, after whoever took it has heard of that.
    Signal<const Touch&> touchEnded;

    void handle(Touch touch);
    void handle(const Wheel& wheel);
    void handle(const Key& pressed);
    void handle(const TypedText& typed);
    void handle(const Focus& focus);

    // Until the touch ends, or the object is removed or hidden.
    void setFocus(DisplayObject& object) { focus_ = object; }
    void releaseFocus(const DisplayObject& object);
    DisplayObject* focus() const { return focus_.get(); }

    // For as long as that life lasts, keys and typed text reach nobody.
    void holdKeys(const Life& owner) { keyHolder_ = owner.watch(); }

    // Null closes the keyboard. The tab key moves on to the next field of the same screen or overlay.
    void setKeyboardFocus(TextField* field);
    TextField* keyboardFocus() const;

    // Called every frame: what is no longer showing loses its focus.
    void dropLostFocus();

    // The objects at a point in content coordinates, from the top down, each group after its children.
    std::vector<Ref<DisplayObject>> objectsAt(Point point) const;

private:
    // The object that took it, if any.
    Ref<DisplayObject> deliver(const Touch& touch);
    bool handOverToScrollView(const Touch& touch);
    void focusNeighbour(bool isNext);

    Group& root_;
    std::optional<Point> start_;
    Point last_;
    bool isTap_ = false;
    Ref<DisplayObject> firstTaker_;
    Ref<DisplayObject> focus_;
    // The scroll views around the first taker. They may outlast it: a list drops the rows that leave its view.
    std::vector<Ref<ScrollView>> scrollViews_;
    Ref<TextField> keyboardFocus_;
    bool isTyping_ = false;
    // While input goes elsewhere, the keyboard is not the game's to open or close.
    bool getsInput_ = true;
    Life::Watch keyHolder_;
    // Keys that went down in a text field or while they were held, so that their release isn't taken for a command.
    std::set<std::string> spentKeys_;
};
