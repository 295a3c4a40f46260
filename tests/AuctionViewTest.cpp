/*
 * Drives the shop's auction page in a simulated game and checks the texts, buttons, requests and
 * gold that come of it. A test prepares the server's answer first, because opening the page or
 * pressing a button sends the request that takes it. Then it presses elements by name and reads
 * the screen. Most lots are hand-made by lot(), so their prices and times are known beforehand;
 * the last two tests let the simulated server's computer players bid and read ids and prices from
 * the page.
 */
#include "Launch.h"
#include "OwnedCards.h"
#include "Shopping.h"
#include "core/Language.h"
#include "core/ServerTime.h"
#include "features/auction/AuctionEndpoints.h"
#include "features/auction/AuctionEvents.h"
#include "features/cards/CardOverlay.h"
#include "features/chat/MessagePipe.h"
#include "features/tutorial/TutorialManager.h"
#include "model/Settings.h"
#include "scene/TableView.h"
#include "ui/ListBox.h"

#include <gtest/gtest.h>

namespace {

struct AuctionPage : testing::Test {
    // An open lot of somebody else's, made an hour ago.
    Json lot(int id, const Json& changes = Json::object()) const
    {
        Json record{{"id", id},
                    {"base_card_id", apple},
                    {"power", 1234},
                    {"bid_count", 1},
                    {"created_at", began - 3600},
                    {"max_bid", 7404},
                    {"owner_id", own + 1},
                    {"owner_name", "Mango"},
                    {"max_bidder_id", own + 2},
                    {"max_bidder_name", "Plum"},
                    {"activity_status", 1}};
        for (const auto& [key, value] : changes.members())
            record.set(key, value);
        return record;
    }

    void open(Json::Array lots)
    {
        // The answer has to be ready before the shop opens, since the page searches as soon as its
        // tab is shown.
        game.answer(API_AuctionSearch, Json(std::move(lots)));
        openShop(game, ShopParams::auctionTab);
    }

    void press(std::string_view name, double time = 700)
    {
        game.tap(name);
        game.advance(time);
    }

    // The ids from the top.
    std::vector<int> listed() const
    {
        std::vector<int> ids;
        const auto& list = game.get<TableView>("lots");
        // The count includes rows without a view, such as those below the window. They give null
        // and are passed over, so the result can be shorter than the list. The first child's id is
        // "lot" and the number: "lot12" gives 12.
        for (int index = 0; index < list.rowCount(); ++index)
            if (const Group* row = list.row(index))
                ids.push_back(std::stoi(row->child(0).id.substr(3)));
        return ids;
    }

    // The computer players, and the line on which the server tells of their bids.
    void joinOthers()
    {
        game.server().populate(standin::Others::Active);
        MessagePipe.createHub();
        MessagePipe.initHub();
        game.advance(2000);
    }

    // Half a minute of waiting takes a moment.
    bool comesTrue(const std::function<bool()>& condition, int minutes)
    {
        // One minute is at most 30 rounds of 2 skipped seconds and 100 played milliseconds. The
        // condition is tried before each round, so nothing is waited for when it already holds.
        for (int pause = 0; pause < minutes * 30 && !condition(); ++pause) {
            game.skip(2);
            game.advance(100);
        }
        return condition();
    }

    // The server has the same gold, and so has the next load.
    void expectGold(std::int64_t gold)
    {
        // This alone would also pass if only the client had changed its number, hence the load and
        // the second look.
        EXPECT_EQ(mainPlayer.gold, gold);
        EXPECT_FALSE(game.load());
        EXPECT_EQ(mainPlayer.gold, gold);
    }

    // Has to stay the first member: those below are initialised after it and read the player that
    // it sets up.
    TestGame game{{.player = TestGame::Who::Rich}};
    const int own = mainPlayer.id;
    const Seconds began = serverNow();
    const int apple = kindOf("Apple", 1).id;
};

} // namespace

