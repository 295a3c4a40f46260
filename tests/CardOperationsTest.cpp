/*
 * Runs the card operations of the client against the server and compares what the player was
 * shown, what the reply left behind and what the server holds. Small builders turn a card and its
 * arguments into an Operation, which succeeds or refusalOf then carries out. Expected costs and
 * powers come from the client's own previews, taken before the operation. expectInStep then loads
 * the game afresh and looks for differences. The last tests cover refusals and spoiled replies,
 * after which holdings must be as before.
 */
#include "Outcome.h"
#include "OwnedCards.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "rules/CardPrices.h"
#include "server/Account.h"

namespace {

using standin::Account;
using standin::Call;
using standin::Fault;
using Ids = std::vector<int>;
using Operation = std::function<void(Action, FailureCallback)>;

// The sample player, under a power boost of a tenth.
struct CardOperations : testing::Test {
    TestGame game{{.player = TestGame::Who::Rich}};

    CardOperations()
    {
        change([](Call& call, Account& account) { account.powerBoost = Boost{.id = 23, .creationTime = call.now}; });
    }

    // Works on the server's account and then loads, so that both sides start level. A test that
    // needs a card from before the change keeps a copy or its id.
    void change(const std::function<void(Call&, Account&)>& work)
    {
        game.changeAccount(work);
        game.load();
    }

    // All that the operations touch.
    static Json holdings()
    {
        Json all{{"gold", mainPlayer.gold},
                 {"nectar", mainPlayer.nectar},
                 {"potion", mainPlayer.potionAmount},
                 {"coolOffs", mainPlayer.cooldownsBoughtToday},
                 {"cards", Json::from(mainPlayer.cards)},
                 {"heroes", Json::from(mainPlayer.heroSet)},
                 {"activeHero", mainPlayer.activeHeroID},
                 {"heroMaxRarity", mainPlayer.heroMaxRarity},
                 {"miners", Json::from(mainPlayer.goldBuilding->assignedCards)}};
        for (const auto& [id, card] : mainPlayer.cards)
            all.set(concat("isUsed", id), card.cardUsedForBuilding);
        // -1 stands for an item with no hero set, which differs from the 0 that an item has after
        // its hero evolved.
        for (const auto& [id, item] : mainPlayer.heroItems)
            all.set(concat("wearer", id), item.assignedHeroID.value_or(-1));
        return all;
    }

    // The replies have left the client where a fresh load would put it.
    void expectInStep()
    {
        // The load puts the server's state in place of what the client worked out from the
        // replies, so a difference means that one side took a step the other did not. Check the
        // effects of a reply before calling this, as the load would cover them up.
        const std::string before = holdings().dump();
        game.load();
        EXPECT_EQ(before, holdings().dump());
    }

    // 0 for a failure without a code, nothing for a success.
    std::optional<int> refusalOf(const Operation& operation)
    {
        const auto failure = failureOf(game, operation);
        return failure ? std::optional(failure->code.value_or(0)) : std::nullopt;
    }
};

// The builders from here on keep their cards by copy, so an operation can be made before a load
// and run after it, and can even name a card the player does not own. What it changes shows in
// mainPlayer, not in the copy.
Operation coolingOff(UserCard card)
{
    return [=](Action ok, FailureCallback fail) { card.cooldownCard(ok, fail); };
}

Operation enhancing(UserCard card, Ids sacrifices)
{
    return [=](Action ok, FailureCallback fail) { card.enhanceWithCards(sacrifices, ok, fail); };
}

Operation nectarifying(UserCard card)
{
    return [=](Action ok, FailureCallback fail) { card.enhanceWithNectar(ok, fail); };
}

// The evolved card passed to the callback is ignored; the tests look it up by fruit and level
// instead.
Operation merging(UserCard card, UserCard other)
{
    return [=](Action ok, FailureCallback fail) {
        card.evolveWithCard(
            other, [=](auto&) { ok(); }, fail);
    };
}

Operation evolvingHero(UserCard card)
{
    return [=](Action ok, FailureCallback fail) { card.evolveHeroCard([=](auto&) { ok(); }, fail); };
}

// Without an amount the hero is filled up to its limit, and the missing potion is paid for in
// nectar.
Operation pouring(UserCard card, std::optional<int> amount)
{
    return [=](Action ok, FailureCallback fail) { card.addPotionToCard(amount, ok, fail); };
}

Operation mining(Ids ids)
{
    // The building is looked up when the operation runs, not when it is made, so it belongs to the
    // player as last loaded.
    return [=](Action ok, FailureCallback fail) { mainPlayer.goldBuilding->assignCards(ids, ok, fail); };
}

} // namespace

