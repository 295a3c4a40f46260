#pragma once

#include <string>

// The league with its division, in the player's language: "Crystal II". Empty for an id that no league holds.
std::string leagueName(int leagueId);
