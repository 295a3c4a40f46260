/*
 * Tells by membership and position whether the player may invite others, and sends an invitation
 * by name, with a dialog for either outcome.
 */
#include "features/tribe/Invitation.h"

#include "core/Dialogs.h"
#include "core/Language.h"
#include "features/tribe/TribeCalls.h"
#include "model/Player.h"
#include "ui/ActivityIndicatorView.h"

bool mayInvitePlayers()
{
    const TribePosition position = mainPlayer.positionInTribe;
    return mainPlayer.isInTribe() && (position == TribePosition::Elder || position == TribePosition::Chief);
}

void invitePlayer(const std::string& name)
{
    // Holding `busy` keeps the indicator up until the callback is dropped.
    const auto announce = [busy = activityIndicator.hold(Language["Inviting Player"])] {
        showSimpleDialog("Invite", "Invite success");
    };
    sendInviteRequest(name, announce, showFailure("Invite"));
}
