/*
 * Tests the auction as the server runs it. In the first half three traders share one world and
 * post straight to the server, which shows its refusals, its pushes and where gold and cards go. A
 * bid takes its gold at once, being outbid gives it back, and the end of a lot pays the seller and
 * hands over the card. In the second half a game client trades with computer players. Between
 * loads its state follows from replies and pushes, so it is compared with the server's account
 * after the steps that change it.
 */
#include "core/Endpoints.h"
#include "core/Tuning.h"
#include "features/auction/AuctionEndpoints.h"
#include "features/auction/AuctionItem.h"
#include "features/chat/MessagePipe.h"
#include "features/navigation/HomeScenes.h"
#include "model/Player.h"
#include "server/Auction.h"
#include "server/Catalogue.h"
#include "server/Packs.h"
#include "server/Presence.h"
#include "tests/OwnedCards.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// What the stand-in server makes of the auction.

using namespace standin;

namespace {

// A player who speaks to the server without a client. The first load, made without a key, yields
// the id and the key by which a later load comes back as the same player. The level is exactly the
// one that unlocks the auction, so one below it is already too low.
struct Trader : ScriptedPlayer {
    explicit Trader(TestWorld& world) : ScriptedPlayer(world.server)
    {
        const Json data = load();
        id = data["id"].integer();
        key = data["restore_key"].text();
        changeAccount([](Call& call, Account& account) {
            account.level = call.tuning.UnlockLevel_Auction;
            account.gold = 100'000;
        });
    }

    int freeCard() const
    {
        const Account now = account();
        const auto found = std::ranges::find_if(now.cards, [](const auto& entry) { return entry.second.isFree(); });
        return found == now.cards.end() ? 0 : found->first;
    }

    // The refusal's code, or 0.
    int codeOf(std::string_view path, const Json& body)
    {
        const Json reply = post(path, body);
        return reply["status"].boolean() ? 0 : reply["data"]["code"].integer();
    }

    // The newest push, without the others.
    Json news()
    {
        const std::vector<Json> records = takeRecords();
        return records.empty() ? Json() : records.back();
    }

    int id = 0;
    std::string key;
};

Json onLot(int id)
{
    return {{"auction_id", id}};
}

Json onCard(int id)
{
    return {{"card_id", id}};
}

struct AuctionServer : testing::Test {
    TestWorld world;
    Trader seller{world}, buyer{world}, rival{world};

    int putUp(Trader& trader)
    {
        // The reply is read for its code only, so the new lot is looked up afterwards as the last
        // of this owner's.
        EXPECT_EQ(trader.codeOf(API_AuctionCreate, onCard(trader.freeCard())), 0);
        return world.server.database().where<Lot>("owner_id", trader.id).back().id;
    }

    // A copy of the moment: after a bid or a wait the lot must be fetched again to see its new
    // price or status.
    Lot lot(int id) { return world.server.database().find<Lot>(id).value(); }

    void wait(Seconds seconds)
    {
        world.milliseconds += double(seconds) * 1000;
        world.server.tick();
    }

    // All gold, with what lies with open lots, and the ids of all cards. One that two players had would be there twice.
    std::pair<std::int64_t, std::multiset<int>> holdings()
    {
        // Gold bid on an open lot has left the bidder's account and reached nobody yet, so it is
        // counted with the lot: a bid of 787 takes 787 from the account and adds it here. Without
        // a bidder the price is only the asking price, which nobody has paid, and counts 0.
        std::pair<std::int64_t, std::multiset<int>> sum;
        for (const Account& account : world.server.database().all<Account>()) {
            sum.first += account.gold;
            for (const auto& [id, card] : account.cards)
                sum.second.insert(id);
        }
        for (const Lot& open : world.server.database().where<Lot>("activity_status", 1))
            sum.first += open.bidderId ? open.price : 0;
        return sum;
    }
};

} // namespace

