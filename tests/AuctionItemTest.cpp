/*
 * Checks the client's side of the auction: how server records become items, what a search or a bid
 * sends, what its reply changes, and when a lot is over. A test lays an answer ready for a path,
 * makes the call through answerTo, which runs the game long enough for the reply, and then reads
 * what the callbacks kept. The price formulas are checked on their own, without a game.
 */
#include "features/auction/AuctionItem.h"
#include "OwnedCards.h"
#include "core/ServerTime.h"
#include "core/Tuning.h"
#include "features/auction/AuctionEndpoints.h"
#include "rules/Auctions.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

namespace {

using Items = std::map<int, AuctionItem>;

struct Auction : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};
    int apple = kindOf("Apple", 1).id;

    // Of a lot with nothing but what the server always tells.
    Json record(int id) const
    {
        // The fraction in max_bid is cut off when the item is read, which gives 738. A lot's day
        // counts from created_at, so a record made now has all of it ahead.
        return {{"id", id},       {"base_card_id", apple}, {"power", 123},        {"created_at", serverNow()},
                {"bid_count", 0}, {"max_bid", 738.9},      {"activity_status", 1}};
    }

    template <class Call>
    void answerTo(Call call)
    {
        call();
        game.advance(200);
    }

    Items items;
    int successes = 0;
    int failures = 0;
    AuctionItem::OnItems keepItems = [this](const Items& found) {
        items = found;
        ++successes;
    };
    FailureCallback countFailure = [this](const Failure&) { ++failures; };
};

} // namespace

TEST(AuctionPrices, FollowThePower)
{
    struct Case {
        std::int64_t power, start, step;
        double top;
    };
    const Tuning tuning;
    // For a power of 123 the start is 6 * 123 = 738, the step 0.4 * 123 = 49.2, cut to 49, and the
    // top 12 * 123 = 1476.
    for (const auto& [power, start, step, top] : {Case{5, 30, 2, 60}, {123, 738, 49, 1476}, {1234, 7404, 493, 14808}}) {
        EXPECT_EQ(Auctions::auctionPriceForCard(tuning, power), start);
        EXPECT_EQ(Auctions::bidPriceForCardWithPower(tuning, power), step);
        EXPECT_EQ(Auctions::maxAuctionPriceForCardWithPower(tuning, power), top);
    }
}

TEST_F(Auction, ListsLeaveOutWhatCannotBeShownAndNameTheOwner)
{
    Json unpriced = record(1);
    unpriced.set("max_bid", nullptr);
    Json unknown = record(2);
    unknown.set("base_card_id", 999'999);
    Json led = record(3);
    led.set("max_bidder_id", toText(mainPlayer.id));
    game.answer(API_AuctionUserSales, Json(Json::Array{unpriced, unknown, led}));
    answerTo([&] { AuctionItem::loadMyAuctionItems(keepItems, countFailure); });
    ASSERT_EQ(items.size(), 1);
    EXPECT_EQ(items.at(3).lastBidderId, mainPlayer.id);
    // The record names no owner; in the list of his own sales it is the player.
    EXPECT_EQ(items.at(3).ownerId, mainPlayer.id);
    EXPECT_EQ(items.at(3).bidPrice, 738);

    game.answer(API_AuctionUserInvolved, Json(Json::Array{}));
    answerTo([&] { AuctionItem::loadMyParticipatingAuctionItems(keepItems, countFailure); });
    EXPECT_TRUE(items.empty());
    EXPECT_EQ(successes, 2);
    // An empty list is a success with nothing in it, whereas an object in place of a list counts
    // as a failure.
    game.answer(API_AuctionUserInvolved, Json{{"lots", 1}});
    answerTo([&] { AuctionItem::loadMyParticipatingAuctionItems(keepItems, countFailure); });
    EXPECT_EQ(std::pair(successes, failures), std::pair(2, 1));
}

TEST_F(Auction, ASearchSendsWhatItsKindNeeds)
{
    using By = AuctionSearch::By;
    const std::pair<AuctionSearch, Json> cases[] = {
        {{.by = By::Power}, {{"query_type", 1}}},
        {{.by = By::Card, .baseCardId = 7}, {{"query_type", 2}, {"base_card_id", 7}}},
        {{.by = By::Time}, {{"query_type", 3}}},
        {{.by = By::Price, .category = FruitCategory::Monster, .level = 4},
         {{"query_type", 6}, {"category", 2}, {"rarity", 4}, {"cheapest", 1}}},
        {{.by = By::Price, .isHighestFirst = false},
         {{"query_type", 6}, {"category", 0}, {"rarity", 1}, {"cheapest", 2}}},
    };
    for (const auto& [search, body] : cases) {
        game.answer(API_AuctionSearch, Json(Json::Array{}));
        answerTo([&] { AuctionItem::searchAuctions(search, {}, {}); });
        const Json sent = game.requests(API_AuctionSearch).back();
        // Only the listed keys are compared, so a further key in the request goes unnoticed, apart
        // from category, which is looked for below.
        for (const auto& [key, value] : body.members())
            EXPECT_EQ(sent[key].integer(), value.integer()) << key;
        EXPECT_EQ(sent.has("category"), body.has("category"));
    }
}

TEST_F(Auction, ABidTakesTheGoldAndTheLotThatTheServerNames)
{
    AuctionItem lot = *AuctionItem::fromRecord(record(4));
    lot.ownerName = "Mango";
    const std::int64_t gold = mainPlayer.gold;
    const auto keep = [&](const AuctionItem& changed) {
        lot = changed;
        ++successes;
    };
    // A reply that names neither gold nor lot still reports success but leaves both as they were.
    game.answer(API_AuctionBid, Json{});
    answerTo([&] { lot.bid(keep, countFailure); });
    EXPECT_EQ(successes, 1);
    EXPECT_EQ(std::tuple(lot.bidPrice, mainPlayer.gold), std::tuple(std::int64_t(738), gold));

    // The client takes the server's figures and works out none itself: gold becomes 12, not the
    // old gold less the bid. The record has no owner name, so the one at hand has to stay.
    game.answer(API_AuctionBid, Json{{"player_gold", 12}, {"auction", {{"max_bid", 787}, {"activity_status", 0}}}});
    answerTo([&] { lot.bid(keep, countFailure); });
    EXPECT_EQ(std::tuple(lot.bidPrice, mainPlayer.gold), std::tuple(std::int64_t(787), std::int64_t(12)));
    EXPECT_FALSE(lot.isOpen());
    EXPECT_EQ(lot.ownerName, "Mango");
}

TEST_F(Auction, ALotClosesWhenItsDayIsOver)
{
    const AuctionItem lot = *AuctionItem::fromRecord(record(5));
    game.skip(86'399);
    EXPECT_TRUE(lot.isOpen());
    // The lot is open through second 86,399 and closed at 86,400; after that the remaining time
    // stays at 0 and does not go negative.
    game.skip(1);
    EXPECT_FALSE(lot.isOpen());
    game.skip(100);
    EXPECT_EQ(lot.remainingTime(), 0);
}
