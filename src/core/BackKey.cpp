#include "core/BackKey.h"

#include "base/Log.h"
#include "platform/Platform.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

BackKeyHandler::BackKeyHandler()
{
    // A screen that sets no action must not inherit that of one which may be gone.
    scenes.willChange.connect(life_, [this](const std::string&) { action = {}; });
    if (!platform.device.isAndroid())
        return;
    stage.input.key.connect(life_, [this](const Key& key) {
        if (!key.isDown && (key.name == "back" || key.name == "n"))
            act();
    });
}

void BackKeyHandler::act() const
{
    log3("some body try to use mobile back key");
    if (const auto* operation = std::get_if<Action>(&action))
        return callIfSet(*operation);
    if (!std::holds_alternative<std::string>(action))
        return;

    const std::string name = std::get<std::string>(action);
    // On a keyboard Escape is how one dismisses a dialog, which must not cost the whole game.
    if (name == "hideOverlay" || (name == "exit" && scenes.overlay()))
        scenes.hideOverlay();
    else if (name == "exit")
        platform.wantsExit = true;
    else
        scenes.gotoScene(name);
}