TEST_F(CardOperations, CoolOffCostsWhatIsShownAndIsCountedForTheDay)
{
    // With four already counted, the first card below is the fifth of the day and the other three
    // come after the price has risen at five.
    change([](Call& call, Account& account) { account.coolOffs = {.lastAt = call.now, .count = 4}; });
    for (const auto& [fruit, level] : {std::pair("Orange", 5), {"Fig", 6}, {"MushroomE", 2}, {"Star", 2}}) {
        // The cost depends on the time left to rest, so that is refreshed before the cost is read.
        UserCard::updateCooldownForAllCards();
        const UserCard& card = ownedCard(fruit, level);
        const std::int64_t left = mainPlayer.gold - card.cooldownCost();
        // A card at no cost would pass the next checks without proving anything about the price.
        ASSERT_LT(left, mainPlayer.gold);
        EXPECT_TRUE(succeeds(game, coolingOff(card)));
        EXPECT_EQ(mainPlayer.gold, left) << fruit;
        EXPECT_FALSE(card.isUnavailable());
    }
    EXPECT_EQ(mainPlayer.cooldownsBoughtToday, 8);
    expectInStep();
    game.skip(24 * 3600);
    game.load();
    EXPECT_EQ(mainPlayer.cooldownsBoughtToday, 0);
}

TEST_F(CardOperations, ACardThatHasRestedMeanwhileCoolsOffForNothing)
{
    UserCard& card = ownedCard("Apple", 4);
    // Sets the date on the client alone. The comparison at the end then shows that the client
    // charged itself nothing that the server did not.
    card.setLastUsageDate(platform.wallClock());
    EXPECT_TRUE(succeeds(game, coolingOff(card)));
    EXPECT_FALSE(card.isUnavailable());
    expectInStep();
}

TEST_F(CardOperations, EnhancingGivesWhatIsShownAndLeavesNoTraceOfASacrificedHero)
{
    change([](Call&, Account& account) { account.gold = 100'000'000; });
    const UserCard& card = ownedCard("CherryE", 1);
    // The second sacrifice is the active hero, so the operation also has to reset activeHeroID to
    // 0.
    const Ids sacrifices{ownedCard("Lemon", 2).id, ownedCard("Xakhmi", 8).id};
    ASSERT_EQ(mainPlayer.activeHeroID, kindOf("Xakhmi", 8).id);
    // Power and gold are worked out beforehand, because card is a reference and changes with the
    // operation.
    const std::int64_t power = card.unboostedPower() + card.enhancementPowerWithCards(sacrifices);
    const std::int64_t gold = mainPlayer.gold - std::int64_t(card.enhancementCostWithCards(sacrifices));

    EXPECT_EQ(refusalOf(enhancing(card, sacrifices)), std::nullopt);
    EXPECT_EQ(card.powerBeforeBoost, power);
    // A tenth more, rounded up in whole numbers: a power of 1001 gives (11011 + 9) / 10 = 1102.
    EXPECT_EQ(card.power, (power * 11 + 9) / 10);
    EXPECT_EQ(mainPlayer.gold, gold);
    EXPECT_EQ(mainPlayer.activeHeroID, 0);
    expectInStep();
}

TEST_F(CardOperations, ASacrificeLeavesTheBuildingItWorkedIn)
{
    const int miner = ownedCard("Corn", 4).id;
    // The server refuses to sacrifice a card at work, as the table of refusals below shows, so the
    // reply is supplied here. It says nothing of the building: the client has to take the miner
    // out by itself. The 1000 in it is the power before the boost, hence 1100 at the end.
    game.answer(API_EnhanceCard, Json{{"gold", 1}, {"card", {{"power", 1000}}}});
    EXPECT_TRUE(succeeds(game, enhancing(ownedCard("Banana", 4), {miner})));
    EXPECT_EQ(mainPlayer.goldBuilding->assignedCards, Ids{ownedCard("Carrot", 5).id});
    EXPECT_EQ(ownedCard("Banana", 4).power, 1100);
}

TEST_F(CardOperations, NectarRaisesAMonsterToItsLimit)
{
    change([](Call&, Account& account) { account.nectar = 1'000'000; });
    const UserCard& card = ownedCard("CherryE", 1);
    // Has to be read first, since the operation raises the card behind the reference and so
    // changes what is left to buy.
    const std::int64_t nectar = mainPlayer.nectar - card.getEnhancementCostWithNectar();
    EXPECT_TRUE(succeeds(game, nectarifying(card)));
    EXPECT_EQ(card.unboostedPower(), card.base().powerLimit);
    EXPECT_EQ(mainPlayer.nectar, nectar);
    EXPECT_EQ(refusalOf(nectarifying(card)), ErrorCode::CardAtPowerLimit);
    expectInStep();
}

