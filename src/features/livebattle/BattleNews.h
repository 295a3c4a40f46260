#pragma once

#include "base/Json.h"

// What the server tells of live battles. Each function takes one kind of record, in any order and as often as it comes.
// One that lacks what it should tell changes nothing.

// Somebody attacks the player.
void takeBattleRequest(const Json& record);
// A main player calls his tribe: a mate, the player himself or his enemy.
void takeBattleHelp(const Json& record);
void takeBattleJoin(const Json& record);
void takeBattleCard(const Json& record);
void takeHeroAbility(const Json& record);
// All of these at once, for a player who joins: who takes part, and what they have played.
void takeBattleSoFar(const Json& reply);
