#pragma once

#include "server/Account.h"

// Who is there. A person is online for as long as one of his windows listens to his own channel.
namespace standin {

std::string channelOf(int playerId);
// 0 for a channel of another kind.
int playerWithChannel(std::string_view channel);
// Of its chat. The newcomers' room is tribe 0.
std::string channelOfTribe(int tribeId);
// Whether that is one: a tribe may be made up, or gone.
bool isRoom(const Call& call, std::string_view channelOfTribe);
bool isOnline(const Call& call, int playerId);
std::vector<Account> peopleOnline(const Call& call);
// Computer players come and go.
bool isPlaying(const Account& computerPlayer, Seconds when);

// What his tribe sees of him: online, unless he is invisible. Computer players come and go too.
PlayerStatus statusForMates(const Call& call, const Account& account);
// Pushes it to them, after a change. Presence.cpp does so whenever somebody comes or goes.
void tellMates(Call& call, const Account& account);
// The same for a tribe that he has just left.
void tellMates(Call& call, const Account& account, int tribeId, PlayerStatus status);

} // namespace standin
