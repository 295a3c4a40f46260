#pragma once

#include "base/Global.h"
#include "scene/Scene.h"

#include <deque>
#include <map>

// One row of the scene table.
struct SceneRow {
    enum class Kind { Screen, Overlay };

    std::string path;
    Kind kind;
    std::unique_ptr<Scene> (*make)();
    // What the tests and tools/shot open it with.
    std::function<SceneParams()> sample{};

    SceneParams sampleParams() const { return sample ? sample() : SceneParams{}; }
};

// Shows one screen, and at most one overlay above it.
//
// A change happens within the call that asks for it. Only one that is asked for from inside another (in a screen's
// `show`, say) waits until that one is complete.
class SceneManager {
public:
    struct Effect {
        // Milliseconds in which it fades in. The "did" phase comes after them.
        int fadeTime = 0;
    };

    explicit SceneManager(std::vector<SceneRow> table) : table_(std::move(table)) {}

    // Just before a screen, not an overlay, is created or shown.
    Signal<const std::string&> willChange;

    // Closes the overlay. Going to the current screen hides it and shows it again.
    template <ParameterStruct Params>
    void gotoScene(Params params, Effect effect = {0})
    {
        gotoScene(Params::scenePath, std::move(params), effect);
    }
    // Takes the place of the overlay that is there. It is modal if it covers the screen with something that takes
    // touches, as the kit's overlays do.
    template <ParameterStruct Params>
    void showOverlay(Params params, Effect effect = {0})
    {
        showOverlay(Params::scenePath, std::move(params), effect);
    }
    // The same, but the overlay that is there only steps aside: it is hidden and keeps all it has. It shows again,
    // without parameters, when `hideOverlay` leaves no other, unless the screen has changed by then, or it has
    // been opened anew.
    void interruptOverlay(const std::string& path, SceneParams params);
    void hideOverlay(Effect effect = {0});

    // By a path that was remembered or comes from a data file, and for a visit without parameters. A path
    // without a row, or the struct of another screen, is an unhandled error and changes nothing.
    void gotoScene(const std::string& path, SceneParams params = {}, Effect effect = {0});
    void showOverlay(const std::string& path, SceneParams params = {}, Effect effect = {0});

    // Creates a screen ahead of its first visit.
    void loadScene(const std::string& path);
    // Its next visit creates it afresh. The current screen stays.
    void removeScene(const std::string& path);
    void removeHidden();

    // Paths are empty, and scenes null, where there is none.
    const std::string& currentPath() const { return currentPath_; }
    const std::string& previousPath() const { return previousPath_; }
    std::string overlayPath() const { return overlay_ ? overlay_->path() : ""; }
    Scene* current() const { return getScene(currentPath_); }
    Scene* overlay() const { return overlay_.get(); }
    // Shown or hidden. It never creates one.
    Scene* getScene(const std::string& path) const;

    // The loaded screen or overlay that has this interface.
    template <class Interface>
    Interface* find() const
    {
        for (const auto& [path, scene] : screens_)
            if (auto* found = dynamic_cast<Interface*>(scene.get()))
                return found;
        return dynamic_cast<Interface*>(overlay());
    }

    const std::vector<SceneRow>& table() const { return table_; }
    const SceneRow* row(const std::string& path) const;
    // For tests with screens of their own.
    void addRow(SceneRow row) { table_.push_back(std::move(row)); }

private:
    void change(Action steps);
    bool canOpen(const std::string& path, const SceneParams& params = {}) const;
    Scene& screen(const std::string& path, const SceneParams& params);
    Scene& make(const std::string& path, Group& layer);
    void reveal(Scene& scene, const SceneParams& params, Effect effect, Ref<Scene> leaving = {});
    void fade(Scene& scene, double alpha, Effect effect, Action onEnd);
    void endFade();
    void conceal(Scene& scene);
    void discard(Scene& scene);
    void openOverlay(const std::string& path, const SceneParams& params, Effect effect);
    void closeOverlay();
    void resumeInterrupted();
    void dropInterrupted();

    std::vector<SceneRow> table_;
    std::map<std::string, Ref<Scene>> screens_;
    Ref<Scene> overlay_;
    Ref<Scene> interrupted_;
    std::string currentPath_;
    std::string previousPath_;
    std::deque<Action> changes_;
    Action afterFade_;
};

inline SceneManager& scenes = globalPlace<SceneManager>.object;
