/*
 * Sends shop requests straight to the server, without the game's screens, and checks prices, card
 * strength, limits and what comes back each week. The fixture owns a world with its own clock and
 * one player who is loaded at the start. Tests change the account directly to set up a case, buy
 * through the endpoints, and read the account or a fresh load to see what was charged and given.
 */
#include "ScriptedPlayer.h"
#include "TestGame.h"
#include "features/payments/PaymentEndpoints.h"
#include "features/shop/ShopEndpoints.h"
#include "rules/Packs.h"
#include "server/Catalogue.h"

#include <gtest/gtest.h>

using namespace standin;

namespace {

// The world comes before the player, who needs its server. The first load is kept for its restore
// key, by which later loads find the same account.
struct ShopServer : testing::Test {
    ShopServer() { loaded = player.load(); }

    // The refusal's code, or 0.
    int refusal(const char* path, const Json& body = Json::object())
    {
        return player.post(path, body)["data"]["code"].integer();
    }
    // Without a base_card_id the request only asks which heroes are offered, and buyHero names one
    // to buy him. The result is null when no hero is left.
    Json heroOffer() { return player.post(API_BuyCardPack, {{"type", 32}})["data"]["base_card_id_set"]; }
    int buyHero(const Json& baseId) { return refusal(API_BuyCardPack, {{"type", 32}, {"base_card_id", baseId}}); }
    int buyBoost(int id) { return refusal(API_Buy_Boost_Pack, {{"type", id}, {"with_nectar", true}}); }
    Json loadAfter(Seconds time)
    {
        // The world counts in milliseconds, and the time given is in seconds.
        world.milliseconds += time * 1000.0;
        return player.load(loaded["restore_key"].text());
    }

    TestWorld world;
    ScriptedPlayer player{world.server};
    Json loaded;
};

} // namespace

TEST_F(ShopServer, EachPackGivesAsMuchMoreForTheMoneyAsItsBadgeSays)
{
    struct Offer {
        double amount, price, bonus;
    };
    std::map<std::string, std::vector<Offer>> lists;
    const Json list = player.post(API_GetProductList)["data"];
    for (const Json& entry : list.items())
        for (const std::string currency : {"gold", "nectar"})
            for (const auto& [store, price] : entry["price"].members())
                if (entry[currency + "_amount"].number() > 0 && !entry.has("avatar_payment_available"))
                    lists[currency + " in store " + store].push_back({entry[currency + "_amount"].number(),
                                                                      price.number(),
                                                                      entry[currency + "_to_price_ratio"].number()});
    ASSERT_GE(lists.size(), 4U);
    for (auto& [name, offers] : lists) {
        std::ranges::sort(offers, {}, &Offer::amount);
        EXPECT_TRUE(std::ranges::is_sorted(offers, {}, &Offer::bonus)) << name;
        // The bonus is measured against the smallest pack. If that gave 100 for 10 and another
        // gave 600 for 50, then 600 / 50 * 10 / 100 = 1.2, so the badge would have to say 0.2. One
        // percent is allowed for rounding.
        for (const Offer& offer : offers)
            EXPECT_NEAR(offer.amount / offer.price * offers[0].price / offers[0].amount, 1 + offer.bonus,
                        0.01 * (1 + offer.bonus))
                << name << ", " << offer.amount;
    }
}

TEST_F(ShopServer, DearerPacksHoldStrongerCards)
{
    double weaker = 0;
    // The packs are listed by rising strength, and each one's mean must beat that of the pack
    // before it.
    for (const int packId : {1, 2, 3, 4, 6, 7, 8, 16}) {
        constexpr int packs = 20;
        const auto price = std::int64_t(shopItemTable().at(packId).priceNumber);
        player.changeAccount([price](Call&, Account& account) {
            // Gold for exactly twenty packs makes the next one fail. Clearing the cards makes room
            // and keeps earlier packs out of the mean.
            account.gold = packs * price;
            account.cards.clear();
        });
        for (int bought = 0; bought < packs; ++bought)
            ASSERT_EQ(refusal(API_BuyCardPack, {{"type", packId}}), 0);
        EXPECT_EQ(refusal(API_BuyCardPack, {{"type", packId}}), ErrorCode::NotEnoughGold);

        const Account account = player.account();
        ASSERT_EQ(std::ssize(account.cards), packs * Packs::numberOfCardInCardPack(packId));
        double mean = 0;
        for (const auto& [id, card] : account.cards)
            mean += double(card.power) / double(account.cards.size());
        // The exchange hands over the previous mean and stores this one for the next round.
        EXPECT_GT(mean, std::exchange(weaker, mean)) << packId;
    }
}

