#pragma once

#include "server/Account.h"
#include "server/Inbox.h"

// What the members of a tribe may do with it, and with each other. Who gets in and out is in Admissions.h.
namespace standin {

// Gets the player and his tribe. The tribe has to be saved by hand.
using TribeHandler = std::function<Answer(Call&, Account&, TribeRecord&)>;

// Handlers for those who have at least that position. A request that names a tribe must name the player's own.
Routes::Handler forMembers(TribeHandler handler);
Routes::Handler forElders(TribeHandler handler);
Routes::Handler forChief(TribeHandler handler);

// For what a member does to another, who is the request's "member_id". That account has to be saved by hand.
TribeHandler onMate(std::function<Answer(Call&, Account&, Account& mate)> handler);

std::vector<Account> membersOf(const Call& call, int tribeId);
// Saves the member. His game hears of it at once, for it offers him what his position allows.
void givePosition(Call& call, Account& member, TribePosition position);
// Leaves each a message, except the one who needs no telling.
void tellMembers(Call& call, int tribeId, const InboxMessage& message, int exceptId);

} // namespace standin
