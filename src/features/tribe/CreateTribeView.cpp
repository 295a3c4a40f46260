/*
 * Shows one form for both founding and editing a tribe. The mode picks the texts and the starting
 * values in the constructor, and later the server call in `send`. The fields are read when the
 * button is pressed, and the outcome is told in a dialog.
 */
#include "features/tribe/CreateTribeView.h"

#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/tribe/TribeCalls.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/Form.h"
#include "ui/ZNCarouselView.h"

namespace {

constexpr double rowWidth = 400;

// The keys of what the page says.
struct Words {
    const char* title;
    const char* explanation;
    const char* busy;
    const char* done;
};

// These live as long as the program, so `send` may keep a reference to them in a callback that
// runs much later.
constexpr Words founding{"Create Tribe", "Create Tribe Description", "Creating Tribe", "Tribe is created"};
constexpr Words editing{"Edit Tribe", "Edit Tribe Description", "Updating Tribe", "Tribe is edited"};

const Words& wordsOf(CreateTribeView::Mode mode)
{
    return mode == CreateTribeView::Mode::create ? founding : editing;
}

ZNCarouselView::Item itemOf(TribeStatus status, const char* label)
{
    return {.id = status, .addView = ZNCarouselView::text(Language[label], 13, Palette::darkBlueColor)};
}

} // namespace

CreateTribeView::CreateTribeView(Mode mode) : mode_(mode)
{
    const Words& words = wordsOf(mode);
    // A copy, so the form starts from the tribe as it is now. Founding starts with empty texts,
    // and so does editing if the player has no tribe.
    const Tribe tribe = mode == Mode::edit && mainPlayer.tribe ? *mainPlayer.tribe : Tribe{.name{}, .description{}};
    // A tribe without a status counts as open, and a number outside the range moves to its nearer
    // end, so that the carousel starts within the range of its choices.
    const int status =
        std::clamp<int>(tribe.status.value_or(Tribe_Status_Open), Tribe_Status_Open, Tribe_Status_Closed);

    Form& form = add<Form>({0, body.top() + 8}, rowWidth);
    nameField_ = form.addField({.caption = Language["Tribe Name"] + ":", .text = tribe.name, .id = "tribeName"});
    descriptionField_ = form.addField({.caption = Language["Tribe Description"] + ":",
                                       .text = tribe.description,
                                       .lines = 3,
                                       .id = "tribeDescription"});
    status_ = form.addRow(35, Language["Tribe Status"] + ":")
                  .add<ZNCarouselView>({}, {.contents = {itemOf(Tribe_Status_Open, "Open"),
                                                         itemOf(Tribe_Status_Invite_Only, "Invite only"),
                                                         itemOf(Tribe_Status_Closed, "Closed")},
                                            .activeID = status,
                                            .arrowSize = {35, 35},
                                            .id = "tribeStatus"});
    form.addText(Language.localizedString(words.explanation,
                                          {{"price", Language.mediumAmount(Constants.Player_TribeCreationCost)}}));
    form.addButton({.label = Language[words.title], .onRelease = [this] { send(); }, .id = "send"});
    form.layOut();
}

// Checks the input, then starts the call that fits the mode. An empty name or description ends it
// here, before the indicator appears or anything is sent.
void CreateTribeView::send()
{
    const Words& words = wordsOf(mode_);
    const std::string name = nameField_->text();
    const std::string description = descriptionField_->text();
    if (name.empty() || description.empty())
        return showSimpleDialog(words.title, "You must enter a name and description for your tribe.");

    const auto status = TribeStatus(status_->currentViewID());
    // The callback owns the hold on the activity indicator, so the hold lasts as long as the
    // callback is kept. It doesn't capture the view, which may be gone when the reply comes.
    const auto announce = [&words, busy = activityIndicator.hold(Language[words.busy])] {
        showSimpleDialog(words.title, words.done);
    };
    // Founding costs gold and gives the player a new tribe, so its failure may also offer a
    // reload; a failed edit is just reported.
    if (mode_ == Mode::create)
        createTribe(name, description, status, announce, showFailureOrOfferReload(words.title));
    else
        editTribe(name, description, status, announce, showFailure(words.title));
}
