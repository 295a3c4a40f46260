/*
 * Offers a restore by key, and one by Google where that is possible. Both routes are given this
 * overlay's path, to know where the player came from. Opened with the mode "failure", it changes
 * its text and greys the Google button.
 */
#include "core/BackKey.h"
#include "core/Language.h"
#include "features/account/GoogleConnection.h"
#include "features/navigation/AccountScenes.h"
#include "features/navigation/TutorialScenes.h"
#include "features/tutorial/TutorialHosts.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "ui/FormOverlay.h"

namespace {

// The two ways back to an account: its restore key, and the Google account that it is linked to.
class ExistingPlayerOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        const bool hasGoogle = GoogleLink::canRestore();
        const bool hasFailed = params.as<ExistingPlayerParams>().mode == "failure";
        Form& form = addBox({.title = Language["Grovanta"]});
        // Without Google the mode makes no difference: the third text is used even after a
        // failure, as there is no Google button to explain.
        form.addText(Language[!hasGoogle  ? "Existing Player Desc 3"
                              : hasFailed ? "Existing Player Desc 2"
                                          : "Existing Player Desc"]);

        const Form::Button byKey{.label = Language["Restore With RestorKey"], .onRelease = restoreByKey, .id = "byKey"};
        const Form::Button byGoogle{
            .label = Language["Connect to Google"], .onRelease = restoreByGoogle, .id = "byGoogle"};
        // The order of the list matters: `back()` is the last button, `byGoogle`, and only that
        // one is greyed after a failure.
        if (hasGoogle)
            form.addButtons({byKey, byGoogle}).back()->setGreyed(hasFailed);
        else
            form.addButton(byKey);
        backKey.claim(*this);

        // The start scene's restore button has interrupted the tutorial. Unless a restore works, that has to go on.
        if (scenes.currentPath() == TutorialStartParams::scenePath)
            tutorialHosts.announceAfterOverlay(*scenes.current());
    }

    static void restoreByKey()
    {
        scenes.showOverlay(RestoreGameParams{.previousOverlay = ExistingPlayerParams::scenePath});
    }

    static void restoreByGoogle() { GoogleConnection.askAndConnect(true, ExistingPlayerParams::scenePath); }

    void close() override
    {
        // Stored when the overlay is closed through here; the two restore buttons don't call this
        // themselves.
        settings.saveSetting(Setting::showingRestoreButton, true);
        hideWithAnimation();
    }
};

} // namespace

std::unique_ptr<Scene> makeExistingPlayerOverlay()
{
    return std::make_unique<ExistingPlayerOverlayClass>();
}
