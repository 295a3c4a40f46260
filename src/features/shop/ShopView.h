#pragma once

#include "features/shop/ShopItemView.h"
#include "ui/TabBar.h"

class ScrollView;

// One tab of the shop: a row of cards for the items of one type. It also shows what comes of buying them.
class ShopView : public TabContentView {
public:
    ShopView(ShopItemType mode, TabBar& tabbar);

    // Makes all cards anew. The row stays where it was scrolled to.
    void repaint();
    void updatePrices() const;
    // Null if the tab doesn't show that item.
    ShopItemView* cardOf(int itemId) const;

    void scrollToStart() const;
    void scrollToNectarPacks() const;
    // As far as the row allows, that card comes to its beginning.
    void scrollTo(int itemId, int time) const;

    // Only this pack can be bought, until one has been.
    void pointAtPack(int packId);
    // The tutorial's step, which ends with the purchase. It is passed over if the player can't buy that pack.
    void teachPurchase(int packId, Action onBought);
    void clearTutorialActions();

    void show() override;

private:
    std::vector<const BaseShopItem*> shownRows() const;
    void generateItems();
    void addBundles(const char* title, bool ofAvatars);
    // Puts it at the end of the row.
    void append(DisplayObject& view, double room);
    void addSectionDivider(const std::string& title);
    void addEmptyListLabel();
    void followWithCurrency(double offset) const;

    ShopItem::Delegate delegate();
    void didBuyBoost(const ShopItem& item) const;
    // Gives how it goes on.
    Action endLesson();

    const ShopItemType mode_;
    TabBar& tabbar_;
    Ref<ScrollView> scroller_;
    // Of the row so far.
    double length_ = 0;
    std::vector<Ref<ShopItemView>> itemsView_;
    bool tutorialMode_ = false;
    Action tutorialCallback_;
};
