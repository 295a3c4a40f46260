/*
 * Asks for an invite code and has the game load validate it. An empty field is turned down on the
 * spot, and anything else goes to the server with one handler for success and one for failure.
 * Both handlers write the isInvited setting, and success leads on to the home scene.
 */
#include "base/Log.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/profile/CodeScenes.h"
#include "model/GameLoad.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

namespace {

// Uses no member of the overlay, so it does not matter whether that still exists when the load
// ends.
void didFinishLoading()
{
    log("Finished loading called in invite overlay");
    // Saved before the dialog, so it does not depend on the player closing that.
    settings.saveSetting(Setting::isInvited, true);
    showSimpleDialog({.title = "Invite Code",
                      .text = "You and the player that invited you have received a bonus. Have fun!",
                      .action = [] { scenes.gotoScene(HomeParams{}); }});
}

// Takes the code of the friend who has invited the player. The server checks it in a whole load, and pays both.
class InviteInputOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        completionCallback_ = params.as<InviteInputParams>().completionCallback;
        // The exchange empties the member before the action runs, so showing the overlay again
        // does not repeat it.
        didShow.connect(life, [this] { callIfSet(std::exchange(completionCallback_, {})); });

        Form& form = addBox({.title = Language["Invite Code"]});
        codeField_ = form.addField({.caption = Language["Enter Invite Code"] + ':', .id = "code"});
        form.addButton({.label = Language["Validate"], .onRelease = [this] { validate(); }, .id = "validate"});
        form.addText(Language["Invite input help"]);
    }

    void validate()
    {
        if (codeField_->text().empty())
            return complain("Invite Code", "Please insert your invite key");

        // The handler owns the indicator's hold, so "Checking Code" stays up for as long as the
        // load keeps the handler.
        const auto failedToLoad = [complain = complainOfFailure("Invite Code"),
                                   busy = activityIndicator.hold(Language["Checking Code"])](const Failure& failure) {
            // Undoes the setting if it was true from before.
            settings.saveSetting(Setting::isInvited, false);
            complain(failure);
        };
        gameLoad.validateInviteToken(codeField_->text(),
                                     {didFinishLoading, offerReloadOr("Invite Code", failedToLoad)});
    }

    Action completionCallback_;
    Ref<TextField> codeField_;
};

} // namespace

std::unique_ptr<Scene> makeInviteInputOverlay()
{
    return std::make_unique<InviteInputOverlayClass>();
}
