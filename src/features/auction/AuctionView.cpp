/*
 * Shows the auction's lots in one of three modes and lets the player bid, sell or follow. show()
 * and each change of mode run setupContent(), which builds a new content_ with an empty list and
 * asks for lots through load(). Answers arrive in showItems(), which puts them into items_, where
 * an item's index is its row's index. Later changes to single lots are written into items_ and
 * followed by a reload of the table. A page built below the unlock level has no modes_ and stays
 * inert.
 */
#include "features/auction/AuctionView.h"

#include "core/Analytics.h"
#include "core/ClockEvents.h"
#include "core/Constants.h"
#include "core/Dialogs.h"
#include "core/Language.h"
#include "core/Palette.h"
#include "features/auction/AuctionEvents.h"
#include "features/auction/AuctionRow.h"
#include "features/auction/AuctionScenes.h"
#include "features/cards/CardOverlay.h"
#include "features/navigation/CurrencyCheck.h"
#include "features/tutorial/RetiredLessons.h"
#include "model/GameLoad.h"
#include "model/Player.h"
#include "scene/SceneManager.h"
#include "ui/ActivityIndicatorView.h"
#include "ui/NotificationView.h"

namespace {

constexpr double margin = 4;
constexpr double barHeight = 40;
constexpr double searchButtonHeight = 30;

// The text of an alert about what the player tried to do.
FailureCallback tellOfFailure(const char* title, const char* text)
{
    // Copies the two pointers and not the characters, so the texts must outlive the callback; the
    // callers pass literals. It holds nothing of the view and so needs no guard.
    return [=](const Failure& failure) {
        showSimpleDialog(title, Language.localizedString(text, {{"error", Language.textOrKey(failure.text)}}));
    };
}

// Open lots before closed ones. What ends soonest comes first, and so does what has ended last.
void sortAuctionItems(std::vector<AuctionItem>& items)
{
    // False sorts before true, so open lots lead. The minus turns the order round for closed ones:
    // open lots with 50 and 20 and closed ones with 10 and 40 get the keys (0, 50), (0, 20), (1,
    // -10) and (1, -40), and come out as open 20, open 50, closed 40, closed 10.
    std::ranges::stable_sort(items, {}, [](const AuctionItem& item) {
        const bool isClosed = !item.isOpen();
        return std::pair(isClosed, isClosed ? -item.createdAt : item.createdAt);
    });
}

} // namespace

AuctionView::AuctionView()
{
    // The level is read only here, so a page built while locked keeps the lock until a new one is
    // built. The early return leaves modes_ empty, which show() tests.
    if (mainPlayer.level < Constants.UnlockLevel_Auction) {
        add<Image>({0, -45}, {.name = "General/GV-lock.png", .size = {0, 60}});
        add<Text>({0, 15}, {.text = Language.localizedString("This section will be unlocked once you reach level",
                                                             {{"level", Constants.UnlockLevel_Auction}}),
                            .size = 15,
                            .color = Palette::darkBlueColor,
                            .width = 260,
                            .id = "lockText"});
        return;
    }
    // The exchange stores the new mode and yields the old one, so a tap on the mode already shown
    // neither rebuilds the content nor asks the server again.
    const auto choose = [this](int index) {
        if (std::exchange(mode_, Mode(index)) != Mode(index))
            setupContent();
    };
    modes_ = add<SideList>({}, {.body = body, .onChoose = choose, .id = "modes"});
    modes_->showRows({{.name = Language["Search"], .icon = "Auction/GV-Auction-Side1.png", .iconSize = {50, 32}},
                      {.name = Language["My Deals"], .icon = "Auction/GV-Auction-Side2.png", .iconSize = {50, 40}},
                      {.name = Language["My Sales"], .icon = "Auction/GV-Auction-Side3.png", .iconSize = {50, 31}}});
    // mode_ has this value already, so the callback would build nothing from here. The first
    // content comes from show().
    modes_->choose(int(mode_));
}

void AuctionView::show()
{
    if (!modes_)
        return;
    Analytics::logEvent("Auction shown");
    RetiredLessons::visitAuction();
    auctionEvents.auctionBid.connect(shown, [this](const Json& record) { newBidForAuction(record); });
    // Rows are built from items_ when the table reloads, which brings their remaining times up to
    // date.
    minClickEvent.connect(shown, [this] { list_->reloadData(); });
    clickEvent.connect(shown, [this] { closeEndedLots(); });
    // Each showing asks anew, so lots from an earlier one aren't kept, while mode_ is.
    setupContent();
}

// ---- Lists.

