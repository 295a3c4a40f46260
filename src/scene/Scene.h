#pragma once

#include "base/Fields.h"
#include "scene/Group.h"

#include <any>

// What a screen is opened with: a plain struct of its own, or JSON that fills that struct by its field list.
class SceneParams {
public:
    SceneParams() = default;
    template <class T>
    requires(!std::same_as<T, SceneParams>) SceneParams(T value) : value_(std::move(value)) {}

    // No parameters at all, which some screens tell apart from empty ones.
    bool isAbsent() const { return !value_.has_value(); }

    // The struct with its defaults if none was given.
    template <class T>
    T as() const
    {
        if (const auto* value = std::any_cast<T>(&value_))
            return *value;
        if constexpr (Record<T>)
            if (const auto* json = std::any_cast<Json>(&value_))
                return json->as<T>();
        return T{};
    }

private:
    std::any value_;
};

enum class Phase { Will, Did };

// A screen or an overlay: a group whose origin is the top left corner of the content area.
//
// `create` runs once, then `show` and `hide` at each visit, each in both phases. A hidden screen keeps all it has. An
// overlay is destroyed when it is hidden; the screen beneath it hears nothing of it.
class Scene : public Group {
public:
    Scene() { shown.end(); }

    // From just before `show` until the "will" phase of `hide` is over.
    Life shown{life};

    // For what belongs to a screen and must follow its visits: before the first phase of `show`, after the second, and
    // before the first of `hide`.
    Signal<> willShow;
    Signal<> didShow;
    Signal<> willHide;

    // "Scenes.Home".
    const std::string& path() const { return id; }

    virtual void create(const SceneParams&) {}
    virtual void show(Phase, const SceneParams&) {}
    virtual void hide(Phase) {}
    virtual void destroy() {}
};
