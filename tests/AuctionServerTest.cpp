#include "base/Strings.h"
#include "core/Endpoints.h"
#include "server/Auction.h"
#include "server/Catalogue.h"
#include "server/Packs.h"
#include "tests/ScriptedPlayer.h"
#include "tests/TestGame.h"

#include <gtest/gtest.h>

// What the stand-in server makes of the auction.

using namespace standin;

namespace {

constexpr Seconds minute = 60;

struct Trader : ScriptedPlayer {
    explicit Trader(TestWorld& world) : ScriptedPlayer(world.server)
    {
        id = load()["id"].integer();
        changeAccount([](Call& call, Account& account) {
            account.level = call.tuning.UnlockLevel_Auction;
            account.gold = 100'000;
        });
    }

    // The strongest card that nobody would miss.
    int spareCard() const
    {
        for (const auto& [cardId, card] : account().cards)
            if (card.isFree())
                return cardId;
        return 0;
    }

    // The refusal's code, or 0.
    int codeOf(std::string_view path, const Json& body)
    {
        const Json reply = post(path, body);
        return reply["status"].boolean() ? 0 : reply["data"]["code"].integer();
    }

    int id = 0;
};

Json onLot(int id)
{
    return {{"auction_id", id}};
}

struct AuctionServer : testing::Test {
    TestWorld world;
    Trader seller{world}, buyer{world}, rival{world};

    int putUp(Trader& trader)
    {
        EXPECT_EQ(trader.codeOf(API_AuctionCreate, {{"card_id", trader.spareCard()}}), 0);
        return world.server.database().where<Lot>("owner_id", trader.id).back().id;
    }

    Lot lot(int id) { return world.server.database().find<Lot>(id).value(); }

    void wait(Seconds seconds)
    {
        world.milliseconds += seconds * 1000.0;
        world.server.tick();
    }

    // All gold, with what lies with open lots.
    std::int64_t allGold()
    {
        std::int64_t sum = 0;
        for (const Account& account : world.server.database().all<Account>())
            sum += account.gold;
        for (const Lot& open : world.server.database().where<Lot>("activity_status", 1))
            sum += open.bidderId ? open.price : 0;
        return sum;
    }

    // By id. None may be there twice.
    std::multiset<int> allCards()
    {
        std::multiset<int> ids;
        for (const Account& account : world.server.database().all<Account>())
            for (const auto& [id, card] : account.cards)
                ids.insert(id);
        return ids;
    }
};

} // namespace

TEST_F(AuctionServer, NothingIsEverLostOrDoubled)
{
    Random random(7);
    std::vector<Trader*> traders{&seller, &buyer, &rival};
    const std::int64_t gold = allGold();
    const std::multiset<int> cards = allCards();
    int sales = 0;
    for (int step = 0; step < 300; ++step) {
        Trader& trader = *random.pick(traders);
        const std::vector<Lot> lots = world.server.database().all<Lot>();
        const int any = lots.empty() ? 0 : random.pick(lots).id;
        switch (random.between(0, 9)) {
        case 0:
        case 1: trader.post(API_AuctionCreate, {{"card_id", trader.spareCard()}}); break;
        case 2: sales += trader.codeOf(API_AuctionSell, onLot(any)) == 0; break;
        case 3: wait(random.between(0, 8 * 3600)); break;
        case 4: trader.post(API_AuctionFollow, onLot(any)); break;
        default: trader.post(API_AuctionBid, onLot(any));
        }
        ASSERT_EQ(allGold(), gold) << step;
        ASSERT_EQ(allCards(), cards) << step;
    }
    EXPECT_GT(sales, 2);
}
