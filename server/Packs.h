#pragma once

#include "server/Account.h"

// What the shop's packs and boosts give, whoever has paid for them and however.
namespace standin {

// Gives the player the pack's cards, also beyond the shop's limit, and their records for the reply's "cards". None for
// an id that is no pack of cards.
Json openCardPack(Call& call, Account& account, int packId);

// In nectar, rounded as the shop shows it. Nothing for an id that is no boost.
std::optional<std::int64_t> boostPrice(const Call& call, const Account& account, int boostId);
// Starts the boost, and says so in the reply. If a stronger one of its kind is running, that one starts anew.
void grantBoost(Call& call, Account& account, int boostId, Json& reply);

} // namespace standin
