#pragma once

#include "features/payments/PriceList.h"
#include "features/shop/ShopCard.h"
#include "features/shop/ShopItem.h"

// The card of a pack, a boost or a product of the store. Its id is "item", followed by that of its row.
class ShopItemView : public ShopCard {
public:
    // A product needs its entry of the price list.
    ShopItemView(const ShopItem& item, const PriceEntry& entry);

    const ShopItem shopItem;

    // The player has the money for it, and room for its cards.
    bool canBeBought() const;
    void updatePrice() const;
    void pointAtBuyButton();

private:
    void addBoostLabel();
    void addAmounts();
    void addMarks();
    void addSale();
    void buy() const;

    PriceEntry entry_;
    // What a product gives, line by line.
    Ref<Group> amounts_;
    Ref<Image> saleRibbon_;
    bool isOnSale_ = false;
};
