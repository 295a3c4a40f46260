/*
 * Fills in the screen to return to, then opens the help.
 */
#include "core/CommonScenes.h"

#include "scene/SceneManager.h"

void openHelp(HelpParams help)
{
    if (help.previousScene.empty())
        help.previousScene = scenes.currentPath();
    scenes.gotoScene(std::move(help));
}
