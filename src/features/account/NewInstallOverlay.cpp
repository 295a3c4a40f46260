/*
 * Offers two ways on from a box that cannot be closed: making a new player, or entering a restore
 * key. It keeps no state, and each button just shows the next overlay. The restore overlay is
 * given no previous scene or overlay here, so closing it falls through to showing this box again.
 */
#include "core/Language.h"
#include "features/navigation/AccountScenes.h"
#include "scene/SceneManager.h"
#include "ui/FormOverlay.h"

namespace {

// Asks somebody without an account whether he is new, or has one elsewhere.
class NewInstallOverlayClass final : public FormOverlay {
    void create(const SceneParams&) override
    {
        Form& form = addBox({.title = Language["Grovanta"], .width = 300, .isClosable = false});
        form.addText(Language["welcome"]).setFontSize(17);
        form.addDivider();
        form.addText(Language["New install help"]);
        form.addButtons({{.label = Language["New User"],
                          .onRelease = [] { scenes.showOverlay(NewProfileParams{}); },
                          .id = "newUser"},
                         {.label = Language["Existing Player"],
                          .onRelease = [] { scenes.showOverlay(RestoreGameParams{}); },
                          .isSecondary = true,
                          .id = "existingPlayer"}});
    }
};

} // namespace

std::unique_ptr<Scene> makeNewInstallOverlay()
{
    return std::make_unique<NewInstallOverlayClass>();
}
