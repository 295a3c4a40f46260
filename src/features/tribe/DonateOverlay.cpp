/*
 * Lets the player type an amount of gold for his tribe, with the tribe's gold and his own shown
 * beside it. `create` builds the form and keeps the caller's action; `didPressDonate` sends the
 * amount, and on success runs that action before it opens the dialog.
 */
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/navigation/TribeScenes.h"
#include "features/tribe/TribeCalls.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FigureRow.h"
#include "ui/FormOverlay.h"
#include "ui/Wallet.h"

namespace {

constexpr int donateHelpId = 27;
// Whatever can be typed fits a 64-bit number.
constexpr int mostDigits = 15;

// Gives some of the player's gold to his tribe. Whether he may give that much is for the server to say.
class DonateOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        onDonated_ = params.as<DonateParams>().onDonated;
        Form& form = addBox({.title = Language["Donate"], .help = {donateHelpId, HomeParams::scenePath}});
        // The field starts at the minimum donation, the same amount that the description below
        // names. Nothing here stops the player from typing less.
        amount_ = form.addField({.caption = Language["Amount"] + ":",
                                 .text = toText(Constants.Player_MinimumDonationAmount),
                                 .isNumeric = true,
                                 .maxLength = mostDigits,
                                 .id = "amount"});
        form.addText(Language.localizedString("Donate description",
                                              {{"amount", Language.amount(Constants.Player_MinimumDonationAmount)}}));
        addGold(form, "Tribe Gold", "Tabbar/GV-tabbar-tribegold.png", wallet.tribeGold());
        addGold(form, "Player Gold", Theme::goldIconImage, mainPlayer.gold);
        form.addButton({.label = Language["Donate"], .onRelease = [this] { didPressDonate(); }, .id = "giveGold"});
    }

    // Writes the amount once, as it is when the overlay is created. The row doesn't follow later
    // changes of the gold.
    static void addGold(Form& form, const char* caption, const char* icon, std::int64_t amount)
    {
        constexpr double height = 24;
        form.addRow(height)
            .add<FigureRow>({}, {.size = {form.rowWidth(), height}, .caption = Language[caption], .icon = icon})
            .value->setText(Language.mediumAmount(amount));
    }

    void didPressDonate()
    {
        // Takes a copy of the action instead of the overlay, so the reply can be handled even if
        // the overlay has closed meanwhile. The hold keeps the indicator up while the callback
        // lives.
        const auto didDonate = [then = onDonated_, busy = activityIndicator.hold(Language["Donate"])] {
            callIfSet(then);
            showSimpleDialog("Donate", "Donate was successfull");
        };
        // The amount goes out as text; `donate` turns it into a number after the server has
        // agreed.
        donate(amount_->text(), didDonate, offerReloadOr("Donate", complainOfFailure("Donate")));
    }

    Action onDonated_;
    Ref<TextField> amount_;
};

} // namespace

std::unique_ptr<Scene> makeDonateOverlay()
{
    return std::make_unique<DonateOverlayClass>();
}
