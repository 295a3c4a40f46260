/*
 * Asks for an amount, checks it against the bank on the spot and only then requests the
 * withdrawal. Success closes the overlay and runs the opener's action; failure goes to the common
 * handler and leaves the form to the player.
 */
#include "features/home/WithdrawOverlay.h"

#include "core/BackKey.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/home/HomeCalls.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

namespace {

// Whatever can be typed fits a 64-bit number.
constexpr int mostDigits = 15;

// Asks how much gold to take out of the bank.
class WithdrawOverlayClass final : public FormOverlay {
    void create(const SceneParams& params) override
    {
        onWithdrawn_ = params.as<WithdrawParams>().onWithdrawn;
        Form& form = addBox({.title = Language["Withdraw Title"]});
        form.addText(Language["Withdraw Overlay Desc"]);
        // Starts with the whole balance, so that taking everything needs no typing.
        amount_ = form.addField({.icon = Theme::goldIconImage,
                                 .text = toText(balance()),
                                 .isNumeric = true,
                                 .maxLength = mostDigits,
                                 .id = "amount"});
        form.addButton({.label = Language["Withdrawal"],
                        .onRelease = [this] { didPressWithdrawButton(); },
                        .id = "withdrawButton"});
        // The back key must not cost a half-typed amount.
        backKey.claim(*this);
    }

    void didPressWithdrawButton()
    {
        const std::int64_t amount = Json(amount_->text()).int64();
        // An empty field is told apart before the amount is looked at, because it has a message of
        // its own.
        if (amount_->text().empty())
            return complain("Withdrawal", "Withdraw Empty Text Field Error");
        if (amount < 1)
            return complain("Withdrawal", "Withdraw Minimum Amount Error");
        // The balance is read again here, since it may have changed after the field was filled.
        if (amount > balance())
            return complain("Withdrawal", "Withdraw More Than Balance Error");

        // Captures no `this`, because the answer may come after the overlay is gone. `leave` then
        // does nothing, so it can't hide another overlay, while the copied action still runs.
        // `busy` keeps the activity indicator up for as long as this callback is held.
        const auto didWithdraw = [leave = shown.guard([] { scenes.hideOverlay(); }), then = onWithdrawn_,
                                  busy = activityIndicator.hold(Language["Withdrawal"])] {
            leave();
            callIfSet(then);
        };
        withdrawFromBank(amount, didWithdraw, showFailureOrOfferReload("Withdrawal"));
    }

    // Without a bank building it is 0, so that every amount from 1 up is refused as more than the
    // balance.
    static std::int64_t balance() { return mainPlayer.bankBuilding ? std::int64_t(mainPlayer.bankBuilding->gold) : 0; }

    Action onWithdrawn_;
    Ref<TextField> amount_;
};

} // namespace

std::unique_ptr<Scene> makeWithdrawOverlay()
{
    return std::make_unique<WithdrawOverlayClass>();
}
