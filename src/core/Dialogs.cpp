/*
 * Opens alerts as overlays and lets follow-up work wait on the stage until no overlay is left.
 */
#include "core/Dialogs.h"

#include "base/Log.h"
#include "scene/SceneManager.h"
#include "scene/Stage.h"

void showSimpleDialog(AlertParams alert)
{
    log2(alert.title, ":", alert.text);
    scenes.showOverlay(std::move(alert));
}

void showSimpleDialog(std::string title, std::string text)
{
    showSimpleDialog({.title = std::move(title), .text = std::move(text)});
}

void showDialogThen(const Life& owner, AlertParams alert, Action next)
{
    // The alert must open before the wait begins; otherwise the condition could already hold and
    // `next` would run too early.
    showSimpleDialog(std::move(alert));
    afterOverlay(owner, std::move(next));
}

void afterOverlay(const Life& owner, Action next)
{
    stage.await(
        owner, [] { return !scenes.overlay(); }, std::move(next));
}

FailureCallback showFailure(std::string title)
{
    return [title = std::move(title)](const Failure& failure) { showSimpleDialog(title, failure.text); };
}
