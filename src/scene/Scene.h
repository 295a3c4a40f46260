#pragma once

#include "base/Fields.h"
#include "scene/Group.h"

#include <any>

// What a screen is opened with is a plain struct that names the screen:
//
//     struct HelpParams {
//         static constexpr char scenePath[] = "Scenes.HelpScene";
//         int helpId = 0;
//     };
template <class T>
concept ParameterStruct = std::convertible_to<decltype(T::scenePath), std::string_view>;

// Such a struct, or JSON from a data file that fills it by its field list, or nothing.
class SceneParams {
public:
    SceneParams() = default;
    SceneParams(Json fields) : value_(std::move(fields)) {}
    template <ParameterStruct T>
    SceneParams(T value) : value_(std::move(value)), scenePath_(T::scenePath)
    {}

    // No parameters at all, which some screens tell apart from empty ones.
    bool isAbsent() const { return !value_.has_value(); }
    // False for the struct of another screen.
    bool areFor(std::string_view path) const { return scenePath_.empty() || scenePath_ == path; }

    // For a screen that has more than one struct. Null unless this one was given.
    template <class T>
    const T* find() const
    {
        return std::any_cast<T>(&value_);
    }

    // The struct, with its defaults if none was given. It is an error if another one was.
    template <class T>
    T as() const
    {
        if (const T* value = find<T>())
            return *value;
        if (!scenePath_.empty())
            failOnWrongStruct();
        if constexpr (Record<T>)
            if (const Json* fields = find<Json>())
                return fields->as<T>();
        return T{};
    }

private:
    [[noreturn]] void failOnWrongStruct() const;

    std::any value_;
    std::string_view scenePath_;
};

enum class Phase { Will, Did };

// A screen or an overlay: a group whose origin is the top left corner of the content area.
//
// `create` runs once, then `show` and `hide` at each visit, each in both phases. A hidden screen keeps all it has. An
// overlay is destroyed when it is hidden, unless it was only interrupted; the screen beneath it hears nothing of it.
class Scene : public Group {
public:
    Scene();
    ~Scene() override;

    // From just before `show` until the "will" phase of `hide` is over.
    Life shown{life};

    // For what belongs to a screen and must follow its visits: before the first phase of `show`, after the second, and
    // before the first of `hide`.
    Signal<const SceneParams&> willShow;
    Signal<> didShow;
    Signal<> willHide;

    // The `scenePath` of its struct.
    const std::string& path() const { return id; }

    // Nothing but the screen itself may lead the player on: a replay, say, or the board of a live battle.
    virtual bool holdsPlayer() const { return false; }

    virtual void create(const SceneParams&) {}
    virtual void show(Phase, const SceneParams&) {}
    virtual void hide(Phase) {}
    virtual void destroy() {}
};
