#pragma once

#include "features/auction/AuctionItem.h"
#include "scene/TableView.h"
#include "ui/MoreView.h"
#include "ui/SideList.h"

// The auction's page in the shop: the lots that others sell, those that the player takes part in, and his own.
class AuctionView final : public TabContentView {
public:
    AuctionView();

private:
    // In the order of the rows beside the list.
    enum class Mode { Search, MyDeals, MySales };
    enum class Order { ByPower, ByTime, OpenFirst };
    using Call = std::function<void(AuctionItem::OnItems, FailureCallback)>;

    void show() override;

    void setupContent();
    void addSearchBar(const Rect& room);
    void pickFruit();
    void pickPrice();
    void search(const AuctionSearch& search);
    void load(const Call& call, Order order);
    void showItems(std::vector<AuctionItem> items, const char* textIfEmpty);

    void newBidForAuction(const Json& record);
    void closeEndedLots();
    void replace(const AuctionItem& item);
    void render(Group& row, int index);
    void openMenu(int index);
    void bid(const AuctionItem& item);
    void sellNow(const AuctionItem& item);
    void follow(const AuctionItem& item);

    Mode mode_ = Mode::Search;
    Ref<SideList> modes_;
    // All that belongs to the mode. A new one takes its place.
    Ref<Group> content_;
    Ref<TableView> list_;
    Ref<Text> emptyText_;
    Ref<MoreView> menu_;
    // In the order of the rows.
    std::vector<AuctionItem> items_;
    // Ends when something else is asked for.
    Life request_{life};

    // What its picker opens on.
    int fruitChoice_ = 0;
};