TEST_F(AuctionPage, IsLockedBelowItsLevel)
{
    game.setLevel(6);
    openShop(game, ShopParams::auctionTab);
    EXPECT_EQ(game.text("lockText"), "This opens when you reach level 7.");
    auctionEvents.auctionBid.emit(lot(1));
    EXPECT_TRUE(game.requests(API_AuctionSearch).empty());
    EXPECT_FALSE(game.shows("modes"));
}

TEST_F(AuctionPage, ListsWhatIsAskedForInItsOrder)
{
    const auto age = [&](int id, Seconds seconds, std::int64_t power, int status = 1) {
        return lot(id, {{"created_at", began - seconds}, {"power", power}, {"activity_status", status}});
    };
    // The last one's day is over, whatever the server says.
    const Json::Array lots{age(1, 50, 30), age(2, 70, 10, 0), age(3, 90, 20), age(4, 60, 20, 0), age(5, day, 5)};
    open(lots);
    // The fifth is below the window.
    EXPECT_EQ(listed(), (std::vector{1, 3, 4, 2}));
    // "Time" puts the oldest lot on top, closed or not: 5, 3, 2, 4 are a day, 90, 70 and 60
    // seconds old. The other two modes put the open lots first, oldest on top (3, 1), and then the
    // closed ones, youngest on top (4, 2).
    const struct {
        const char* button;
        const char* path;
        std::vector<int> order;
    } cases[] = {{"Time", API_AuctionSearch, {5, 3, 2, 4}},
                 {"Power", API_AuctionSearch, {1, 3, 4, 2}},
                 {"modes.row1", API_AuctionUserInvolved, {3, 1, 4, 2}},
                 {"modes.row2", API_AuctionUserSales, {3, 1, 4, 2}}};
    for (const auto& [button, path, order] : cases) {
        game.answer(path, Json(lots));
        press(button);
        auto shown = listed();
        // Only four rows are compared, whether or not the fifth has a view. If there were fewer,
        // resize() would add zeros and the comparison would fail.
        shown.resize(4);
        EXPECT_EQ(shown, order) << button;
    }
    // The chosen mode isn't loaded again, unless the page comes back.
    press("modes.row2");
    EXPECT_EQ(game.requests(API_AuctionUserSales).size(), 1);
    press("tab2");
    press("tab3");
    EXPECT_EQ(game.requests(API_AuctionUserSales).size(), 2);
}

TEST_F(AuctionPage, AFailedSearchCanBeRepeated)
{
    game.answer(API_AuctionSearch, standin::Refusal{100});
    openShop(game, ShopParams::auctionTab);
    EXPECT_EQ(game.text("lots.empty"), "We couldn't load the auctions. Please try again.");
    game.answer(API_AuctionSearch, Json(Json::Array{}));
    press("Power");
    EXPECT_EQ(game.text("lots.empty"), "No cards here right now.");
}

TEST_F(AuctionPage, ARowTellsHowTheLotStands)
{
    mainPlayer.unifiedGoldIcon = false;
    open({lot(1, {{"max_bid", 12'345'678}, {"owner_name", "Persimmon the Greatest!!!"}, {"power", 9000}}),
          lot(2, {{"max_bidder_id", own}, {"power", 1234}}), lot(3, {{"created_at", began - day}, {"power", 1}})});
    // One hour of the lot's day has passed. A long price is cut to thousands and not rounded, so
    // 12,345,678 gives 12,345 K, and a long name keeps its first 20 characters.
    EXPECT_EQ(game.text("lot1.time"), "23:00");
    EXPECT_EQ(game.text("lot1.price"), "12,345 KG");
    EXPECT_EQ(game.text("lot1.owner"), "Persimmon the Greate...");
    EXPECT_EQ(game.text("lot1.bidder"), "Plum");
    EXPECT_TRUE(game.get<ZNButtonView>("lot1.button").isEnabled());
    EXPECT_TRUE(game.text("lot2.button").ends_with("+493G"));
    EXPECT_FALSE(game.get<ZNButtonView>("lot2.button").isEnabled());
    EXPECT_EQ(game.text("lot3.time"), "Closed");
    EXPECT_FALSE(game.shows("lot3.button"));

    // Time goes on while the page is open.
    game.skip(day - 3600 - 5);
    game.advance(1000);
    EXPECT_TRUE(game.shows("lot1.button"));
    game.advance(6000);
    EXPECT_EQ(game.text("lot1.time"), "Closed");
}

