#pragma once

#include <string>

// Elders and the chief may.
bool mayInvitePlayers();
// Asks a player into the player's own tribe, and says what has become of it.
void invitePlayer(const std::string& name);
