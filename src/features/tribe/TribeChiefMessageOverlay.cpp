/*
 * Lets the chief write a title and a text for his tribe. `create` lays out the form, and `send`
 * checks both entries in turn, stopping at the first complaint, before it passes them to
 * `broadcastChiefMessage`.
 */
#include "base/Strings.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/KeyboardAvoider.h"
#include "core/Language.h"
#include "core/Toolbox.h"
#include "features/tribe/TribeCalls.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

namespace {

constexpr char heading[] = "Tribe Chief Message";

// The chief writes to all members.
class TribeChiefMessageClass final : public FormOverlay {
    void create(const SceneParams&) override
    {
        Form& form = addBox({.title = Language[heading], .width = 360});
        // `body_` is still unset here, but the action reads it when Return is pressed, after the
        // next statement has filled it.
        title_ = form.addField(
            {.caption = Language["Message Title Label"], .onReturn = [this] { body_->focus(); }, .id = "title"});
        body_ = form.addField({.caption = Language["Message Body Label"],
                               .lines = 7,
                               .onReturn = [] { KeyboardAvoider.dismiss(); },
                               .id = "body"});
        form.addButton({.label = Language["Send"], .onRelease = [this] { send(); }, .id = "send"});
    }

    void send()
    {
        const std::string title = title_->text();
        const std::string body = body_->text();
        if (Toolbox::stringUTFLength(title) > Constants.Tribe_ChiefMessageTitleCharacterLimit)
            return complain(heading, "Long Title Alert");
        // A text of nothing but spaces counts as empty. The trimmed copy serves for the test; the
        // text itself is sent as typed.
        if (trimmed(body).empty())
            return complain(heading, "Empty Message Body Alert");
        if (Toolbox::stringUTFLength(body) > Constants.Tribe_ChiefMessageBodyCharacterLimit)
            return complain(heading, "Long Body Message Alert");

        // Holds the activity indicator and not the overlay, so it can run after the overlay has
        // closed.
        const auto didSend = [busy = activityIndicator.hold()] {
            showSimpleDialog(heading, "Successful Tribe Chief Message");
        };
        // A title is optional: an empty or blank one such as "  " is replaced by the translated
        // "No Title", while others keep their outer spaces.
        broadcastChiefMessage(trimmed(title).empty() ? Language["No Title"] : title, body, didSend,
                              complainOfFailure(heading));
    }

    Ref<TextField> title_;
    Ref<TextField> body_;
};

} // namespace

std::unique_ptr<Scene> makeTribeChiefMessageOverlay()
{
    return std::make_unique<TribeChiefMessageClass>();
}
