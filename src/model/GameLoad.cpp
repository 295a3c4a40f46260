/*
 * Wraps failure callbacks so that the player hears of a failure in the right way and at the right
 * time. One wrapper offers a reload when the server may have acted, the other holds an unanswered
 * failure back until a dialog can come up.
 */
#include "model/GameLoad.h"

#include "core/BackKey.h"
#include "core/CommonScenes.h"
#include "core/Dialogs.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

void offerReload(std::string title, std::string text)
{
    showSimpleDialog(
        {.title = std::move(title), .text = std::move(text), .buttonText = "Reload", .action = gameLoad.reload});
}

FailureCallback showFailureOrOfferReload(std::string title)
{
    // Both arguments need the title, so neither may move it away.
    return offerReloadOr(title, showFailure(title));
}

FailureCallback offerReloadOr(std::string title, FailureCallback tell)
{
    return [title = std::move(title), tell = std::move(tell)](const Failure& failure) {
        if (failure.mayHaveBeenDone())
            offerReload(title, "Network error");
        else
            callIfSet(tell, failure);
    };
}

bool isPlayerFree()
{
    const Scene* screen = scenes.current();
    return screen && !scenes.overlay() && !screen->holdsPlayer() && screen->path() != LoadingParams::scenePath;
}

// `tell` is called directly, so it has to be set.
FailureCallback tellWhenFree(FailureCallback tell)
{
    const auto latestLoad = [] { return std::pair(mainPlayer.id, mainPlayer.lastLoadAt); };
    // `before` is taken when the callback is made, not when it fails, so that a load during the
    // call is noticed too.
    return [=, before = latestLoad()](const Failure& failure) {
        if (!failure.isUnanswered)
            return tell(failure);
        stage.await(
            stage.life, [] { return isPlayerFree() && backKey.isScreenUppermost(); },
            [=] {
                // Another player id or load time means that a load came in between, and the
                // failure is dropped.
                if (latestLoad() == before)
                    tell(failure);
            });
    };
}