void AuctionView::setupContent()
{
    // A fruit chosen earlier is forgotten with the old content, but the last price search stays in
    // auctionEvents.
    fruitChoice_ = 0;
    content_.remove();
    content_ = add<Group>();
    Rect room = modes_->rest();
    // The bar takes its 40 off the top: a room 400 high leaves the list 360, starting 40 lower.
    if (mode_ == Mode::Search) {
        addSearchBar({room.x, room.y, room.width, barHeight});
        room = {room.x, room.y + barHeight, room.width, room.height - barHeight};
    }
    list_ =
        content_->add<TableView>(room.centre(), {.size = room.size(),
                                                 .rowLength = AuctionRow::height,
                                                 .startMargin = margin / 2,
                                                 .endMargin = cornerRoom,
                                                 .hasScrollBar = true,
                                                 .onRowRender = [this](Group& row, int index) { render(row, index); },
                                                 .onRowTap = [this](int index) { openMenu(index); },
                                                 .id = "lots"});
    emptyText_ = content_->add<Text>(
        room.centre(),
        {.size = 14, .color = Palette::darkBlueColor, .width = room.width - 8 * margin, .id = "lots.empty"});
    // The new table has no rows yet, so the old lots must go too. Otherwise bids and clock ticks
    // would still work on them until the answer comes.
    items_.clear();

    if (mode_ == Mode::Search)
        search({});
    else
        load(mode_ == Mode::MyDeals ? AuctionItem::loadMyParticipatingAuctionItems : AuctionItem::loadMyAuctionItems,
             Order::OpenFirst);
}

void AuctionView::addSearchBar(const Rect& room)
{
    const std::pair<const char*, Action> buttons[] = {
        {"Fruit", [this] { pickFruit(); }},
        {"Power",
         [this] {
             Analytics::logEvent("Auction power search used");
             search({.by = AuctionSearch::By::Power});
         }},
        {"Time",
         [this] {
             Analytics::logEvent("Auction time search used");
             search({.by = AuctionSearch::By::Time});
         }},
        {"Price", [this] { pickPrice(); }},
    };
    // One margin is set aside, and each button is a margin narrower than its pitch, which leaves
    // equal gaps at the ends and between. With a width of 404 the pitch is 100 and each button 96
    // wide; the first centre is at 52, so it spans 4 to 100, and the last ends at 400. The
    // exchange in the loop hands over the present x and moves it on by one pitch.
    const double pitch = (room.width - margin) / std::size(buttons);
    for (double x = (margin + pitch) / 2; const auto& [key, press] : buttons)
        content_->add<ZNButtonView>(Language.leadingEdge(room) +
                                        Point{Language.mirrorX(std::exchange(x, x + pitch)), 0},
                                    {.imageName = "Auction/GV-Auction-button.png",
                                     .size = {pitch - margin, searchButtonHeight},
                                     .label = Language[key],
                                     .onRelease = press,
                                     .id = key});
}

void AuctionView::pickFruit()
{
    Analytics::logEvent("Auction fruit search used");
    const auto didSelectSearchParams = [this](int baseCardId) {
        fruitChoice_ = baseCardId;
        search({.by = AuctionSearch::By::Card, .baseCardId = baseCardId});
    };
    // The guard ties the choice to the present content. Without it, a picker that outlasts a
    // change of mode would put search results into the list of another mode.
    scenes.showOverlay(CardSelectParams{.onSelect = content_->life.guard(didSelectSearchParams),
                                        .buttonText = Language["Search"],
                                        .preSelectedCardId = fruitChoice_});
}

void AuctionView::pickPrice()
{
    Analytics::logEvent("Auction price search used");
    const auto searchByPrice = [this](const AuctionSearch& choice) {
        // Kept outside the view, so that it survives setupContent() and the picker opens on it
        // again.
        auctionEvents.searchByPrice = choice;
        search(choice);
    };
    scenes.showOverlay(AuctionSearchByPriceParams{.onSelect = content_->life.guard(searchByPrice),
                                                  .search = auctionEvents.searchByPrice});
}

void AuctionView::search(const AuctionSearch& search)
{
    // Binding the search as first argument leaves a callable that takes just the two callbacks,
    // the same shape as the loaders of the player's own lists.
    load(std::bind_front(AuctionItem::searchAuctions, search),
         search.by == AuctionSearch::By::Time ? Order::ByTime : Order::ByPower);
}

void AuctionView::load(const Call& call, Order order)
{
    // Must come before the guards below. It cuts off the request before, so if Power and then Time
    // are tapped quickly, a late answer for Power can't overwrite the list for Time.
    request_.renew();
    // The callback owns the hold on the indicator, which therefore lasts until the last copy of
    // the callback is gone.
    const auto take = [this, order, busy = activityIndicator.hold(Language["Retrieving auction items"])](
                          const std::map<int, AuctionItem>& found) {
        std::vector<AuctionItem> items;
        // The map yields the lots by id, and the stable sorts keep that order among equals, so
        // ties don't change places between loads.
        for (const auto& [id, item] : found)
            items.push_back(item);
        if (order == Order::ByPower)
            std::ranges::stable_sort(items, std::greater(), &AuctionItem::cardPower);
        else if (order == Order::ByTime)
            std::ranges::stable_sort(items, {}, &AuctionItem::createdAt);
        else
            sortAuctionItems(items);
        showItems(std::move(items), "No auction items were found");
    };
    // A failure takes the same path with no items, so the lots of an earlier search disappear and
    // the reason stands in their place.
    const auto tell = [this] { showItems({}, "There was error while trying to fetch auction items!"); };
    call(request_.guard(take), request_.guard(tell));
}