TEST_F(ShopServer, SellsOnlyPacksAndOnlyWhileThereIsRoom)
{
    player.changeAccount([](Call&, Account& account) { account.gold = 1'000'000; });
    for (const int type : {0, 10, 18, 999})
        EXPECT_EQ(refusal(API_BuyCardPack, {{"type", type}}), ErrorCode::NotForSale);
    for (int bought = 0; bought < 9; ++bought)
        EXPECT_EQ(refusal(API_BuyCardPack, {{"type", 5}}), 0);
    EXPECT_EQ(refusal(API_BuyCardPack, {{"type", 5}}), ErrorCode::NoRoomForCards);
    // Nine packs at 15,000 were paid for. The tenth, for which there was no room, cost nothing.
    EXPECT_EQ(player.account().gold, 1'000'000 - 9 * 15'000);
}

TEST_F(ShopServer, SellsEachHeroOnceAndDearerEachTime)
{
    const Json first = heroOffer()[0];
    // Neither an ordinary card nor an id beside an offered one may be bought as a hero.
    EXPECT_EQ(buyHero(catalogue().baseCards.begin()->first), ErrorCode::HeroNotFound);
    EXPECT_EQ(buyHero(first.integer() + 1), ErrorCode::HeroNotFound);
    EXPECT_EQ(buyHero(first), 0);
    // Without enough nectar, the offer itself is already refused.
    EXPECT_EQ(refusal(API_BuyCardPack, {{"type", 32}}), ErrorCode::NotEnoughNectar);

    // He is still that hero at his next level.
    player.changeAccount([&first](Call& call, Account& account) {
        account.removeCard(account.heroes.at(first.integer()).cardId);
        account.giveCard(call, *catalogue().evolvesTo(catalogue().baseCards.at(first.integer())));
        account.nectar = 1000;
    });
    EXPECT_EQ(buyHero(first), ErrorCode::HeroNotFound);
    // From 1000 the nectar falls by 150, 200 and 250, so each further hero costs 50 more.
    for (const int left : {850, 650, 400}) {
        EXPECT_EQ(buyHero(heroOffer()[0]), 0);
        EXPECT_EQ(player.account().nectar, left);
    }
    EXPECT_TRUE(heroOffer().isNull());
}

TEST_F(ShopServer, ReplacesARunningBoostOnlyByAStrongerOne)
{
    EXPECT_EQ(buyBoost(18), ErrorCode::LevelTooLow);
    player.changeAccount([](Call&, Account& account) {
        account.level = 12;
        account.nectar = 2400;
    });
    EXPECT_EQ(buyBoost(1), ErrorCode::NotForSale);
    EXPECT_EQ(buyBoost(21), ErrorCode::NotEnoughNectar);
    // 19 is sold, but neither the weaker 18 nor 19 again may replace it. 22 is of the other kind
    // and runs beside it, and 20 is stronger than 19.
    const std::pair<int, bool> tries[] = {{19, true}, {18, false}, {19, false}, {22, true}, {20, true}};
    for (const auto& [boostId, isSold] : tries)
        EXPECT_EQ(buyBoost(boostId) == 0, isSold) << boostId;
    const Json later = loadAfter(60);
    // Just the three boosts that were sold were paid for, which leaves 300 of the 2400.
    EXPECT_EQ(std::tuple(later["xpboost_id"].integer(), later["pwboost_id"].integer(), later["nectar"].integer()),
              std::tuple(20, 22, 300));
    // After a day the boosts have run out, so even the weakest can be bought again.
    loadAfter(day);
    EXPECT_EQ(buyBoost(18), 0);
}

TEST_F(ShopServer, RenewsTheSlotAndTheSaleEveryWeek)
{
    Json lastSale;
    std::set<int> avatars;
    for (int week = 0; week < 3; ++week) {
        const Json monday = loadAfter(0);
        const Json sale = monday["sale_info"][0];
        // Compares with last week's sale and stores this one in the same step. In the first round
        // there is no earlier sale to match.
        EXPECT_NE(sale[2], std::exchange(lastSale, sale)[2]);
        EXPECT_EQ(monday["avatar_slots"], 1);
        const Json reply = player.post(API_Buy_Avatar_Pack);
        for (const Json& id : reply["data"]["avatars"].items())
            EXPECT_TRUE(avatars.insert(id.integer()).second);

        const Json saturday = loadAfter(5 * day);
        EXPECT_EQ(saturday["avatar_slots"], 0);
        EXPECT_EQ(refusal(API_Buy_Avatar_Pack), ErrorCode::AlreadyCollected);
        EXPECT_EQ(saturday["sale_info"][0], sale);
        EXPECT_TRUE(sale[0].int64() <= world.now() && world.now() < sale[1].int64());
        // Together with the five days above this makes a full week, so the next round begins with
        // a new slot and sale.
        loadAfter(2 * day);
    }
    EXPECT_EQ(avatars.size(), 9u);
}
