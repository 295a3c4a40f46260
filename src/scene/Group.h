#pragma once

#include "scene/DisplayObject.h"

#include <memory>
#include <optional>
#include <vector>

struct Picture;

// Holds other objects and draws them in order, the last on top. Its position is its own origin, wherever they lie.
class Group : public DisplayObject {
public:
    // Shows the children only where the picture is white.
    struct Mask {
        const Picture* picture = nullptr;
        Rect box{};
    };

    Group();
    ~Group() override;

    // All in the group's own coordinates. What is clipped or masked away takes no touches.
    std::optional<Rect> clip;
    std::optional<Mask> mask;
    // Counts as part of the group for touches, even where no child lies.
    std::optional<Rect> touchArea;

    // Makes a child, places it on top and returns it.
    template <class T>
    T& add(Point position, typename T::Options options)
    {
        return static_cast<T&>(own(new T(std::move(options)), position));
    }

    template <class T, class... Arguments>
    T& add(Point position = {}, Arguments&&... arguments)
    {
        if constexpr (sizeof...(Arguments) == 0 && !std::is_default_constructible_v<T>)
            return static_cast<T&>(own(new T(typename T::Options{}), position));
        else
            return static_cast<T&>(own(new T(std::forward<Arguments>(arguments)...), position));
    }

    template <class T>
    T& adopt(std::unique_ptr<T> child, Point position = {})
    {
        return static_cast<T&>(own(child.release(), position));
    }

    // Moves an object here from wherever it is, on top or to an index. Its x and y stay as they are.
    void insert(DisplayObject& object, std::optional<int> index = {});
    void removeChildren();

    int childCount() const { return int(children_.size()); }
    DisplayObject& child(int index) const { return *children_.at(index); }
    // -1 if it isn't a child of this group.
    int indexOf(const DisplayObject& object) const;
    // Visits all that lies in this group, parents first, from back to front. The visitor must not change the tree.
    void forEachDescendant(const std::function<void(DisplayObject&)>& visit) const;
    // The foremost with this id, or null.
    DisplayObject* descendant(std::string_view wanted) const;

    // At its own size unless another is given.
    void setMask(const std::string& pictureName, Point centre = {}, Size size = {});
    // Whether clip and mask leave this point of the group visible.
    bool lets(Point point) const;

    // The box around the visible children, as far as the clip shows them.
    Rect localBounds() const override;
    void paint(Painter& painter) const override;
    bool covers(Point point) const override;

private:
    friend class DisplayObject;

    // Takes a bare pointer, so that no screen has to compile a smart one for each class that it adds.
    DisplayObject& own(DisplayObject* child, Point position);
    void place(std::unique_ptr<DisplayObject> object, int index);
    std::unique_ptr<DisplayObject> release(DisplayObject& object);

    std::vector<std::unique_ptr<DisplayObject>> children_;
};
