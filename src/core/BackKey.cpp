/*
 * Finds what lies uppermost on the stage when the back key is released, and carries out its wish.
 * Views register claims, and lives can switch the key off; entries whose view or life has ended
 * are dropped when the next one is added. `act` asks `uppermostAction`, which checks the switch
 * first, then a claim, then the overlay and last the screen's own action.
 */
#include "core/BackKey.h"

#include "base/Log.h"
#include "platform/Platform.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

BackKeyHandler::BackKeyHandler()
{
    // A screen that sets no action must not inherit that of one which may be gone.
    scenes.willChange.connect(life_, [this](const std::string&) { action = {}; });
    // Elsewhere no key is listened to, but claims are still kept, and `isScreenUppermost` still
    // answers from them.
    if (!platform.device.isAndroid())
        return;
    stage.input.key.connect(life_, [this](const Key& key) {
        if (!key.isDown && key.name == "back")
            act();
    });
}

void BackKeyHandler::claim(DisplayObject& view, BackAction wish)
{
    // Removing the view's earlier claim keeps one claim per view, so `claimOf` cannot find an
    // outdated one.
    std::erase_if(claims_, [&](const Claim& old) { return !old.view || old.view.get() == &view; });
    claims_.push_back({view, std::move(wish)});
}

void BackKeyHandler::switchOff(const Life& owner)
{
    std::erase_if(switchedOffBy_, std::not_fn(&Life::Watch::isAlive));
    switchedOffBy_.push_back(owner.watch());
}

bool BackKeyHandler::isScreenUppermost() const
{
    return !isSwitchedOff() && uppermost() == scenes.current();
}

bool BackKeyHandler::isSwitchedOff() const
{
    return std::ranges::any_of(switchedOffBy_, &Life::Watch::isAlive);
}

const BackKeyHandler::Claim* BackKeyHandler::claimOf(const DisplayObject* view) const
{
    const auto found = std::ranges::find(claims_, view, [](const Claim& each) { return each.view.get(); });
    // A claim whose view is gone holds null and would match a null `view`, hence the first test.
    return view && found != claims_.end() ? &*found : nullptr;
}

const DisplayObject* BackKeyHandler::uppermost() const
{
    const DisplayObject* found = nullptr;
    stage.root.forEachDescendant([&](DisplayObject& view) {
        // The last match wins, so this relies on the walk reaching upper views after lower ones. A
        // claimed view that is not showing is passed over.
        if (&view == scenes.current() || &view == scenes.overlay() || (claimOf(&view) && view.isShowing()))
            found = &view;
    });
    return found;
}

BackAction BackKeyHandler::uppermostAction() const
{
    if (isSwitchedOff())
        return {};
    const DisplayObject* view = uppermost();
    if (const Claim* claim = claimOf(view))
        return claim->action;
    if (view && view == scenes.overlay())
        return "hideOverlay";
    return action;
}

void BackKeyHandler::act() const
{
    log3("some body try to use mobile back key");
    // A copy, because a scene change empties `action` while the wish is still being carried out.
    const BackAction wish = uppermostAction();
    if (const auto* operation = std::get_if<Action>(&wish))
        return callIfSet(*operation);
    if (!std::holds_alternative<std::string>(wish))
        return;

    const std::string& name = std::get<std::string>(wish);
    if (name == "hideOverlay")
        scenes.hideOverlay();
    else if (name == "exit")
        platform.wantsExit = true;
    else
        scenes.gotoScene(name);
}
