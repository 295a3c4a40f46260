/*
 * Shows a form for an e-mail address and sends what was typed to the server. Once the server has
 * taken it, a setting is turned off and a dialog leads to the home scene. Closing the form leads
 * there too, but leaves the setting as it was.
 */
#include "core/BackKey.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/account/AccountCalls.h"
#include "features/navigation/AccountScenes.h"
#include "model/Settings.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

namespace {

constexpr char dialogTitle[] = "Capture Email";

void goHome()
{
    scenes.gotoScene(HomeParams{});
}

void didSetEmail()
{
    // Waits for the server's reply, so that a failed request doesn't turn the setting off.
    settings.saveSetting(Setting::showCaptureEmailOverlay, false);
    showSimpleDialog(
        {.title = dialogTitle, .text = "Check your email and select the confirmation email", .action = goHome});
}

// Asks for an e-mail address. Only the server judges whether it is one.
class CaptureEmailOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        Form& form = addBox({.title = Language["Email"], .width = 360});
        codeField_ = form.addField(
            {.caption = Language["Enter email"] + ":", .text = params.as<CaptureEmailParams>().text, .id = "email"});
        form.addDivider();
        form.addText(Language["Email input help"]);
        form.addButton({.label = Language["Validate"], .onRelease = [this] { validate(); }, .id = "validate"});
        backKey.claim(*this, "hideOverlay");
    }

    void validate()
    {
        // Uses nothing of the overlay, so it needs no guard against the overlay having gone. The
        // captured `busy` keeps the indicator's hold for as long as the callback lives.
        const auto didSet = [busy = activityIndicator.hold(Language["Checking email"])] { didSetEmail(); };
        captureUserEmail(codeField_->text(), didSet, complainOfFailure(dialogTitle));
    }

    void close() override { goHome(); }

    Ref<TextField> codeField_;
};

} // namespace

std::unique_ptr<Scene> makeCaptureEmailOverlay()
{
    return std::make_unique<CaptureEmailOverlayClass>();
}
