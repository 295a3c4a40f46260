/*
 * Shows a box with one text field in which the player redeems a gift code. A press of the button
 * refuses an empty field at once; otherwise the code goes to the server, with one callback for
 * success and one for failure. On success the granted amounts are joined into a sentence and shown
 * in a dialog under the same title.
 */
#include "core/BackKey.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/rewards/RewardCalls.h"
#include "model/GameLoad.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/FormOverlay.h"

namespace {

constexpr char title[] = "Reward Code Title";

// "5,000 Gold, 10 Nectar and 2 Potion", of the amounts that the server has named.
std::string getRewardMessage(const Gift& gift)
{
    // The parts are collected first because the word that joins two of them depends on which is
    // the last, and any of the three amounts may be absent.
    std::vector<std::string> parts;
    if (gift.addedGold)
        parts.push_back(concat(Language.amount(*gift.addedGold), ' ', Language["Gold coins"]));
    if (gift.addedNectar)
        parts.push_back(concat(Language.adjustNumber(*gift.addedNectar), ' ', Language["Nectar"]));
    if (gift.addedPotion)
        parts.push_back(concat(Language.adjustNumber(*gift.addedPotion), ' ', Language["Potion"]));

    std::string message;
    for (const std::string& part : parts) {
        // Addresses are compared, not texts, so the loop must go by reference. With parts A, B and
        // C, nothing precedes A, a comma precedes B, and C, being the last, gets the word for
        // "and". A single part gets no joiner, and no parts at all give an empty message.
        if (!message.empty())
            message += &part == &parts.back() ? concat(' ', Language["and"], ' ') : Language[","] + ' ';
        message += part;
    }
    return message;
}

// Redeems a gift code. Whatever the server says takes the box's place.
class RewardCodeOverlayClass final : public FormOverlay {
    void create(const SceneParams&) override
    {
        Form& form = addBox({.title = Language[title]});
        codeField_ = form.addField({.id = "code"});
        form.addButton({.label = Language["Consume Reward Code"],
                        .onRelease = [this] { didPressConsumeButton(); },
                        .id = "consume"});
        form.addText(Language["Reward Code Desc"]);
        // The back key must not cost a half-typed code.
        backKey.claim(*this);
    }

    void didPressConsumeButton()
    {
        // An empty field is answered here, without a request to the server.
        if (codeField_->text().empty())
            return complain(title, "Reward Code Empty Text Field Error");

        // The callback owns the hold on the activity indicator, so the hold lasts as long as the
        // callback does. It doesn't capture this, so it needs nothing of the box when the answer
        // comes.
        const auto didRedeem = [busy = activityIndicator.hold(Language[title])](const Gift& gift) {
            showSimpleDialog(title,
                             Language.localizedString("Successful Redeeming", {{"rewards", getRewardMessage(gift)}}));
        };
        redeemRewardCode(codeField_->text(), didRedeem, showFailureOrOfferReload(title));
    }

    Ref<TextField> codeField_;
};

} // namespace

std::unique_ptr<Scene> makeRewardCodeOverlay()
{
    return std::make_unique<RewardCodeOverlayClass>();
}
