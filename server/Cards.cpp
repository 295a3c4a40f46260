/*
 * Answers the calls that cool a card off, strengthen it, evolve it or fill a hero with potion.
 * Each handler gets the player's account, checks the request, takes the payment, changes the card
 * or hero and replies with what the player has left. Enhancing and evolving use cards up before
 * their last checks, so they count on a refusal leaving none of the account's changes behind.
 */
#include "core/Endpoints.h"
#include "rules/Amounts.h"
#include "rules/CardPrices.h"
#include "server/Account.h"
#include "server/Catalogue.h"
#include "server/Prices.h"

// Cooling cards off and making them stronger.
namespace standin {

namespace {

// Takes the cards from the player, and gives what the rules ask of them.
std::vector<CardWithPower> useUp(Account& account, const std::vector<int>& ids)
{
    // Every id has to be that of a card the player still has, since the lookup isn't checked here;
    // callers run checkFree first. The power is read before the card goes, as prices and new
    // powers are worked out from it.
    std::vector<CardWithPower> cards;
    for (const int id : ids) {
        cards.push_back({account.card(id)->base(), account.card(id)->power});
        account.removeCard(id);
    }
    return cards;
}

Answer describeImproved(const Account& account, const OwnedCard& card)
{
    return {{"gold", account.gold},
            {"nectar", account.nectar},
            {"card", account.describe(card)},
            {"hero_max_rarity", account.heroMaxRarity()}};
}

Answer coolOff(Call& call, Account& account)
{
    OwnedCard* card = account.card(call.body["card_id"].integer());
    if (!card)
        return Refusal{ErrorCode::CardNotFound};
    const Seconds remaining = account.cooldownOf(call, *card);
    if (remaining == 0)
        return Refusal{ErrorCode::CardAlreadyCool};
    // How many he has bought today before this one, which the price depends on. For the third of a
    // day it is 2, and 3 is stored below.
    const int bought = account.coolOffs.today(call.now);
    if (!account.payGold(
            CardPrices::coolOff(call.tuning, card->base(), remaining, account.cooldownFactor(call), bought)))
        return Refusal{ErrorCode::NotEnoughGold};
    card->lastUsedAt = 0;
    account.coolOffs = {.lastAt = call.now, .count = bought + 1};
    return {{"gold", account.gold}, {"cooldowns_bought_today", account.coolOffs.count}};
}

Answer enhance(Call& call, Account& account)
{
    const int cardId = call.body["card_id"].integer();
    const auto ids = readIdList(call.body["sacrifices"]);
    // A card can't be its own sacrifice: useUp would remove it, and the lookup after that would
    // find nothing to strengthen.
    if (!ids || std::ranges::count(*ids, cardId) > 0)
        return Refusal{ErrorCode::Inconsistency};
    if (ids->empty())
        return Refusal{ErrorCode::NoCardChosen};
    for (const auto& refusal : {account.checkFree({cardId}), account.checkFree(*ids)})
        if (refusal)
            return *refusal;

    // Noted before the cards go, so that a player who had no hero to begin with isn't refused for
    // having none afterwards.
    const bool hadHero = !account.heroes.empty();
    const auto sacrifices = useUp(account, *ids);
    if (account.freeCardCount() < Account::deckSize)
        return Refusal{ErrorCode::TooFewCardsLeft};
    // The shop would give him the next for nothing.
    if (hadHero && account.heroes.empty())
        return Refusal{ErrorCode::LastHero};
    // Looked up only now, so that no reference to the card is held while others are removed.
    OwnedCard& card = *account.card(cardId);
    card.power += CardPowers::enhancement(call.tuning, card.base(), sacrifices);
    // Landing on the limit is fine, going past it isn't: with a limit of 100, a card at 90 may
    // gain 10, but a gain of 15 is refused rather than cut.
    if (card.power > card.base().powerLimit)
        return Refusal{ErrorCode::CardAtPowerLimit};
    if (!account.payGold(wholeAmount(CardPrices::enhancement(call.tuning, sacrifices))))
        return Refusal{ErrorCode::NotEnoughGold};
    return describeImproved(account, card);
}

// For monsters and heroes.
Answer enhanceWithNectar(Call& call, Account& account)
{
    const int cardId = call.body["card_id"].integer();
    if (const auto refusal = account.checkFree({cardId}))
        return *refusal;
    OwnedCard& card = *account.card(cardId);
    const BaseCard& kind = card.base();
    if (!kind.isHero && catalogue().categoryOf(kind) != FruitCategory::Monster)
        return Refusal{ErrorCode::Inconsistency};
    if (card.power >= kind.powerLimit)
        return Refusal{ErrorCode::CardAtPowerLimit};
    // The price depends on the power that the card has now, so it has to be paid before the power
    // is raised, which goes straight to the limit.
    if (!account.payNectar(CardPrices::enhancementInNectar(call.tuning, {kind, card.power}, Prices::nectar)))
        return Refusal{ErrorCode::NotEnoughNectar};
    card.power = kind.powerLimit;
    return describeImproved(account, card);
}

// A hero evolves alone, once it is full of potion. Any other card needs a twin.
std::optional<Refusal> checkCanEvolve(Account& account, const BaseCard& kind, const std::vector<int>& ids)
{
    const BaseCard* next = catalogue().evolvesTo(kind);
    if (!next)
        return Refusal{ErrorCode::CardAtTopLevel};
    if (kind.isHero) {
        const Hero* hero = findRow(account.heroes, kind.id);
        if (!hero || ids.size() != 1)
            return Refusal{ErrorCode::Inconsistency};
        // A player has one record for each kind of hero, which two cards can't share.
        if (account.heroes.contains(next->id))
            return Refusal{ErrorCode::HeroLevelOwned};
        // No refusal means that the hero may evolve. It is one card for one, so the deck's size
        // needs no check here.
        return hero->potion < kind.potion_limit ? std::optional(Refusal{ErrorCode::HeroLacksPotion}) : std::nullopt;
    }
    if (ids.size() != 2)
        return Refusal{ids.size() > 2 ? ErrorCode::TooManyToEvolve : ErrorCode::NotEnoughCards};
    // Only the second is compared, because the kind was taken from the first.
    if (account.card(ids[1])->baseId != kind.id)
        return Refusal{ErrorCode::NotTwins};
    // Two cards go and one comes back. With deckSize + 1 free cards the player ends up with
    // deckSize, which is just enough; with deckSize he would be one short.
    if (account.freeCardCount() <= Account::deckSize)
        return Refusal{ErrorCode::TooFewCardsLeft};
    return {};
}

Answer evolve(Call& call, Account& account)
{
    const auto ids = readIdList(call.body["sacrifices"]);
    if (!ids || ids->empty())
        return Refusal{ErrorCode::NoCardChosen};
    if (const auto refusal = account.checkFree(*ids))
        return *refusal;
    const BaseCard& kind = account.card(ids->front())->base();
    if (const auto refusal = checkCanEvolve(account, kind, *ids))
        return *refusal;

    // What was used up is kept, because both the price and the power of the new card are worked
    // out from it.
    const auto merged = useUp(account, *ids);
    if (!account.payGold(CardPrices::evolution(call.tuning, catalogue(), kind, merged)))
        return Refusal{ErrorCode::NotEnoughGold};
    const BaseCard& next = *catalogue().evolvesTo(kind);
    OwnedCard& evolved = account.giveCard(call, next);
    evolved.power = CardPowers::evolution(call.tuning, next, merged);
    // The new hero becomes the active one, whichever was active before.
    if (next.isHero)
        account.activeHeroId = next.id;
    return describeImproved(account, evolved);
}

// What the hero has no room for stays in the stock.
Answer addPotion(Call& call, Account& account)
{
    Hero* hero = findRow(account.heroes, call.body["hero_id"].integer());
    if (!hero)
        return Refusal{ErrorCode::HeroNotFound};
    // All the room that is left, which is also what nectar buys when the call names no amount.
    // With a limit of 50 and 30 in the hero it is 20: asking for 35 from the stock pours 20, and a
    // stock of 15 is then refused, not emptied.
    int poured = catalogue().baseCards.at(hero->id).potion_limit - hero->potion;
    if (poured <= 0)
        return Refusal{ErrorCode::NoRoomForPotion};

    if (call.body.has("potion")) {
        poured = std::min(poured, call.body["potion"].integer());
        // A negative amount would drain the hero and add to the stock.
        if (poured <= 0)
            return Refusal{ErrorCode::BadAmount};
        if (poured > account.potion)
            return Refusal{ErrorCode::NotEnoughPotion};
        account.potion -= poured;
    } else if (!account.payNectar(CardPrices::potionInNectar(call.tuning, poured))) {
        return Refusal{ErrorCode::NotEnoughNectar};
    }
    hero->potion += poured;
    return {{"gold", account.gold},
            {"nectar", account.nectar},
            {"player_potion", account.potion},
            {"hero_potion", hero->potion}};
}

} // namespace

void addCards(Routes& routes)
{
    routes.post(API_CooloffCard, withAccount(coolOff));
    routes.post(API_EnhanceCard, withAccount(enhance));
    routes.post(API_EnhanceCardWithNectar, withAccount(enhanceWithNectar));
    routes.post(API_EvolveCard, withAccount(evolve));
    routes.post(API_Card_AddPotion, withAccount(addPotion));
}

} // namespace standin
