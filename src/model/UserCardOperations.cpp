/*
 * Sends a card's operations to the server and, once a reply comes, brings the player's balances
 * and cards into line with it. Costs and powers are reckoned here by the rules, without a request.
 * The reply handlers keep ids instead of pointers to cards and look each card up anew, since it
 * may be gone by then. The player's data is changed before the success callback runs, so that the
 * callback sees the new state. The two ways to evolve share one request and differ only in what
 * follows it.
 */
#include "model/UserCard.h"

#include "core/Checks.h"
#include "core/Constants.h"
#include "core/Endpoints.h"
#include "core/ErrorCode.h"
#include "core/Network.h"
#include "data/GameData.h"
#include "model/AchievementManager.h"
#include "model/Card.h"
#include "model/Player.h"
#include "rules/Auctions.h"
#include "rules/CardPrices.h"

namespace {

// Ids that the player does not hold are skipped, so the result can be shorter than the list, or
// empty. Boosts are left out of the powers.
std::vector<CardWithPower> withPowers(const std::vector<int>& ids)
{
    std::vector<CardWithPower> cards;
    for (const int id : ids)
        if (const UserCard* card = mainPlayer.card(id))
            cards.push_back({card->base(), card->unboostedPower()});
    return cards;
}

// Takes the "card" of an enhancement's reply, as far as it was sent.
void takeEnhanced(int cardId, const Json& record)
{
    // The card's present values are the fallbacks, so a field that was not sent changes nothing. A
    // card that has gone in the meantime is passed over.
    if (UserCard* card = mainPlayer.card(cardId)) {
        card->setPower(record["power"].int64(card->unboostedPower()));
        card->setLastUsageDate(record["last_used_at"].int64(card->lastUsageDate));
    }
}

// The server makes one new card of the given ones.
void evolve(const std::vector<int>& ids, UserCard::OnEvolved onSuccess, FailureCallback onFailure)
{
    // Captured by value, which copies the vector behind the reference too: the callers pass
    // temporary lists, and the reply may come after those are gone.
    const auto take = [=](const Json& data) {
        auto evolved = UserCard::fromRecord(data["card"]);
        // This comes before any change, so that a card that cannot be read leaves the gold and the
        // old cards as they were.
        if (!evolved)
            return callIfSet(onFailure, incompleteReply());
        data["gold"].into(mainPlayer.gold);
        data["hero_max_rarity"].into(mainPlayer.heroMaxRarity);
        for (const int id : ids)
            mainPlayer.removeCard(id);
        // What addCard gives back replaces the parsed card, so onSuccess gets the result of adding
        // it and not the bare record.
        evolved = mainPlayer.addCard(*evolved);
        AchievementManager.checkColletionAchievements();
        AchievementManager.cardEvolved();
        AchievementManager.checkSecretAchievements();
        callIfSet(onSuccess, *evolved);
    };
    // The ids travel as JSON text inside one string, not as a nested array.
    network.request({.path = API_EvolveCard,
                     .body = {{"sacrifices", Json::from(ids).dump()}},
                     .onFailure = onFailure,
                     .onReply = take,
                     .required = {"gold", "card"}});
}

} // namespace

// Success has two roads: the server cools the card, or it says that the card is cool already. In
// the second case the caller's wish is fulfilled too, so the failure is turned into success, and
// gold and the day's count stay untouched.
void UserCard::cooldownCard(Action onSuccess, FailureCallback onFailure) const
{
    const auto makeReady = [cardId = id, onSuccess] {
        if (UserCard* card = mainPlayer.card(cardId))
            card->setLastUsageDate(0);
        callIfSet(onSuccess);
    };
    const auto take = [=](const Json& data) {
        data["gold"].into(mainPlayer.gold);
        data["cooldowns_bought_today"].into(mainPlayer.cooldownsBoughtToday);
        makeReady();
    };
    const auto fail = [=](const Failure& failure) {
        if (failure.code == ErrorCode::CardAlreadyCool)
            makeReady();
        else
            callIfSet(onFailure, failure);
    };
    network.request({.path = API_CooloffCard,
                     .body = {{"card_id", id}},
                     .onFailure = fail,
                     .onReply = take,
                     .required = {"gold", "cooldowns_bought_today"}});
}

// Only the sacrifices enter the price; the card to be enhanced does not. Its base does count for
// the power below.
double UserCard::enhancementCostWithCards(const std::vector<int>& sacrifices) const
{
    return CardPrices::enhancement(Constants, withPowers(sacrifices));
}

std::int64_t UserCard::enhancementPowerWithCards(const std::vector<int>& sacrifices) const
{
    return CardPowers::enhancement(Constants, base(), withPowers(sacrifices));
}

void UserCard::enhanceWithCards(const std::vector<int>& sacrifices, Action onSuccess, FailureCallback onFailure) const
{
    // The card's id is kept under another name because the loop below uses `id` for the
    // sacrifices.
    const auto take = [cardId = id, sacrifices, onSuccess](const Json& data) {
        data["gold"].into(mainPlayer.gold);
        data["hero_max_rarity"].into(mainPlayer.heroMaxRarity);
        takeEnhanced(cardId, data["card"]);
        for (const int id : sacrifices)
            mainPlayer.removeCard(id);
        // Each sacrifice counts as one enhancement: three cards given at once count as three,
        // while a payment in nectar counts as one.
        AchievementManager.cardEnhanced(int(sacrifices.size()));
        callIfSet(onSuccess);
    };
    network.request({.path = API_EnhanceCard,
                     .body = {{"card_id", id}, {"sacrifices", Json::from(sacrifices).dump()}},
                     .onFailure = onFailure,
                     .onReply = take,
                     .required = {"gold", "card"}});
}