void AuctionView::showItems(std::vector<AuctionItem> items, const char* textIfEmpty)
{
    // The items go in before the row count, because render() indexes items_ for each row that the
    // table draws.
    items_ = std::move(items);
    list_->setRowCount(int(items_.size()));
    list_->scrollTo(0);
    emptyText_->setText(items_.empty() ? Language[textIfEmpty] : "");
}

// What the record doesn't tell stays as it was.
void AuctionView::newBidForAuction(const Json& record)
{
    // Bids on lots that aren't listed are ignored. A changed lot isn't sorted in again, so its row
    // stays where the player sees it.
    const auto item = std::ranges::find(items_, record["id"].integer(), &AuctionItem::id);
    if (item == items_.end())
        return;
    record.into(*item);
    list_->reloadData();
}

// These don't wait for the minute.
void AuctionView::closeEndedLots()
{
    bool hasEnded = false;
    for (AuctionItem& item : items_)
        if (item.remainingTime() == 0)
            hasEnded |= std::exchange(item.status, AuctionItem::Status::Closed) == AuctionItem::Status::Open;
    if (hasEnded)
        list_->reloadData();
}

void AuctionView::replace(const AuctionItem& item)
{
    // The answer may come after another list has been loaded. The lot is then missing, and nothing
    // is replaced.
    const auto old = std::ranges::find(items_, item.id, &AuctionItem::id);
    if (old != items_.end())
        *old = item;
    list_->reloadData();
}

// ---- A lot.

void AuctionView::render(Group& row, int index)
{
    const AuctionItem& item = items_[index];
    const bool isOwnSale = mode_ == Mode::MySales;
    // The button keeps its own copy of the item, since items_ can be replaced or changed while the
    // row exists.
    const auto press = [this, isOwnSale, item] { isOwnSale ? sellNow(item) : bid(item); };
    row.add<AuctionRow>(
        {}, {.item = item, .width = modes_->rest().width - 2 * margin, .isOwnSale = isOwnSale, .onPress = press});
}

void AuctionView::openMenu(int index)
{
    // This tap closes it.
    if (menu_)
        return;
    // A copy, because the menu's buttons may be pressed after items_ has changed.
    const AuctionItem item = items_[index];
    const auto showCard = [item] {
        Analytics::logEvent("Auction more info used");
        showCardOverlay({.card = UserCard{.baseId = item.baseId, .userId = item.ownerId, .power = item.cardPower},
                         .noButtons = true});
    };
    std::vector<MoreView::Button> buttons{{Language["Info"], showCard}};
    if (mode_ == Mode::Search)
        buttons.push_back({Language["Follow"], [this, item] { follow(item); }});
    // Relies on render() adding the AuctionRow as the row's first child. The cast to a reference
    // throws if anything else stands there.
    const auto& row = dynamic_cast<const AuctionRow&>(list_->row(index)->child(0));
    menu_ = MoreView::open(*this, {.target = row.picture->contentBounds(), .list = *list_, .buttons = buttons});
}

void AuctionView::bid(const AuctionItem& item)
{
    if (!checkPlayerCurrency(item.nextPrice()))
        return;
    // The offer is fixed when the bid is made, to be compared with the lot that comes back.
    const auto didBid = [this, offer = item.nextPrice(),
                         busy = activityIndicator.hold(Language["Placing bid..."])](const AuctionItem& changed) {
        // The row shows the new state whichever message follows. With an offer of 120, a lot that
        // returns at 150 under another bidder means that the player was overtaken; if he is the
        // last bidder himself, the bid counts as posted.
        replace(changed);
        if (changed.bidPrice >= offer && changed.lastBidderId != mainPlayer.id)
            return showSimpleDialog("Bid", "Somebody has bid before you");
        notifications.post(
            {.text = Language["Bid was successfully posted"], .duration = NotificationView::Duration::brief});
    };
    // Guarded by the view's life and not by request_: the outcome still matters to the player
    // after he has switched to another list.
    item.bid(life.guard(didBid), offerReloadOr("Bid", tellOfFailure("Bid", "Failed to post bid, with error:")));
}

void AuctionView::sellNow(const AuctionItem& item)
{
    // The local hold ends with this method, so didSell takes a copy to keep the indicator up while
    // the sale is under way.
    const auto busy = activityIndicator.hold(Language["Selling card..."]);
    const auto didSell = [this, busy](const AuctionItem& changed) { replace(changed); };
    item.sellNow(life.guard(didSell), offerReloadOr("Sell", tellOfFailure("Sell", "Failed to sell card, with error:")));
}

void AuctionView::follow(const AuctionItem& item)
{
    const auto didFollow = [this, busy = activityIndicator.hold(Language["Following..."])](const AuctionItem& changed) {
        notifications.post(
            {.text = Language["Auction added to 'My Deals' list"], .duration = NotificationView::Duration::brief});
        replace(changed);
    };
    item.follow(life.guard(didFollow), tellOfFailure("Follow", "Failed to follow auction, with error:"));
}
