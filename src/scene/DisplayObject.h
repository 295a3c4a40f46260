#pragma once

#include "base/Color.h"
#include "base/Geometry.h"
#include "base/Life.h"
#include "base/Signal.h"
#include "platform/InputEvent.h"

#include <functional>
#include <string>

class Group;
class Painter;

// The point of an object that its position names, in shares of its width and height.
namespace Anchor {
inline constexpr Point centre{0.5, 0.5};
inline constexpr Point left{0, 0.5};
inline constexpr Point right{1, 0.5};
inline constexpr Point top{0.5, 0};
inline constexpr Point bottom{0.5, 1};
inline constexpr Point topLeft{0, 0};
inline constexpr Point topRight{1, 0};
inline constexpr Point bottomLeft{0, 1};
inline constexpr Point bottomRight{1, 1};
} // namespace Anchor

// Anything on the stage. Its parent owns it; everybody else holds a `Ref`.
class DisplayObject {
public:
    DisplayObject();
    DisplayObject(const DisplayObject&) = delete;
    DisplayObject& operator=(const DisplayObject&) = delete;
    virtual ~DisplayObject();

    // Ends when this object, or anything above it, is removed.
    Life life;
    // Tests and tools/shot find objects by it.
    std::string id;

    double x = 0;
    double y = 0;
    double xScale = 1;
    double yScale = 1;
    // A further scale for a view's own feedback, such as a button's press, that leaves the owner's alone.
    double feedbackScale = 1;
    double rotation = 0;
    double alpha = 1;
    bool isVisible = true;

    // Says whether it took the touch; if not, what lies beneath is asked. A group hears the touches on its children.
    std::function<bool(const Touch&)> onTouch;
    // A touch that began and ended here without wandering. Having this handler takes the touch.
    Action onTap;
    // Takes touches although it is fully transparent.
    bool isHitTestable = false;
    // Lets all touches through, its children's too.
    bool ignoresTouches = false;

    Point position() const { return {x, y}; }
    void setPosition(Point position);
    void setScale(double scale) { xScale = yScale = scale; }

    // In its own coordinates, before scale and rotation.
    virtual Rect localBounds() const = 0;
    double width() const { return localBounds().width; }
    double height() const { return localBounds().height; }
    Size size() const { return localBounds().size(); }
    // Pictures and shapes change their size. All else is scaled so that it appears this large.
    virtual void setSize(Size size);
    // The size that `setSize` gave or would give.
    virtual Size shownSize() const;
    void setWidth(double width) { setSize({width, shownSize().height}); }
    void setHeight(double height) { setSize({shownSize().width, height}); }
    // Scales it down, never up, until it fits.
    void shrinkToFit(Size room);

    // The upright box around it, in its parent's coordinates and in content coordinates.
    Rect bounds() const { return matrix() * localBounds(); }
    Rect contentBounds() const { return contentMatrix() * localBounds(); }
    Point localToContent(Point point = {}) const { return contentMatrix() * point; }
    Point contentToLocal(Point point) const { return contentMatrix().inverse() * point; }
    Matrix matrix() const
    {
        return Matrix::placing(position(), rotation, xScale * feedbackScale, yScale * feedbackScale);
    }
    Matrix contentMatrix() const;

    Group* parent() const { return parent_; }
    bool isWithin(const DisplayObject& ancestor) const;
    // On the stage, with itself and all above it visible.
    bool isShowing() const;

    void toFront();
    void toBack();
    // Takes it off the stage at once and ends its life. It is freed at the end of the frame. Harmless twice.
    void removeSelf();

    // Takes every touch on it, however transparent it is.
    void blockTouches();

    // Adds what it looks like, in its own coordinates.
    virtual void paint(Painter& painter) const = 0;
    // Whether a point in its own coordinates lies on it.
    virtual bool covers(Point point) const { return localBounds().contains(point); }

private:
    friend class Group;
    friend class Stage;
    template <class T>
    friend class Ref;

    // Its own and those of all that lies in it.
    void endLives();

    Group* parent_ = nullptr;
    // Ends only when the object is freed.
    Life existence_;
};

// An object with a size of its own, placed by its anchor.
class Box : public DisplayObject {
public:
    Point anchor = Anchor::centre;

    Rect localBounds() const override
    {
        return {-anchor.x * size_.width, -anchor.y * size_.height, size_.width, size_.height};
    }
    void setSize(Size size) override { size_ = {std::max(0.0, size.width), std::max(0.0, size.height)}; }
    Size shownSize() const override { return size_; }

protected:
    Box(Size size, Point anchor, std::string id);

private:
    Size size_;
};

[[noreturn]] void failOnFreedObject();

// Names a display object without owning it. It is false from the moment the object is removed. Using it after the
// object has been freed is reported as an unhandled error; it never touches freed memory.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(T& object) : object_(&object), existence_(object.existence_.watch()) {}

    // Null once the object has been removed.
    T* get() const { return *this ? static_cast<T*>(object_) : nullptr; }
    explicit operator bool() const { return existence_.isAlive() && object_->life.isAlive(); }

    T* operator->() const { return &**this; }
    T& operator*() const
    {
        if (!existence_.isAlive())
            failOnFreedObject();
        return static_cast<T&>(*object_);
    }

    // Removes the object if it is still there.
    void remove() const
    {
        if (*this)
            object_->removeSelf();
    }

private:
    DisplayObject* object_ = nullptr;
    Life::Watch existence_;
};
