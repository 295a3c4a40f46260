/*
 * Opens, fades and closes screens and overlays. What alters them is queued through `change`, which
 * completes a running fade before each entry. Screens are built once and kept, while an overlay is
 * made anew for each opening, with at most one other set aside in `interrupted_`. The scenes' own
 * `create`, `show`, `hide` and `destroy` run inside `shield`, so one that throws doesn't stop the
 * queue.
 */
#include "scene/SceneManager.h"

#include "base/Log.h"
#include "scene/Shape.h"
#include "scene/Stage.h"
#include "scene/StepsAside.h"

namespace {

// The wood behind all pages.
constexpr Color coverColor = Color::hex(0x8a4f26);
constexpr int coverTime = 150;

// The new screen comes out of a cover that lets all touches through. Meanwhile it gets what it has asked the server
// for.
void softenCut()
{
    auto& cover = stage.sceneLayer.add<Shape>(stage.centre(), {.size = Stage::fullScreen, .fill = coverColor});
    cover.ignoresTouches = true;
    stage.fadeAway(cover, {.time = coverTime, .isBrisk = true});
}

} // namespace

void SceneManager::gotoScene(const std::string& path, SceneParams params, Effect effect)
{
    if (!canOpen(path, params))
        return;
    // Captured by value, because the steps may run after the caller's arguments are gone.
    change([=, this] {
        closeOverlay();
        dropInterrupted();
        Ref<Scene> leaving;
        if (Scene* scene = current()) {
            conceal(*scene);
            leaving = *scene;
        }
        // Opening the current screen again leaves the previous path as it was.
        if (path != currentPath_)
            previousPath_ = std::exchange(currentPath_, path);
        willChange.emit(path);
        reveal(screen(path, params), params, effect, leaving);
        // Without a fade time `reveal` has already finished here. A screen that replaces itself
        // needs no softening.
        if (leaving && leaving.get() != current() && effect.fadeTime <= 0)
            softenCut();
    });
}

void SceneManager::showOverlay(const std::string& path, SceneParams params, Effect effect)
{
    if (!canOpen(path, params))
        return;
    change([=, this] {
        // An overlay that steps aside is left for `openOverlay` to set aside, unless it is the
        // very one asked for.
        if (!dynamic_cast<StepsAside*>(overlay()) || overlayPath() == path)
            closeOverlay();
        if (interrupted_ && interrupted_->path() == path)
            dropInterrupted();
        openOverlay(path, params, effect);
    });
}

void SceneManager::interruptOverlay(const std::string& path, SceneParams params)
{
    if (!canOpen(path, params))
        return;
    change([=, this] { openOverlay(path, params, {0}); });
}

void SceneManager::hideOverlay(Effect effect)
{
    change([=, this] {
        // The end step also runs when another change cuts the fade short, so the overlay is closed
        // before that change begins.
        if (overlay_)
            fade(*overlay_, 0, effect, [this] {
                closeOverlay();
                resumeInterrupted();
            });
    });
}

void SceneManager::loadScene(const std::string& path)
{
    // `create` gets absent parameters here and is not called again when the screen is opened
    // later.
    if (canOpen(path) && !getScene(path))
        change([=, this] { screen(path, {}); });
}

void SceneManager::removeScene(const std::string& path)
{
    change([=, this] {
        if (Scene* scene = getScene(path); scene && scene != current() && scene != overlay())
            discard(*scene);
    });
}

void SceneManager::removeHidden()
{
    // A copy, because a scene's `destroy` may ask for changes that add to `screens_` before
    // `removeScene` returns.
    const auto screens = screens_;
    for (const auto& [path, scene] : screens)
        removeScene(path);
}

Scene* SceneManager::getScene(const std::string& path) const
{
    if (overlay_ && overlay_->path() == path)
        return overlay();
    // A removed screen leaves its entry behind with an empty Ref, which gives null too.
    const auto found = screens_.find(path);
    return found == screens_.end() ? nullptr : found->second.get();
}

const SceneRow* SceneManager::row(const std::string& path) const
{
    const auto found = std::ranges::find(table_, path, &SceneRow::path);
    return found == table_.end() ? nullptr : &*found;
}

void SceneManager::change(Action steps)
{
    changes_.push_back(std::move(steps));
    // The running entry stays at the front until it is done, so a second one means that a loop
    // further up the stack will get to it.
    if (changes_.size() > 1)
        return;
    for (; !changes_.empty(); changes_.pop_front()) {
        endFade();
        shield(changes_.front());
    }
}

