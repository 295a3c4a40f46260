#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "core/Failure.h"
#include "model/PlayerRecord.h"
#include "model/Tribe.h"

// What players ask of the server about tribes. Every call that changes the player's own tribe has done so before it
// runs `onSuccess`, whoever still listens; `mainPlayer.tribeChanged` tells the rest of the game.

struct TribeMember : PlayerRecord {
    // Nothing if the server doesn't tell. Only `Player_Status_Online` means that he is there.
    std::optional<int> status{};
    bool newbiePokeStatus = false;

    void fields(auto& f)
    {
        PlayerRecord::fields(f);
        f("status", status);
        f("poke_status", newbiePokeStatus);
    }
};

// A join request to the player's tribe, or an invitation into another, as a message of the inbox brings it.
struct TribeRequest {
    // The message's.
    int id = 0;
    int tribeId = 0;
    // Who wants to join; 0 in an invitation.
    int requesterId = 0;
};

// Tribes come by rank, members too, and equals by id.
using OnTribes = std::function<void(const std::vector<Tribe>& tribes)>;
using OnMembers = std::function<void(const std::vector<TribeMember>& members)>;

// ---- For a player without a tribe.

void getRecommendedTribes(OnTribes onSuccess, FailureCallback onFailure);
// Finding none is a success without tribes.
void searchForTribeWithQuery(const std::string& query, OnTribes onSuccess, FailureCallback onFailure);
// The player is its chief.
void createTribe(const std::string& name, const std::string& description, TribeStatus status, Action onSuccess,
                 FailureCallback onFailure);
// An open tribe takes him at once. With any other the request waits for its elders.
void sendJoinRequestToTribeWithId(int tribeId, std::function<void(bool joined)> onSuccess, FailureCallback onFailure);
// Also for a player who leaves another tribe for this one.
void acceptUserInviteRequest(const TribeRequest& request, Action onSuccess, FailureCallback onFailure);
void rejectUserInviteRequest(const TribeRequest& request, Action onSuccess, FailureCallback onFailure);

// ---- For a member. The server decides what his position allows.

void getTribeMembers(OnMembers onSuccess, FailureCallback onFailure);
// Those of the player's school, for a trainer.
void getTrainees(OnMembers onSuccess, FailureCallback onFailure);
// Whether his mates see that he is online. The choice is kept in the settings.
void changePlayerStatus(PlayerStatus status, Action onSuccess, FailureCallback onFailure);
// The amount as it was typed.
void donate(const std::string& amount, Action onSuccess, FailureCallback onFailure);
void leaveTribe(Action onSuccess, FailureCallback onFailure);
void pokeUser(int memberId, Action onSuccess, FailureCallback onFailure);

// ---- For a player of the level that may train others.

// Opens a school for newcomers, or closes it.
void coach(bool makeMeCoach, Action onSuccess, FailureCallback onFailure);

// ---- For elders and the chief.

void sendInviteRequest(const std::string& playerName, Action onSuccess, FailureCallback onFailure);
void acceptUserJoinRequest(const TribeRequest& request, Action onSuccess, FailureCallback onFailure);
void rejectUserJoinRequest(const TribeRequest& request, Action onSuccess, FailureCallback onFailure);
void promoteUser(int memberId, Action onSuccess, FailureCallback onFailure);
void demoteUser(int memberId, Action onSuccess, FailureCallback onFailure);
void kickUser(int memberId, Action onSuccess, FailureCallback onFailure);

// ---- For the chief.

void editTribe(const std::string& name, const std::string& description, TribeStatus status, Action onSuccess,
               FailureCallback onFailure);
void broadcastChiefMessage(const std::string& title, const std::string& text, Action onSuccess,
                           FailureCallback onFailure);

// What the hub tells of the player's tribe.
struct TribeEvents {
    // A mate has come or gone: his id, and a `PlayerStatus`.
    Signal<int, int> changePlayerStatus;
};

inline TribeEvents& tribeEvents = globalPlace<TribeEvents>.object;