TEST_F(AuctionPage, ABidIsSentOnceItCanBePaid)
{
    open({lot(1)});
    // The next bid costs 7404 + 493 = 7897. With one gold less no request is sent and an overlay
    // opens, which has to go before the row can be pressed again.
    mainPlayer.gold = 7404 + 492;
    press("lot1.button");
    EXPECT_TRUE(game.requests(API_AuctionBid).empty());
    EXPECT_TRUE(scenes.overlay());
    game.pressBack();
    game.advance(700);

    mainPlayer.gold = 7404 + 493;
    game.answer(API_AuctionBid, standin::Refusal{110});
    press("lot1.button");
    EXPECT_TRUE(readAlert(game).ends_with("You are already the highest bidder."));
    EXPECT_EQ(game.text("lot1.bidder"), "Plum");

    // No answer comes, so the wait has to outlast the game's own patience.
    game.answer(API_AuctionBid, standin::Fault::Lost);
    game.tap("lot1.button");
    ASSERT_TRUE(game.advanceUntil([] { return scenes.overlay(); }, 120'000));
    EXPECT_EQ(game.text("Done Button"), "Reload");
    scenes.hideOverlay();
    game.advance(700);

    // The reply holds only what has changed in the lot. The bid counts as won because the highest
    // bidder is the player himself, and his gold is taken from player_gold: 7897 - 7897 = 0.
    game.answer(
        API_AuctionBid,
        Json{{"player_gold", 0}, {"auction", {{"max_bid", 7897}, {"max_bidder_id", own}, {"max_bidder_name", "Me"}}}});
    press("lot1.button");
    EXPECT_EQ(game.requests(API_AuctionBid).back()["auction_id"].integer(), 1);
    EXPECT_EQ(game.text("lot1.bidder"), "Me");
    EXPECT_EQ(mainPlayer.gold, 0);
    EXPECT_TRUE(game.shows("Your bid is in. Fingers crossed!"));
}

TEST_F(AuctionPage, WhoeverBidsForASoldCardSeesThatItIsSold)
{
    open({lot(1), lot(2)});
    for (const auto& [button, code, text] :
         {std::tuple{"lot1.button", 111, "Too late! Auction is closed."},
          {"lot2.button", 108, "You cannot bid on this item, it's already reached the maximum price."}}) {
        // After either refusal the lot can't be bid on, so its button goes although no auction
        // record comes with the code. The bidder known so far stays.
        game.answer(API_AuctionBid, standin::Refusal{code});
        press(button);
        EXPECT_TRUE(readAlert(game).ends_with(text));
        EXPECT_FALSE(game.shows(button));
    }
    EXPECT_EQ(game.text("lot1.time"), "Closed");
    EXPECT_EQ(game.text("lot1.bidder"), "Plum");
}

TEST_F(AuctionPage, WhoeverBidsTooLateLearnsTheNewPrice)
{
    open({lot(1)});
    const std::int64_t gold = mainPlayer.gold;
    // This is no refusal: only max_bidder_id, which isn't the player's, tells that he came too
    // late. Cherry's price equals the one he sent, 7897, and his gold stays as it was.
    game.answer(API_AuctionBid,
                Json{{"player_gold", gold},
                     {"auction", {{"max_bid", 7897}, {"max_bidder_id", own + 3}, {"max_bidder_name", "Cherry"}}}});
    press("lot1.button");
    EXPECT_EQ(game.requests(API_AuctionBid).back()["price"].integer(), 7404 + 493);
    EXPECT_EQ(readAlert(game), Language["Somebody has bid before you"]);
    EXPECT_EQ(game.text("lot1.bidder"), "Cherry");
    EXPECT_EQ(game.text("lot1.price"), "7,897");
}

TEST_F(AuctionPage, OthersBidsArriveInTheRow)
{
    open({lot(1), lot(2)});
    // The server needn't repeat what doesn't change.
    auctionEvents.auctionBid.emit({{"id", 1}, {"max_bid", 9000}, {"max_bidder_id", 5}, {"max_bidder_name", "Cherry"}});
    auctionEvents.auctionBid.emit(lot(77));
    EXPECT_EQ(game.text("lot1.bidder"), "Cherry");
    EXPECT_EQ(game.text("lot1.price"), "9,000");
    EXPECT_EQ(game.text("lot1.owner"), "Mango");
    EXPECT_EQ(listed(), (std::vector{1, 2}));
    auctionEvents.auctionBid.emit(lot(2, {{"activity_status", 0}}));
    EXPECT_EQ(game.text("lot2.time"), "Closed");
}

TEST_F(AuctionPage, AMenuShowsTheCardAndFollowsTheLot)
{
    open({lot(1)});
    press("lot1.name");
    ASSERT_TRUE(game.shows("Follow"));
    // While the menu is open, a press elsewhere in the row closes it.
    press("lot1.time");
    EXPECT_FALSE(game.shows("Follow"));
    press("lot1.name");
    game.answer(API_AuctionFollow, Json::object());
    press("Follow");
    EXPECT_EQ(game.requests(API_AuctionFollow).back()["auction_id"].integer(), 1);
    EXPECT_TRUE(game.shows("You'll find this auction under My Deals."));

    game.answer(API_AuctionUserInvolved, Json(Json::Array{lot(1)}));
    press("modes.row1");
    press("lot1.name");
    EXPECT_FALSE(game.shows("Follow"));
    press("Info");
    EXPECT_TRUE(game.shows("cardUI"));
    EXPECT_FALSE(game.shows("sell"));
}

TEST_F(AuctionPage, TheSellerEndsHisSale)
{
    open({});
    game.answer(API_AuctionUserSales, Json(Json::Array{lot(1)}));
    press("modes.row2");
    // The record still names another owner, so it is the chosen mode that hides the owner and
    // makes the button end the sale instead of bidding.
    EXPECT_FALSE(game.shows("lot1.owner"));
    game.answer(API_AuctionSell, Json{{"player_gold", 8888}, {"auction", {{"activity_status", 0}}}});
    press("lot1.button");
    EXPECT_EQ(game.requests(API_AuctionSell).back()["auction_id"].integer(), 1);
    EXPECT_EQ(game.text("lot1.time"), "Closed");
    EXPECT_EQ(mainPlayer.gold, 8888);
}

TEST_F(AuctionPage, TheFruitPickerOpensOnTheLastChoice)
{
    open({});
    const auto searchedFor = [&] { return game.requests(API_AuctionSearch).back()["base_card_id"].integer(); };
    press("Fruit");
    game.answer(API_AuctionSearch, Json(Json::Array{}));
    press("accept");
    EXPECT_EQ(searchedFor(), kindOf("Almond", 1).id);

    press("Fruit");
    // A new fruit drops the level chosen before, so accepting is refused until a level is pressed
    // as well.
    press("Apple");
    press("accept");
    EXPECT_EQ(readAlert(game), "Pick both a fruit and its level.");
    game.advance(700);
    press("level3");
    game.answer(API_AuctionSearch, Json(Json::Array{}));
    press("accept");
    EXPECT_EQ(searchedFor(), kindOf("Apple", 3).id);

    press("Fruit");
    game.answer(API_AuctionSearch, Json(Json::Array{}));
    press("accept");
    EXPECT_EQ(searchedFor(), kindOf("Apple", 3).id);

    const size_t count = game.requests(API_AuctionSearch).size();
    press("Fruit");
    game.pressBack();
    game.advance(700);
    EXPECT_FALSE(scenes.overlay());
    EXPECT_EQ(game.requests(API_AuctionSearch).size(), count);
}

TEST_F(AuctionPage, ThePricePickerOpensOnTheLastChoice)
{
    open({});
    const auto search = [&] {
        game.answer(API_AuctionSearch, Json(Json::Array{}));
        press("accept");
        const Json sent = game.requests(API_AuctionSearch).back();
        return std::tuple(sent["category"].integer(), sent["rarity"].integer(), sent["cheapest"].integer());
    };
    press("Price");
    EXPECT_EQ(search(), std::tuple(0, 1, 1));
    press("Price");
    press("Special");
    press("level5");
    press("Lowest price");
    EXPECT_EQ(search(), std::tuple(1, 5, 2));
    press("Price");
    EXPECT_EQ(search(), std::tuple(1, 5, 2));
    // Pressing Special sets the rarity to 4 even when Special is the choice already, so the 5 from
    // before is lost. A level has to be pressed after the category.
    press("Price");
    press("Special");
    EXPECT_EQ(search(), std::tuple(1, 4, 2));
}

TEST_F(AuctionPage, TheLessonOnSellingEndsHere)
{
    // The lesson has to be active before the page opens. The second visit finds it finished and
    // shows no banner.
    settings.setSettingForKey(Setting::activeTutorial, "auction");
    open({});
    game.advance(2000);
    EXPECT_TRUE(game.shows(Language["Finished auction tutorial text"]));
    press(Language["Done"]);
    EXPECT_TRUE(TutorialManager::isFinished("auction"));
    openShop(game, ShopParams::auctionTab);
    game.advance(2000);
    EXPECT_FALSE(game.shows("tutorialBanner"));
}

TEST_F(AuctionPage, ALonePlayerSellsACard)
{
    joinOthers();
    const int cardId = ownedCard("Lemon", 2).id;
    showCardOverlay({.card = *mainPlayer.card(cardId)});
    game.advance(700);
    press("sell");
    press("Done Button");
    openShop(game, ShopParams::auctionTab);
    press("modes.row2");
    const std::string lot = concat("lot", listed().at(0));
    ASSERT_TRUE(comesTrue([&] { return game.shows(lot + ".bidder"); }, 1));

    const std::int64_t gold = mainPlayer.gold;
    // Read right before the press, since a further bid would raise it and the player is paid the
    // last price.
    const std::int64_t price = game.get<ZNNumberLabelView>(lot + ".price").value();
    press(lot + ".button", 2000);
    EXPECT_EQ(game.text(lot + ".time"), "Closed");
    EXPECT_EQ(mainPlayer.card(cardId), nullptr);
    expectGold(gold + price);
    EXPECT_EQ(mainPlayer.card(cardId), nullptr);
}

TEST_F(AuctionPage, ALonePlayerIsOutbidAndWinsACard)
{
    joinOthers();
    const std::int64_t gold = mainPlayer.gold;
    const size_t cards = mainPlayer.cards.size();
    openShop(game, ShopParams::auctionTab);
    const std::string lot = concat("lot", listed().at(0));
    // The button is disabled while the player leads and gone once the lot is closed, so being able
    // to press it again means that he has been outbid and has his gold back.
    const auto canBid = [&] {
        return game.shows(lot + ".button") && game.get<ZNButtonView>(lot + ".button").isEnabled();
    };
    press(lot + ".button", 2000);
    EXPECT_LT(mainPlayer.gold, gold);
    ASSERT_TRUE(comesTrue(canBid, 1));
    EXPECT_EQ(mainPlayer.gold, gold);

    // Each pass bids and then waits until the player is outbid or has the card. If neither happens
    // within three minutes, canBid() is false and the loop ends, so the count below fails instead
    // of the test hanging.
    while (mainPlayer.cards.size() == cards && canBid()) {
        press(lot + ".button", 2000);
        comesTrue([&] { return canBid() || mainPlayer.cards.size() > cards; }, 3);
    }
    EXPECT_EQ(mainPlayer.cards.size(), cards + 1);
    // Only the winning bid is paid for, as the earlier ones were given back. The price is read
    // from the row before expectGold() loads the game again.
    expectGold(gold - game.get<ZNNumberLabelView>(lot + ".price").value());
    EXPECT_EQ(mainPlayer.cards.size(), cards + 1);
}