// Here the card's own base and unboosted power set the price, along with the player's current
// nectar price, so the result holds only until one of these changes.
std::int64_t UserCard::getEnhancementCostWithNectar() const
{
    return CardPrices::enhancementInNectar(Constants, {base(), unboostedPower()}, mainPlayer.nectarPrice);
}

void UserCard::enhanceWithNectar(Action onSuccess, FailureCallback onFailure) const
{
    const auto take = [cardId = id, onSuccess](const Json& data) {
        data["nectar"].into(mainPlayer.nectar);
        takeEnhanced(cardId, data["card"]);
        AchievementManager.cardEnhanced(1);
        callIfSet(onSuccess);
    };
    network.request({.path = API_EnhanceCardWithNectar,
                     .body = {{"card_id", id}},
                     .onFailure = onFailure,
                     .onReply = take,
                     .required = {"card"}});
}

// Null if the id is unknown, so callers must check the result before they use it.
const BaseCard* UserCard::getNextCardForbaseId(int baseId)
{
    const BaseCard* kind = Card.baseCardWithId(baseId);
    return kind ? Card.evolvesTo(*kind) : nullptr;
}

// Powers are taken only for the ids in `merged`. This card lends its base but is not added to
// them, unlike in evolutionPowerWithCard, which puts it first by itself.
std::int64_t UserCard::evolutionCostWithCard(const std::vector<int>& merged) const
{
    return CardPrices::evolution(Constants, Card.catalogue(), base(), withPowers(merged));
}

// Without another card the power is reckoned from this one alone, as for a hero. The rules are
// given the next kind, not the present one, and a card without a next kind gives 0.
std::int64_t UserCard::evolutionPowerWithCard(const UserCard* other) const
{
    std::vector<CardWithPower> merged{{base(), unboostedPower()}};
    if (other)
        merged.push_back({other->base(), other->unboostedPower()});
    const BaseCard* next = getNextCardForbaseId(baseId);
    return next ? CardPowers::evolution(Constants, *next, merged) : 0;
}

void UserCard::evolveWithCard(const UserCard& other, OnEvolved onSuccess, FailureCallback onFailure) const
{
    checkAssert(other.baseId == baseId, "evolveWithCard, Both cards need to have the same baseId to be evolvable",
                "UserCard");
    evolve({id, other.id}, onSuccess, onFailure);
}

void UserCard::evolveHeroCard(OnEvolved onSuccess, FailureCallback onFailure) const
{
    // Runs after evolve has added the new card, so cardId refers to a card that was just taken in.
    // The row is replaced as a whole: whatever is not named here starts from its default.
    const auto enthrone = [onSuccess](const UserCard& hero) {
        mainPlayer.heroSet[hero.baseId] = {.id = hero.baseId, .cardId = hero.id};
        mainPlayer.activeHeroID = hero.baseId;
        callIfSet(onSuccess, hero);
    };
    evolve({id}, enthrone, onFailure);
}

void UserCard::addPotionToCard(std::optional<int> amount, Action onSuccess, FailureCallback onFailure) const
{
    // The hero is named by baseId, not by the card's id. Without an amount the key is left out
    // altogether, which is not the same as sending 0.
    Json body{{"hero_id", baseId}};
    if (amount)
        body.set("potion", *amount);
    const auto take = [heroId = baseId, onSuccess](const Json& data) {
        data["nectar"].into(mainPlayer.nectar);
        data["player_potion"].into(mainPlayer.potionAmount);
        data["gold"].into(mainPlayer.gold);
        if (Hero* hero = findRow(mainPlayer.heroSet, heroId))
            data["hero_potion"].into(hero->potion);
        callIfSet(onSuccess);
    };
    network.request({.path = API_Card_AddPotion, .body = body, .onFailure = onFailure, .onReply = take});
}

// One id serves both lookups, because heroes are stored under their baseId. If either is missing,
// the attributes are empty.
HeroAttributes UserCard::getGainedAttributesByItems(int heroId)
{
    const Hero* hero = findRow(mainPlayer.heroSet, heroId);
    const BaseCard* kind = Card.baseCardWithId(heroId);
    return hero && kind ? Heroes::gainedByItems(Constants, *kind, hero->items, gameData.baseHeroItems())
                        : HeroAttributes{};
}

std::int64_t UserCard::auctionPriceForCard() const
{
    return Auctions::auctionPriceForCard(Constants, unboostedPower());
}

// The card stays in the player's collection and is only marked as in use. Nothing is read from the
// reply.
void UserCard::auctionCard(Action onSuccess, FailureCallback onFailure) const
{
    const auto take = [onSuccess, cardId = id](const Json&) {
        if (UserCard* card = mainPlayer.card(cardId))
            card->cardUsedForBuilding = true;
        callIfSet(onSuccess);
    };
    network.request({.path = API_AuctionCreate, .body = {{"card_id", id}}, .onFailure = onFailure, .onReply = take});
}
