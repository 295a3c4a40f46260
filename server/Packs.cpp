/*
 * Sells card packs and boosts, and decides at random which cards a pack holds. The handlers
 * registered in addPacks check first, then take the payment and only then give, so a refusal costs
 * the player nothing. The giving sits in openCardPack and grantBoost, which charge nothing
 * themselves and so fit other ways of paying too. The hero pack takes its own path: it costs
 * nectar, needs two requests and gives a card the player chooses.
 */
#include "server/Packs.h"

#include "base/Strings.h"
#include "core/Tuning.h"
#include "features/shop/ShopEndpoints.h"
#include "rules/Amounts.h"
#include "rules/Packs.h"
#include "server/Auction.h"
#include "server/Catalogue.h"
#include "server/Prices.h"

namespace standin {

namespace {

constexpr std::size_t heroesOnOffer = 3;
// Boost ids from 22 up are power boosts, lower ones experience boosts. The account has a separate
// slot for each kind.
constexpr int firstPowerBoost = 22;
// That a card is a special one, at the levels that have such cards.
constexpr double specialChance = 0.1;

// Each card of a pack has that level, or with some luck the next.
struct Odds {
    int packId;
    int level;
    // Pack 4 has level 3 and luck 0.45: a card comes out at level 4 with that chance, otherwise at
    // level 3.
    double luck;
    FruitCategory category = FruitCategory::Regular;
};

constexpr Odds allOdds[] = {
    {1, 1, 0.15},
    {2, 2, 0.15},
    {3, 3, 0.1},
    {4, 3, 0.45},
    {ShopItemId::TwentyCardPack, 1, 0.7},
    {6, 4, 0.45},
    {7, 5, 0.45},
    {8, 6, 0.45},
    {ShopItemId::MonstersPack, 1, 0.05, FruitCategory::Monster},
    {ShopItemId::CrystalPack, 1, 0, FruitCategory::Crystal},
};

std::vector<const BaseCard*> kindsOf(FruitCategory category, int level)
{
    std::vector<const BaseCard*> kinds;
    for (const auto& [id, kind] : catalogue().baseCards)
        if (kind.rarity == level && catalogue().categoryOf(kind) == category)
            kinds.push_back(&kind);
    return kinds;
}

const BaseCard& draw(Random& random, const Odds& odds)
{
    // The bool counts as 0 or 1, so the level rises by one at most.
    const int level = odds.level + random.chance(odds.luck);
    std::vector<const BaseCard*> kinds;
    // Only a regular pack tries for a special card. Where the level has none, the list stays empty
    // and the next step falls back to the pack's own category.
    if (odds.category == FruitCategory::Regular && random.chance(specialChance))
        kinds = kindsOf(FruitCategory::Special, level);
    if (kinds.empty())
        kinds = kindsOf(odds.category, level);
    return *random.pick(kinds);
}

// Heroes that the player has at no level. The offer stays the same until he takes one.
std::vector<int> heroOffer(const Account& account)
{
    std::vector<int> offer;
    for (const BaseCard* kind : kindsOf(FruitCategory::Hero, 1)) {
        // Compared by fruit, not by card id, so a hero counts as owned at whatever level the
        // player has him.
        const auto isOwned = [kind](const auto& entry) { return entry.second.base().fruitId == kind->fruitId; };
        if (std::ranges::none_of(account.cards, isOwned))
            offer.push_back(kind->id);
    }
    // Seeded with the account's id instead of using call.random, so the same unowned heroes come
    // out in the same order on each request. buyHero relies on this when it checks the second
    // request against a freshly made offer.
    Random(account.id).shuffle(offer);
    // resize would fill a shorter list up with zeros, hence the minimum: with two heroes left the
    // offer has two ids, not three.
    offer.resize(std::min(offer.size(), heroesOnOffer));
    return offer;
}

// The first request only shows the offer. The second names one hero of it, and pays.
Answer buyHero(Call& call, Account& account, const BaseShopItem& pack)
{
    const std::vector<int> offer = heroOffer(account);
    const std::int64_t price = Packs::heroPrice(call.tuning, pack, int(account.heroes.size()));
    if (offer.empty())
        return Refusal{ErrorCode::AllHeroesOwned};
    // Tested before the offer is shown, so even the first request is refused without enough
    // nectar.
    if (account.nectar < price)
        return Refusal{ErrorCode::NotEnoughNectar};
    if (!call.body.has("base_card_id"))
        return {{"base_card_id_set", Json::from(offer)}};

    const int chosen = call.body["base_card_id"].integer();
    if (std::ranges::count(offer, chosen) == 0)
        return Refusal{ErrorCode::HeroNotFound};
    account.nectar -= price;
    const Json card = account.describe(account.giveCard(call, catalogue().baseCards.at(chosen)));
    return {{"cards", Json::Array{card}}, {"gold", account.gold}, {"nectar", account.nectar}};
}

Answer buyCardPack(Call& call, Account& account)
{
    const BaseShopItem* pack = findRow(shopItemTable(), call.body["type"].integer());
    if (!pack || pack->itemType != ShopItemType::CardPack)
        return Refusal{ErrorCode::NotForSale};
    // Comes before both kinds of payment, so a player without room pays nothing.
    if (!Packs::hasRoom(pack->id, cardsIfAllAreWon(call, account)))
        return Refusal{ErrorCode::NoRoomForCards};
    if (pack->id == ShopItemId::HeroPack)
        return buyHero(call, account, *pack);
    if (!account.payGold(wholeAmount(pack->priceNumber)))
        return Refusal{ErrorCode::NotEnoughGold};
    const Json cards = openCardPack(call, account, pack->id);
    return {{"cards", cards}, {"gold", account.gold}, {"nectar", account.nectar}};
}

bool isPowerBoost(int boostId)
{
    return boostId >= firstPowerBoost;
}

// The id of the running boost of the same kind, or 0. Within a kind, a higher id is stronger.
int runningBoost(const Call& call, const Account& account, int boostId)
{
    const bool isPower = isPowerBoost(boostId);
    const std::optional<Boost>& boost = isPower ? account.powerBoost : account.xpBoost;
    const Boost::Kind kind = isPower ? Boost::Kind::Power : Boost::Kind::Experience;
    return Boosts::multiplier(call.tuning, kind, boost, call.now) ? boost->id : 0;
}

// Only a stronger boost may take the place of one that runs: any other would be nectar thrown away.
Answer buyBoost(Call& call, Account& account)
{
    const int boostId = call.body["type"].integer();
    const auto price = boostPrice(call, account, boostId);
    if (!price)
        return Refusal{ErrorCode::NotForSale};
    if (account.level < call.tuning.UnlockLevel_Boosts)
        return Refusal{ErrorCode::LevelTooLow, {call.tuning.UnlockLevel_Boosts}};
    // With power boost 23 running, 22 and 23 are refused and 24 passes this test. With none of the
    // kind running the left side is 0, and a boost of the other kind does not count.
    if (runningBoost(call, account, boostId) >= boostId)
        return Refusal{ErrorCode::BoostRunning};
    if (!account.payNectar(*price))
        return Refusal{ErrorCode::NotEnoughNectar};

    Json prices = Json::object();
    for (const auto& [id, multiplier] : call.tuning.BOOST_MULTIPLIERS)
        prices.set(toText(id), Json::from(boostPrice(call, account, id)));
    Json reply{{"next_prices", prices}, {"gold", account.gold}, {"nectar", account.nectar}};
    grantBoost(call, account, boostId, reply);
    return reply;
}

} // namespace

Json openCardPack(Call& call, Account& account, int packId)
{
    Json records = Json::array();
    const Odds* odds = std::ranges::find(allOdds, packId, &Odds::packId);
    // Without a row the count is 0, so odds is not read while it points past the end.
    for (int left = odds == std::end(allOdds) ? 0 : Packs::numberOfCardInCardPack(packId); left > 0; --left)
        records.push(account.describe(account.giveCard(call, draw(call.random, *odds))));
    return records;
}

std::optional<std::int64_t> boostPrice(const Call& call, const Account& account, int boostId)
{
    const BaseShopItem* item = findRow(shopItemTable(), boostId);
    const auto price = call.tuning.getBoostPackPrice(item ? item->priceSize : 0, account.level, Prices::nectar);
    return price ? std::optional<std::int64_t>(std::llround(*price)) : std::nullopt;
}

void grantBoost(Call& call, Account& account, int boostId, Json& reply)
{
    // Giving 22 while 24 runs restarts 24 from now. The running boost has to be looked up before
    // the assignment below overwrites it.
    const Boost boost{.id = std::max(boostId, runningBoost(call, account, boostId)), .creationTime = call.now};
    if (isPowerBoost(boostId)) {
        // Runs while the account still holds the previous power boost, so it has to come before
        // the assignment.
        account.settleMine(call);
        account.powerBoost = boost;
    } else {
        account.xpBoost = boost;
    }
    reply.set("boost_id", boost.id).set(isPowerBoost(boostId) ? "pwboost_created_at" : "xpboost_created_at", call.now);
}

void addPacks(Routes& routes)
{
    routes.post(API_Buy_Boost_Pack, withAccount(buyBoost));
    routes.post(API_BuyCardPack, withAccount(buyCardPack));
}

} // namespace standin
