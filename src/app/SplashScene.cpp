/*
 * Shows black while it asks the server which layout the loading screen should have, then goes to
 * the loading screen. The answer is left in launcher.newSplash, and it is stored before the scene
 * changes. A failure leads on as well, with the old layout.
 */
#include "app/Launcher.h"
#include "app/SplashParams.h"
#include "base/Log.h"
#include "core/CommonScenes.h"
#include "core/Endpoints.h"
#include "core/Network.h"
#include "core/Toolbox.h"
#include "platform/Platform.h"
#include "scene/SceneManager.h"
#include "scene/Shape.h"
#include "scene/Stage.h"

namespace {

// Asks whether this device is to see the new layout of the loading screen.
void isShowNewSplash(Action onSuccess, FailureCallback onFailure)
{
    const std::string version = Toolbox::getAppVersion();
    const auto keepAnswer = [onSuccess](const Json& data) {
        // The present value is the fallback for an answer without a usable flag.
        launcher.newSplash = data["better_splash_screen"].boolean(launcher.newSplash);
        callIfSet(onSuccess);
    };
    network.request({.path = API_SET_SPLASH,
                     .body = {{"udid", platform.device.id},
                              {"device_name", platform.device.name},
                              {"game_version", version.empty() ? "2" : version}},
                     .onFailure = std::move(onFailure),
                     .onReply = keepAnswer});
}

// A moment of black before the loading screen, whose layout the server chooses meanwhile.
class SplashScene final : public Scene {
    void create(const SceneParams&) override
    {
        add<Shape>(stage.centre(), {.size = Stage::fullScreen, .fill = Color::grey(0)});
    }

    void show(Phase phase, const SceneParams&) override
    {
        // show() is called for more than one phase; without this the request would also go out
        // before the scene is up.
        if (phase == Phase::Will)
            return;
        // Success and failure share this one guarded step.
        const auto goOn = shown.guard([] { scenes.gotoScene(LoadingParams{}); });
        isShowNewSplash(goOn, [goOn](const Failure&) {
            log("Failed to get response from server for New Splash.");
            launcher.newSplash = false;
            goOn();
        });
    }
};

} // namespace

std::unique_ptr<Scene> makeSplash()
{
    return std::make_unique<SplashScene>();
}