bool SceneManager::canOpen(const std::string& path, const SceneParams& params) const
{
    if (row(path) && params.areFor(path))
        return true;
    // Thrown inside `shield`, so the caller merely gets false.
    shield([&] {
        throw std::logic_error((row(path) ? "another screen's parameters for " : "there is no scene ") + path);
    });
    return false;
}

Scene& SceneManager::screen(const std::string& path, const SceneParams& params)
{
    if (!screens_[path]) {
        Scene& scene = make(path, stage.sceneLayer);
        // Entered before `create`, so that the screen can already be found by its path.
        screens_[path] = scene;
        shield([&] { scene.create(params); });
    }
    return *screens_[path];
}

Scene& SceneManager::make(const std::string& path, Group& layer)
{
    // The path must be in the table, which `canOpen` has checked before the change was queued.
    Scene& scene = layer.adopt(row(path)->make());
    scene.id = path;
    scene.isVisible = false;
    return scene;
}

void SceneManager::reveal(Scene& scene, const SceneParams& params, Effect effect, Ref<Scene> leaving)
{
    // The screen that leaves stays in sight until the new one covers it.
    if (leaving)
        leaving->isVisible = effect.fadeTime > 0;
    // Comes after the leaving screen is hidden: when a screen is reopened the two are the same,
    // and it must end up visible.
    scene.toFront();
    scene.isVisible = true;
    scene.alpha = 0;
    scene.shown.renew();
    scene.willShow.emit(params);
    shield([&] { scene.show(Phase::Will, params); });
    fade(scene, 1, effect, [&scene, params, leaving] {
        if (leaving && leaving.get() != &scene)
            leaving->isVisible = false;
        scene.show(Phase::Did, params);
        scene.didShow.emit();
    });
}

// Nothing can be touched meanwhile. Any further change ends the fade at once.
void SceneManager::fade(Scene& scene, double alpha, Effect effect, Action onEnd)
{
    Ref<Shape> cover;
    if (effect.fadeTime > 0) {
        cover = stage.overlayLayer.add<Shape>(stage.centre(), {.size = Stage::fullScreen, .fill = Color::clear()});
        cover->blockTouches();
        const auto onStep = [&scene, from = scene.alpha, alpha](double share) {
            scene.alpha = std::lerp(from, alpha, share);
        };
        // The empty change is enough to finish, since `change` calls `endFade` first.
        stage.moveTo(*cover, {.time = effect.fadeTime, .onStep = onStep, .onComplete = [this] { change([] {}); }});
    }
    // Sets the final alpha itself, because a fade that is cut short has not reached it.
    afterFade_ = [&scene, alpha, cover, onEnd] {
        cover.remove();
        scene.alpha = alpha;
        onEnd();
    };
    if (!cover)
        endFade();
}

void SceneManager::endFade()
{
    // Emptied before it runs, so a nested call can't run the same ending twice.
    shield([this] { callIfSet(std::exchange(afterFade_, {})); });
}

void SceneManager::conceal(Scene& scene)
{
    scene.willHide.emit();
    shield([&] { scene.hide(Phase::Will); });
    // Ends between the two phases: `hide` in its first phase still finds `shown` alive, in its
    // second no longer.
    scene.shown.end();
    scene.isVisible = false;
    shield([&] { scene.hide(Phase::Did); });
}

void SceneManager::discard(Scene& scene)
{
    shield([&] { scene.destroy(); });
    scene.removeSelf();
}

// One that is still there steps aside.
void SceneManager::openOverlay(const std::string& path, const SceneParams& params, Effect effect)
{
    if (overlay_) {
        // There is room for one overlay set aside, so an older one is destroyed first.
        dropInterrupted();
        conceal(*overlay_);
        interrupted_ = overlay_;
    }
    stage.input.setKeyboardFocus(nullptr);
    overlay_ = make(path, stage.overlayLayer);
    shield([&] { overlay_->create(params); });
    reveal(*overlay_, params, effect);
}

void SceneManager::closeOverlay()
{
    if (Scene* scene = overlay()) {
        conceal(*scene);
        discard(*scene);
    }
}

void SceneManager::resumeInterrupted()
{
    // With nothing set aside this simply empties `overlay_`. One that returns is shown again
    // without `create` and with absent parameters.
    overlay_ = std::exchange(interrupted_, {});
    if (overlay_)
        reveal(*overlay_, {}, {0});
}

void SceneManager::dropInterrupted()
{
    // It was concealed when it was set aside, so it hears no second `hide`.
    if (interrupted_)
        discard(*interrupted_);
}