TEST_F(AuctionServer, RefusesWhatItsRulesForbid)
{
    const int lotId = putUp(seller);
    const int onSale = lot(lotId).cardId;
    int hero = 0, worker = 0, crystal = 0;
    seller.changeAccount([&](Call& call, Account& account) {
        for (const auto& [id, kind] : catalogue().baseCards) {
            if (kind.isHero && !hero)
                hero = account.giveCard(call, kind).id;
            if (kind.veteran_level > 0 && !crystal)
                crystal = account.giveCard(call, kind).id;
        }
        worker = account.workersIn(BuildingType::gold).front()->id;
    });
    Trader beginner(world);
    beginner.changeAccount([](Call&, Account& account) { --account.level; });

    const struct {
        Trader& trader;
        const char* path;
        Json body;
        int code;
    } cases[] = {
        {seller, API_AuctionCreate, onCard(99'999), ErrorCode::CardNotFound},
        {seller, API_AuctionCreate, onCard(onSale), ErrorCode::CardOnSale},
        {seller, API_AuctionCreate, onCard(worker), ErrorCode::CardInBuilding},
        {seller, API_AuctionCreate, onCard(hero), ErrorCode::NotForSale},
        {seller, API_AuctionCreate, onCard(crystal), ErrorCode::NotForSale},
        {seller, API_AuctionBid, onLot(lotId), ErrorCode::OwnLot},
        {seller, API_AuctionSell, onLot(lotId), ErrorCode::NoBidYet},
        {buyer, API_AuctionSell, onLot(lotId), ErrorCode::NotOwnLot},
        {buyer, API_AuctionBid, onLot(99'999), ErrorCode::LotNotFound},
        {buyer, API_AuctionSearch, Json::object(), ErrorCode::NoSearchChosen},
        {buyer, API_AuctionSearch, {{"query_type", 2}}, ErrorCode::NoCardKindChosen},
        {buyer, API_AuctionSearch, {{"query_type", 2}, {"base_card_id", 99'999}}, ErrorCode::CardKindNotFound},
        {beginner, API_AuctionBid, onLot(lotId), ErrorCode::LevelTooLow},
        {beginner, API_AuctionCreate, onCard(beginner.freeCard()), ErrorCode::LevelTooLow},
    };
    for (const auto& [trader, path, body, code] : cases)
        EXPECT_EQ(trader.codeOf(path, body), code) << path << ' ' << body.dump();

    // Nobody sells the last of his deck.
    while (buyer.account().freeCardCount() > Account::deckSize)
        putUp(buyer);
    EXPECT_EQ(buyer.codeOf(API_AuctionCreate, onCard(buyer.freeCard())), ErrorCode::TooFewCardsLeft);

    buyer.changeAccount([&](Call& call, Account& account) {
        // One gold short of the next bid tests the exact limit, and 199 cards leave room for a
        // single one.
        account.gold = lot(lotId).nextPrice(call) - 1;
        while (account.cards.size() < 199)
            account.giveCard(call, catalogue().baseCards.begin()->second);
    });
    EXPECT_EQ(buyer.codeOf(API_AuctionBid, onLot(lotId)), ErrorCode::NotEnoughGold);
    buyer.changeAccount([](Call&, Account& account) { account.gold = 100'000; });
    EXPECT_EQ(buyer.codeOf(API_AuctionBid, onLot(lotId)), 0);
    EXPECT_EQ(buyer.codeOf(API_AuctionBid, onLot(lotId)), ErrorCode::AlreadyTopBidder);
    // The card for which he leads would be his two hundredth.
    EXPECT_EQ(buyer.codeOf(API_AuctionBid, onLot(putUp(rival))), ErrorCode::NoRoomForCards);
}

TEST_F(AuctionServer, TellsEachOfHisOwnGold)
{
    const int lotId = putUp(seller);
    seller.takeRecords();
    buyer.post(API_AuctionBid, onLot(lotId));
    EXPECT_EQ(seller.news()["push_message_type"], "auction_bid");
    EXPECT_TRUE(buyer.takeRecords().empty()) << "he would hear that he was outbid";
    EXPECT_EQ(buyer.account().gold, 100'000 - lot(lotId).price);

    rival.post(API_AuctionBid, onLot(lotId));
    const Json outbid = buyer.news();
    EXPECT_EQ(outbid["max_bidder_id"].integer(), rival.id);
    EXPECT_EQ(outbid["last_bidder_id"].integer(), buyer.id);
    // The outbid player is told his own balance after the refund, back at the full 100'000, and
    // not the rival's.
    EXPECT_EQ(outbid["last_bidder_gold"].int64(), 100'000);
    EXPECT_EQ(buyer.account().gold, 100'000);

    seller.post(API_AuctionSell, onLot(lotId));
    const Json sold = seller.news();
    EXPECT_EQ(sold["push_message_type"], "auction_sold");
    // To the seller, the last_bidder fields carry his own id and his new gold, so a client can
    // take over its balance in the same way as after being outbid.
    EXPECT_EQ(sold["last_bidder_id"].integer(), seller.id);
    EXPECT_EQ(sold["last_bidder_gold"].int64(), 100'000 + lot(lotId).price);
    EXPECT_EQ(rival.news()["max_bidder_id"].integer(), rival.id);
    EXPECT_EQ(buyer.news()["push_message_type"], "auction_sold");
    EXPECT_TRUE(rival.account().cards.contains(lot(lotId).cardId));

    // Nobody wants this one.
    const int unsold = putUp(seller);
    EXPECT_EQ(seller.load(seller.key)["auction_building_assigned_cards"], Json::array({{{"id", lot(unsold).cardId}}}));
    wait(24 * hour - 1);
    EXPECT_TRUE(seller.takeRecords().empty());
    // The last second decides: a day less one second leaves the lot open, and the full day closes
    // it with 0 for the bidder and the card free again.
    wait(1);
    EXPECT_EQ(seller.news()["max_bidder_id"].asInteger(), 0);
    EXPECT_TRUE(seller.account().card(lot(unsold).cardId)->isFree());
    EXPECT_EQ(buyer.codeOf(API_AuctionBid, onLot(unsold)), ErrorCode::LotClosed);
}

TEST_F(AuctionServer, WhoComesBackAfterDaysHearsOnceWhatHeHasWonAndNoOlderNews)
{
    const int won = putUp(seller);
    const int lost = putUp(seller);
    for (const int lotId : {won, lost})
        buyer.post(API_AuctionBid, onLot(lotId));
    buyer.hangUp();
    // Both lots run out during the first wait. The buyer misses that he was outbid on one and that
    // he won the other, and only the win is kept for him.
    rival.post(API_AuctionBid, onLot(lost));
    const auto push = [this](const char* kind) {
        world.server.perform([&](Call& call) { call.publish(channelOf(buyer.id), {{"push_message_type", kind}}); });
    };
    wait(day);
    push("tribe_kick");
    wait(2 * day);
    push("system_message");

    const auto heardAtNextLoad = [this] {
        buyer.load(buyer.key);
        std::string kinds;
        for (const Json& record : buyer.takeRecords())
            kinds += record["push_message_type"].text() + ' ';
        return kinds;
    };
    // Neither the kick nor the message sent last is repeated, and the win is told at the first
    // load only.
    EXPECT_EQ(heardAtNextLoad(), "auction_sold ");
    EXPECT_EQ(heardAtNextLoad(), "");
}

TEST_F(AuctionServer, TakesNoMoreThanTheBidderHasOffered)
{
    const int lotId = putUp(seller);
    // The offer is the price one step up, say 738 + 49 = 787. The rival's bid brings the lot to
    // it, so the buyer's would cost a further step, which is more than he offered. He is shown the
    // lot as it stands and keeps his gold.
    const Json offer =
        onLot(lotId).set("price", lot(lotId).price + Auctions::bidPriceForCardWithPower({}, lot(lotId).power));
    ASSERT_EQ(rival.codeOf(API_AuctionBid, offer), 0);
    const Json late = buyer.post(API_AuctionBid, offer)["data"];
    EXPECT_EQ(late["auction"]["max_bidder_id"].integer(), rival.id);
    EXPECT_EQ(late["player_gold"].int64(), 100'000);
    EXPECT_EQ(std::pair(lot(lotId).bidderId, buyer.account().gold), std::pair(rival.id, std::int64_t(100'000)));
}

TEST_F(AuctionServer, ClosesALotAtItsHighestPrice)
{
    const int lotId = putUp(seller);
    const Lot before = lot(lotId);
    // With a power of 123 the price climbs from 738 by 49 a bid. After 15 bids it is 1473, and a
    // further one would pass the top of 1476, so the lot closes there. Steps are cut to whole
    // gold, which is why the price is tested as a range below 12 times the power. The bound of 100
    // ends the loop should the lot stay open.
    for (int bids = 0; lot(lotId).status == Lot::Status::Open && bids < 100; ++bids)
        (bids % 2 ? buyer : rival).post(API_AuctionBid, onLot(lotId));
    const Lot after = lot(lotId);
    EXPECT_LE(after.price, 12 * after.power);
    EXPECT_GT(after.price, 11 * after.power);
    EXPECT_EQ(seller.account().gold, 100'000 + after.price);
    EXPECT_FALSE(seller.account().cards.contains(before.cardId));
    for (Trader* trader : {&buyer, &rival})
        EXPECT_EQ(trader->codeOf(API_AuctionBid, onLot(lotId)), ErrorCode::LotAtTopPrice);
}

TEST_F(AuctionServer, NothingIsEverLostOrDoubled)
{
    Random random(7);
    std::vector<Trader*> traders{&seller, &buyer, &rival};
    const auto before = holdings();
    int sales = 0;
    for (int step = 0; step < 300; ++step) {
        Trader& trader = *random.pick(traders);
        const std::vector<Lot> lots = world.server.database().where<Lot>("activity_status", 1);
        // With no open lot the requests go out for lot 0, and these must change nothing either.
        const int any = lots.empty() ? 0 : random.pick(lots).id;
        switch (random.between(0, 9)) {
        case 0:
        case 1:
        case 2: trader.post(API_AuctionCreate, onCard(trader.freeCard())); break;
        case 3: sales += trader.codeOf(API_AuctionSell, onLot(any)) == 0; break;
        case 4: wait(random.between(0, 12 * hour)); break;
        default: trader.post(API_AuctionBid, onLot(any));
        }
        // Checked after each step, whether the request was accepted or refused, so a failure names
        // the step that caused it.
        ASSERT_EQ(holdings(), before) << step;
    }
    // Without sales the sums would hold trivially.
    EXPECT_GT(sales, 5);
}

TEST_F(AuctionServer, NobodyGetsRichByBuyingPacksToSellTheirCards)
{
    buyer.changeAccount([](Call& call, Account& account) {
        constexpr int packs = 100;
        for (const auto& [id, pack] : shopItemTable()) {
            if (pack.itemType != ShopItemType::CardPack || pack.priceNumber <= 0)
                continue;
            double power = 0;
            account.cards.clear();
            for (int count = 0; count < packs; ++count)
                openCardPack(call, account, id);
            for (const auto& [cardId, card] : account.cards)
                if (card.base().veteran_level == 0)
                    power += double(card.power);
            // A pack for 1000 gold may hold less than 1000 / 7, about 143, points of power on
            // average. The factor lies above the 6.4 gold a point that SellsCardsHereAndAway
            // allows the computer players to pay. Cards with a veteran level are left out of the
            // sum because they cannot be sold.
            EXPECT_LT(7 * power, packs * pack.priceNumber) << id;
        }
    });
}

// ---- A lone player among the computer players.

namespace {

struct LoneTrader : testing::Test {
    TestGame game{{.scene = HomeParams::scenePath, .others = Others::Active}};

    LoneTrader()
    {
        MessagePipe.createHub();
        MessagePipe.initHub();
        pass(5);
    }

    void pass(Seconds seconds)
    {
        // Time goes in steps of ten seconds, each followed by frames, so that the computer players
        // can act and pushes come in between. A rest is rounded up: 5 seconds make one full step,
        // 130 make thirteen.
        for (constexpr int step = 10; seconds > 0; seconds -= step) {
            game.skip(step);
            game.advance(100);
        }
    }

    std::vector<AuctionItem> find(const AuctionSearch& search)
    {
        std::vector<AuctionItem> found;
        // The callback fills a local list, so the reply has to come within the 100 milliseconds
        // run before the return.
        AuctionItem::searchAuctions(search,
                                    [&](const std::map<int, AuctionItem>& items) {
                                        for (const auto& [id, item] : items)
                                            found.push_back(item);
                                    },
                                    {});
        game.advance(100);
        return found;
    }

    Lot lot(int id) { return game.server().database().find<Lot>(id).value(); }

    // Without a load, the client has what the server says.
    void expectInStep()
    {
        const Account account = game.account();
        EXPECT_EQ(mainPlayer.gold, account.gold);
        EXPECT_EQ(mainPlayer.cards.size(), account.cards.size());
        for (const auto& [id, card] : account.cards)
            EXPECT_TRUE(mainPlayer.card(id) && mainPlayer.card(id)->cardUsedForBuilding == !card.isFree()) << id;
    }
};

} // namespace

TEST_F(LoneTrader, SellsCardsHereAndAway)
{
    const std::int64_t gold = mainPlayer.gold;
    const int first = ownedCard("Lemon", 2).id;
    const int second = ownedCard("Lemon", 2, 1).id;
    const auto sell = [this](int cardId) {
        mainPlayer.card(cardId)->auctionCard({}, {});
        game.advance(100);
        expectInStep();
        return game.server().database().where<Lot>("owner_id", mainPlayer.id).back();
    };
    const Lot offered = sell(first);
    pass(minute);
    EXPECT_GT(lot(offered.id).bidCount, 0);
    pass(5 * minute);
    const std::int64_t price = lot(offered.id).price;
    // Computer players go one step above the start at most: 6 + 0.4 times the power.
    EXPECT_LE(price, 6.4 * offered.power);

    AuctionItem{.id = offered.id}.sellNow({}, {});
    game.advance(200);
    EXPECT_EQ(mainPlayer.gold, gold + price);
    EXPECT_FALSE(mainPlayer.card(first));
    expectInStep();

    // The bidding for the other goes on without him, and ends once.
    const Lot left = sell(second);
    // One leap without frames, so the server settles the lot while the client hears nothing of it,
    // and the load brings the result.
    game.skip(90 * 24 * hour);
    game.load({.restoreKey = mainPlayer.restoreKey});
    EXPECT_FALSE(mainPlayer.card(second));
    EXPECT_GT(lot(left.id).bidCount, 0);
    // The load may add a daily reward, so this is a lower bound.
    EXPECT_GE(mainPlayer.gold, gold + price + lot(left.id).price);
    const std::int64_t after = mainPlayer.gold;
    pass(minute);
    EXPECT_EQ(game.account().gold, after);
}

// The game is put away for less time than makes it load again.
TEST_F(LoneTrader, HearsWhatHasHappenedMeanwhile)
{
    const auto cards = mainPlayer.cards.size();
    const auto lots = find({.by = AuctionSearch::By::Power});
    const auto wanted = std::ranges::find_if(lots, [](const AuctionItem& item) { return item.remainingTime() > hour; });
    ASSERT_NE(wanted, lots.end());
    for (int tries = 0; mainPlayer.cards.size() == cards && tries < 5; ++tries) {
        // Bids from a fresh record, as the price may have moved since the search.
        AuctionItem::fromRecord(Json::from(lot(wanted->id)))->bid({}, {});
        game.advance(100);
        MessagePipe.removeHub();
        // Four minutes stay below the 300 seconds after which the game would load, so being outbid
        // or winning has to reach the client once the hub is back.
        pass(4 * minute);
        MessagePipe.createHub();
        MessagePipe.initHub();
        game.advance(200);
        expectInStep();
    }
    EXPECT_EQ(mainPlayer.cards.size(), cards + 1);
}

// Nobody outbids him who bids and goes.
TEST_F(LoneTrader, ACardSoldOnBringsNoMoreThanTheLowestPriceForIt)
{
    const auto lots = find({.by = AuctionSearch::By::Power});
    const auto wanted = std::ranges::find_if(
        lots, [](const AuctionItem& item) { return item.bidCount == 0 && item.remainingTime() > hour; });
    ASSERT_NE(wanted, lots.end());
    wanted->bid({}, {});
    game.advance(100);
    MessagePipe.removeHub();
    pass(3 * minute);
    // The lot had more than an hour left, yet the card is his after three minutes: a lone bid is
    // enough to end it early.
    const Lot bought = lot(wanted->id);
    ASSERT_TRUE(game.account().cards.contains(bought.cardId));

    game.load({.restoreKey = mainPlayer.restoreKey});
    mainPlayer.card(bought.cardId)->auctionCard({}, {});
    pass(10 * minute);
    const Lot sold = game.server().database().where<Lot>("owner_id", mainPlayer.id).back();
    EXPECT_GT(sold.bidCount, 0);
    // Buying and selling both stop one step above the start, so passing a card on to the computer
    // players yields no gain.
    EXPECT_LE(sold.price, bought.price);
}

TEST_F(LoneTrader, FindsLotsBidsIsOutbidAndWins)
{
    // Ends as a regular kind of which the server holds no lot, the last one found.
    int missing = 0;
    for (const auto& [id, kind] : catalogue().baseCards)
        if (catalogue().categoryOf(kind) == FruitCategory::Regular &&
            !game.server().database().findBy<Lot>("base_card_id", id))
            missing = id;
    const auto byTime = find({.by = AuctionSearch::By::Time});
    ASSERT_EQ(byTime.size(), 30);
    EXPECT_LT(std::ranges::min(byTime, {}, &AuctionItem::remainingTime).remainingTime(), 10 * minute);
    for (const FruitCategory category : {FruitCategory::Regular, FruitCategory::Special, FruitCategory::Monster})
        EXPECT_FALSE(find({.by = AuctionSearch::By::Price, .category = category, .level = 4}).empty());
    const auto strongest = find({.by = AuctionSearch::By::Power});
    EXPECT_LT(std::ranges::max(strongest, {}, &AuctionItem::cardPower).bidPrice, mainPlayer.gold);

    // Nobody sells this one, until somebody asks.
    const auto byKind = [&] { return find({.by = AuctionSearch::By::Card, .baseCardId = missing}); };
    EXPECT_TRUE(byKind().empty());
    // The empty search itself makes the server put one up, shortly afterwards.
    pass(10);
    EXPECT_EQ(byKind().size(), 1);

    // One that nobody has bid for yet, and that stays open.
    const auto wanted = std::ranges::find_if(strongest, [](const AuctionItem& item) {
        return item.bidCount == 0 && item.bidPrice < 100'000 && item.remainingTime() > hour;
    });
    ASSERT_NE(wanted, strongest.end());
    EXPECT_FALSE(find({.by = AuctionSearch::By::Card, .baseCardId = wanted->baseId}).empty());

    const std::int64_t gold = mainPlayer.gold;
    int timesOutbid = 0;
    for (; lot(wanted->id).status == Lot::Status::Open && timesOutbid < 5; ++timesOutbid) {
        AuctionItem::fromRecord(Json::from(lot(wanted->id)))->bid({}, {});
        game.advance(100);
        // Each round is measured from the same gold, since being outbid returns the whole bid.
        EXPECT_EQ(mainPlayer.gold, gold - lot(wanted->id).price);
        pass(2 * minute + 10);
        if (lot(wanted->id).bidderId != mainPlayer.id) {
            EXPECT_EQ(mainPlayer.gold, gold);
        }
    }
    // The count goes up in the winning round too, so 2 means outbid once, then won.
    EXPECT_TRUE(timesOutbid == 2 || timesOutbid == 3) << timesOutbid;
    EXPECT_TRUE(mainPlayer.card(lot(wanted->id).cardId));
    expectInStep();
}
