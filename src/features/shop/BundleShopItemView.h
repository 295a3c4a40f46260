#pragma once

#include "features/shop/ShopCard.h"
#include "model/Offers.h"

// A bundle's card in the shop. It opens the bundle; one of avatars is bought right on the card, for nectar. It hides
// when the bundle's time is up.
class BundleShopItemView : public ShopCard {
public:
    explicit BundleShopItemView(const Bundle& bundle);

    static bool isAvatarPack(const Bundle& bundle) { return bundle.packageType == 4; }
};
