#pragma once

#include "data/BaseShopItems.h"

struct Tuning;

// The shop's card packs.
namespace Packs {

// No pack is sold to a player who would then have more cards.
inline constexpr int mostCards = 200;

int numberOfCardInCardPack(int packId);
bool hasRoom(int packId, int ownedCards);
// In nectar. The first hero costs what the pack's row says, and each further one more than the last.
std::int64_t heroPrice(const Tuning& tuning, const BaseShopItem& heroPack, int ownedHeroes);

} // namespace Packs
