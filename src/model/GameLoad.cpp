#include "model/GameLoad.h"

#include "core/CommonScenes.h"
#include "core/Dialogs.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

void offerReload(std::string title, std::string text)
{
    showSimpleDialog(
        {.title = std::move(title), .text = std::move(text), .buttonText = "Reload", .action = gameLoad.reload});
}

FailureCallback showFailureOrOfferReload(std::string title)
{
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

FailureCallback tellWhenFree(FailureCallback tell)
{
    return [tell = std::move(tell)](const Failure& failure) {
        if (!failure.isUnanswered || isPlayerFree())
            return tell(failure);
        const auto isLoading = [] { return scenes.currentPath() == LoadingParams::scenePath; };
        stage.await(
            stage.life, [isLoading] { return isLoading() || isPlayerFree(); },
            [isLoading, tell, failure] {
                if (!isLoading())
                    tell(failure);
            });
    };
}
