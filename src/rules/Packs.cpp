/*
 * Gives the size of card packs, checks the room for them and prices heroes by how many are owned.
 */
#include "rules/Packs.h"

#include "core/Tuning.h"
#include "rules/Amounts.h"

int Packs::numberOfCardInCardPack(int packId)
{
    if (packId == ShopItemId::TwentyCardPack)
        return 20;
    return packId == ShopItemId::MonstersPack || packId == ShopItemId::CrystalPack ? 1 : 2;
}

bool Packs::hasRoom(int packId, int ownedCards)
{
    // A pack may fill the collection exactly: 198 cards leave room for a pack of 2, 199 don't.
    return ownedCards + numberOfCardInCardPack(packId) <= mostCards;
}

std::int64_t Packs::heroPrice(const Tuning& tuning, const BaseShopItem& heroPack, int ownedHeroes)
{
    if (ownedHeroes == 0)
        return wholeAmount(heroPack.priceNumber);
    // The second hero costs the base price itself, as `ownedHeroes - 1` is 0 then.
    return wholeAmount(double(tuning.CardPack_HeroBasePrice) + (ownedHeroes - 1) * tuning.CardPack_HeroPriceMultiplier);
}