TEST_F(CardOperations, TwinsEvolveIntoWhatIsShown)
{
    // Copies, because the merge takes both cards from the player while their ids and the expected
    // power are still needed afterwards.
    const UserCard first = ownedCard("Lemon", 2);
    const UserCard second = ownedCard("Lemon", 2, 1);
    const std::int64_t gold = mainPlayer.gold - first.evolutionCostWithCard({first.id, second.id});
    EXPECT_TRUE(succeeds(game, merging(first, second)));
    EXPECT_EQ(ownedCard("Lemon", 3).powerBeforeBoost, first.evolutionPowerWithCard(&second));
    EXPECT_EQ(mainPlayer.gold, gold);
    EXPECT_FALSE(mainPlayer.haveCardWithId(first.baseId));
    expectInStep();
}

TEST_F(CardOperations, AHeroIsFilledWithPotionAndEvolvesWithoutItsItems)
{
    const UserCard hero = ownedCard("Xebelus", 5);
    const int limit = hero.base().potion_limit;
    const HeroAttributes gained = UserCard::getGainedAttributesByItems(hero.baseId);
    // The hero has to wear something at the outset, or the check that item 1 is free at the end
    // would prove little.
    EXPECT_GT(gained.powerValue + gained.wisdomValue + gained.blessingValue, 0);

    const std::int64_t stock = mainPlayer.potionAmount;
    EXPECT_TRUE(succeeds(game, pouring(hero, 10)));
    EXPECT_EQ(mainPlayer.potionAmount, stock - 10);
    EXPECT_EQ(refusalOf(evolvingHero(hero)), ErrorCode::HeroLacksPotion);
    // The ten potions poured in before count, so nectar pays for limit - 10.
    const std::int64_t nectar = mainPlayer.nectar - CardPrices::potionInNectar(Constants, limit - 10);
    EXPECT_TRUE(succeeds(game, pouring(hero, {})));
    EXPECT_EQ(mainPlayer.nectar, nectar);
    EXPECT_EQ(mainPlayer.heroSet.at(hero.baseId).potion, limit);
    EXPECT_EQ(refusalOf(pouring(hero, 1)), ErrorCode::NoRoomForPotion);

    EXPECT_TRUE(succeeds(game, evolvingHero(hero)));
    const UserCard& evolved = ownedCard("Xebelus", 6);
    // Xakhmi was the active hero until now; evolving another hero makes the new one active.
    EXPECT_EQ(mainPlayer.activeHeroID, evolved.baseId);
    EXPECT_EQ(evolved.unboostedPower(), hero.evolutionPowerWithCard());
    EXPECT_EQ(mainPlayer.heroItems.at(1).assignedHeroID, 0);
    expectInStep();
}

TEST_F(CardOperations, NewWorkersTakeThePlaceOfTheOldWhoThenRest)
{
    const UserCard& leaving = ownedCard("Corn", 4);
    // Carrot already works in the building and stays, so Corn is the one that leaves and has to
    // rest.
    const Ids workers{ownedCard("Xakhmi", 8).id, ownedCard("Carrot", 5).id};
    EXPECT_TRUE(succeeds(game, mining(workers)));
    EXPECT_TRUE(leaving.isUnavailable());
    // Looks at the server's account without loading, so the benefit on the client's side still
    // comes from the reply to the operation.
    game.changeAccount([](Call& call, Account& account) {
        EXPECT_EQ(account.benefitOfWorkers(call, BuildingType::gold),
                  mainPlayer.goldBuilding->benefitFromAssignedCards());
    });
    expectInStep();

    // An empty list is allowed and clears the building.
    EXPECT_TRUE(succeeds(game, mining({})));
    expectInStep();
}

