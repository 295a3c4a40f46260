#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "core/Failure.h"

// Who hears how a load has ended. One of the two runs, once, unless a later load takes its place. Guard them.
struct LoadDelegate {
    Action didFinishLoading{};
    FailureCallback failedToLoad{};
};

// What a feature may ask of the load, which knows every feature and so lies above them all. The launcher sets these
// functions once, when it is made; `PlayerLoader` describes them.
struct GameLoad {
    // Goes to the loading screen and loads the player again.
    Action reload;
    std::function<bool(const std::string& key, const std::string& email)> restorePlayer;
    std::function<void(const std::string& inviteKey, LoadDelegate listener)> validateInviteToken;
    std::function<void(const std::string& name, LoadDelegate listener)> createNewPlayerWithUsername;
    std::function<bool()> isLoading;
    // What the player last typed in to restore by. If it was wrong, he only has to mend it.
    std::string typedKey{};
};

inline GameLoad& gameLoad = globalPlace<GameLoad>.object;

// An alert whose one button is "Reload".
void offerReload(std::string title, std::string text);
// The failure callback of a call that spends or wins something. If it went out and no answer came, nobody knows what
// the server has done, so it says "Network error" and offers the reload. Any other failure it shows under the same
// title.
FailureCallback showFailureOrOfferReload(std::string title);
// The same with another way to tell of the other failures, such as a form's.
FailureCallback offerReloadOr(std::string title, FailureCallback tell);

// Whether a dialog that he doesn't expect may come up now. It takes the place of no other, and interrupts no battle.
bool isPlayerFree();
// For a call without the busy indicator; to be made before it. That no answer comes is known only after a while, so the
// player may be fighting by then, and is told afterwards. A load in the meantime shows him what is so.
FailureCallback tellWhenFree(FailureCallback tell);
