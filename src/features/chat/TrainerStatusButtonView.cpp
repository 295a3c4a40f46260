/*
 * Asks the player whether he wants to be a trainer, sends the answer to the server and moves the
 * chat subscription to match. A press runs alert(), whose two buttons both lead to
 * performAPICall(). The look and the owner's callback follow only after success.
 */
#include "features/chat/TrainerStatusButtonView.h"

#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/chat/MessagePipe.h"
#include "features/tribe/TribeCalls.h"
#include "model/Player.h"
#include "ui/ActivityIndicatorView.h"

namespace {

constexpr char title[] = "Status Alert Title";

// Empty for anyone who isn't a trainer, so moveFrom() leaves the old room when the player stops
// being one.
std::optional<int> schoolRoom()
{
    return mainPlayer.trainer ? mainPlayer.coachTribeID : std::nullopt;
}

// Listens to the player's school, if he isn't in that room already.
void moveFrom(std::optional<int> formerRoom)
{
    const auto room = schoolRoom();
    if (room == formerRoom)
        return;
    if (formerRoom)
        MessagePipe.unsubscribeForCoachChat(*formerRoom);
    if (room)
        MessagePipe.subscribeForCoachChat(*room);
}

} // namespace

TrainerStatusButtonView::TrainerStatusButtonView(Action callbackFunction)
    : ZNButtonView({.size = {80, 30}, .label = Language["Trainer Status"], .id = "trainerStatus"}),
      callbackFunction_(std::move(callbackFunction))
{
    onRelease = [this] { alert(); };
}

void TrainerStatusButtonView::setStatus(bool isTrainer)
{
    image->setPicture(isTrainer ? "Buttons/GV-Select-Deck6.png" : "Buttons/GV-gui.png");
}

void TrainerStatusButtonView::alert()
{
    const auto choose = [this](bool wanted) { return life.guard([this, wanted] { performAPICall(wanted); }); };
    showSimpleDialog({.title = title,
                      .text = "Status Alert Text",
                      .buttonText = "Yes",
                      .action = choose(true),
                      .buttonText2 = "No",
                      .action2 = choose(false),
                      .isTutorial = isTutorial});
}

void TrainerStatusButtonView::performAPICall(bool wanted)
{
    // Both flags count for one wish only: the next dialog is an ordinary one, and a former lack of
    // connection is forgotten.
    isTutorial = isOffline = false;
    const auto show = life.guard([this] {
        setStatus(mainPlayer.trainer);
        callIfSet(callbackFunction_);
    });
    // The room is read now, before the request can change the player, so that moveFrom() can
    // compare old and new. Only `show` is guarded: the subscription has to move even if the button
    // is gone by then.
    const auto coachSuccessCallback = [show, room = schoolRoom(),
                                       busy = activityIndicator.hold(Language["Trainer Status"])] {
        moveFrom(room);
        show();
    };
    // Guarded apart from `tell`, so the failure is reported even when there is no button left to
    // note it.
    const auto note = life.guard([this](const Failure& failure) { isOffline = failure.hasNeverLeft; });
    coach(wanted, coachSuccessCallback, [note, tell = showFailure(title)](const Failure& failure) {
        note(failure);
        tell(failure);
    });
}