TEST_F(CardOperations, TheServerRefusesWhatIsNotAllowedAndNothingChanges)
{
    const UserCard lemon = ownedCard("Lemon", 2);
    const UserCard twin = ownedCard("Lemon", 2, 1);
    const UserCard monster = ownedCard("CherryE", 1);
    const UserCard hero = ownedCard("Xebelus", 5);
    // To the client this Peach looks like a second Lemon. The server goes by its own record of the
    // card and refuses the pair.
    UserCard forgery = ownedCard("Peach", 2);
    forgery.baseId = lemon.baseId;
    // With nothing to spend, the cases about missing gold and nectar need no sums. The others show
    // what is looked at before the price: the forged twin is refused as NotTwins, not for lack of
    // gold.
    change([](Call&, Account& account) { account.gold = account.nectar = 0; });
    const std::pair<Operation, int> cases[] = {
        {coolingOff(ownedCard("Fig", 6)), ErrorCode::NotEnoughGold},
        {coolingOff({.id = 9999}), ErrorCode::CardNotFound},
        {enhancing(monster, {lemon.id}), ErrorCode::NotEnoughGold},
        {enhancing(monster, {}), ErrorCode::NoCardChosen},
        {enhancing(monster, {monster.id}), ErrorCode::Inconsistency},
        {enhancing(monster, {lemon.id, lemon.id}), ErrorCode::Inconsistency},
        {enhancing(monster, {9999}), ErrorCode::CardNotFound},
        {enhancing(monster, {ownedCard("Corn", 4).id}), ErrorCode::CardInBuilding},
        {enhancing(monster, {hero.id, ownedCard("Xakhmi", 8).id, ownedCard("Zadovavo", 3).id}), ErrorCode::LastHero},
        {enhancing(lemon, {monster.id}), ErrorCode::CardAtPowerLimit},
        {nectarifying(monster), ErrorCode::NotEnoughNectar},
        {nectarifying(lemon), ErrorCode::Inconsistency},
        {merging(lemon, twin), ErrorCode::NotEnoughGold},
        {merging(lemon, forgery), ErrorCode::NotTwins},
        {merging(lemon, lemon), ErrorCode::NoCardChosen},
        {evolvingHero(lemon), ErrorCode::NotEnoughCards},
        {evolvingHero(ownedCard("Watermelon", 7)), ErrorCode::CardAtTopLevel},
        {pouring(hero, {}), ErrorCode::NotEnoughNectar},
        {pouring(hero, mainPlayer.potionAmount + 1), ErrorCode::NotEnoughPotion},
        {pouring(hero, -5), ErrorCode::BadAmount},
        {pouring(lemon, 1), ErrorCode::HeroNotFound},
    };
    const Json before = holdings();
    // An Operation cannot be printed, so a failure is reported by its index in the table.
    for (const auto& each : cases)
        EXPECT_EQ(refusalOf(each.first), each.second) << "case " << &each - cases;
    EXPECT_EQ(holdings(), before);
    expectInStep();
}

TEST_F(CardOperations, TheServerLeavesEveryPlayerADeck)
{
    const Ids kept{ownedCard("Lemon", 2).id, ownedCard("Lemon", 2, 1).id, ownedCard("CherryE", 1).id,
                   ownedCard("Apple", 4).id};
    // Four free cards stay, besides those at work. Sacrificing one leaves three, and merging two
    // into one leaves 4 - 2 + 1 = 3 as well. Both are refused, although the workers are still
    // there.
    change([&](Call&, Account& account) {
        std::erase_if(account.cards,
                      [&](auto& entry) { return !entry.second.workplace && !std::ranges::count(kept, entry.first); });
    });
    EXPECT_EQ(refusalOf(enhancing(ownedCard("CherryE", 1), {kept[0]})), ErrorCode::TooFewCardsLeft);
    EXPECT_EQ(refusalOf(merging(ownedCard("Lemon", 2), ownedCard("Lemon", 2, 1))), ErrorCode::TooFewCardsLeft);
}

TEST_F(CardOperations, ASpoiledReplyFailsAndChangesNothing)
{
    const UserCard lemon = ownedCard("Lemon", 2);
    const Operation evolving = merging(lemon, ownedCard("Lemon", 2, 1));
    // Several replies are right in part: they carry a gold or nectar of 1 but lack the card, or
    // name a kind of -1. The client has to check the whole reply before it takes over any of it,
    // or the player would be left with 1 gold and an unchanged card.
    const std::tuple<const char*, standin::Substitute, Operation> cases[] = {
        {API_CooloffCard, Json{{"gold", 1}}, coolingOff(ownedCard("Fig", 6))},
        {API_EnhanceCard, Json{{"gold", 1}}, enhancing(ownedCard("CherryE", 1), {lemon.id})},
        {API_EnhanceCardWithNectar, Json{{"nectar", 1}}, nectarifying(ownedCard("CherryE", 1))},
        {API_EvolveCard, Json{{"gold", 1}, {"card", {{"id", 900}, {"base_card_id", -1}}}}, evolving},
        {API_EvolveCard, Fault::NoConnection, evolving},
        {API_AssignCards, Fault::Garbage, mining({lemon.id})},
    };
    const Json before = holdings();
    for (const auto& [path, reply, operation] : cases) {
        game.answer(path, reply);
        EXPECT_FALSE(succeeds(game, operation)) << path;
        EXPECT_EQ(holdings(), before) << path;
    }
}
