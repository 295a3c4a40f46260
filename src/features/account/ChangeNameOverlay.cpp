/*
 * Asks for a new name, sends it to the server and shows the outcome. An accepted name hides the
 * overlay and runs the opener's callback; a taken one brings a warning. Either way the home screen
 * is refreshed, because the reply can change the nectar.
 */
#include "core/Constants.h"
#include "core/Language.h"
#include "features/account/AccountCalls.h"
#include "features/account/AccountOverlays.h"
#include "features/account/NameOverlay.h"
#include "features/navigation/HomeScreen.h"
#include "model/GameLoad.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/ZNMultilineButtonView.h"

namespace {

constexpr Size buttonSize{104, 33};

// Has to run after `sendUserNameToServer` has stored the new balance, which it does before calling
// back. Without a home screen there is nothing to refresh.
void showBalance()
{
    if (auto* home = scenes.find<HomeScreen>())
        home->updateUI();
}

// Renames the player for nectar. Its opener has seen to it that he may, and can pay.
class ChangeNameOverlayClass final : public NameOverlay {
    void create(const SceneParams& params) override
    {
        completionCallback_ = params.as<ChangeNameParams>().completionCallback;
        addNameBox(true)
            .addRow(buttonSize.height)
            .add<ZNMultilineButtonView>({}, {.button = {.imageName = "BattleItems/next.png",
                                                        .size = buttonSize,
                                                        .onRelease = [this] { submit(); },
                                                        .id = "change name"},
                                             .subText = Constants.PlayerChangeNameCostNectar,
                                             .subImage = Theme::nectarIconImage});
    }

    void send(const std::string& name) override
    {
        // In two parts: the balance is refreshed even if the overlay has gone by then, while the
        // part that touches its members goes through `life.guard`.
        const auto takeAnswer = [show = life.guard([this](bool isAccepted) { didGetOfferedNamesCallback(isAccepted); }),
                                 busy = activityIndicator.hold()](const NameResult& result) {
            showBalance();
            show(result.changed);
        };
        // Holds a bare `this`, so it is passed on only inside `life.guard`.
        const auto failedToGetOfferedNamesCallback = [this](const Failure& failure) {
            nameField->setText({});
            complain(title, failure.text);
        };
        sendUserNameToServer(name, takeAnswer, offerReloadOr(title, life.guard(failedToGetOfferedNamesCallback)));
    }

    void didGetOfferedNamesCallback(bool isAccepted)
    {
        // A refusal returns before the hiding and the callback, so the player can try another
        // name.
        if (!isAccepted)
            return warn(Language["Somebody Chosen This Name Before You"]);
        hideWithAnimation();
        callIfSet(completionCallback_);
    }

    Action completionCallback_;
};

} // namespace

std::unique_ptr<Scene> makeChangeNameOverlay()
{
    return std::make_unique<ChangeNameOverlayClass>();
}
