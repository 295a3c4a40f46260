/*
 * Works out what a set of one player's cards is worth in a fight. Card powers, potion, hero
 * attributes and the tribe's support are gathered into one deck, and the fight rules turn that
 * into a strength. Attack and defence pick their cards in the same way and differ in the tribe
 * building that backs them. The account is read and stays unchanged.
 */
#include "server/Lineup.h"

#include "core/Tuning.h"
#include "rules/Buildings.h"
#include "server/Catalogue.h"

namespace standin {

namespace {

std::int64_t tribeBonus(const Call& call, const Account& account, BuildingType support, std::int64_t deckPower)
{
    auto tribe = account.fortOwner(call);
    if (!tribe)
        return 0;
    const std::int64_t workers = account.benefitOfWorkers(call, support);
    // The rules return the whole power with support, so the deck's own is taken off again: 1000
    // that becomes 1100 gives a bonus of 100.
    return Buildings::supportedPower(call.tuning, support, *tribe->buildingLevel(support), deckPower, workers) -
           deckPower;
}

std::vector<int> bestCards(const Call& call, const Account& account)
{
    std::vector<int> ids;
    for (const OwnedCard* fruit : account.bestFruits())
        ids.push_back(fruit->id);
    const Hero* hero = findRow(account.heroes, account.activeHeroId);
    // Without a fruit the hero stays out too, so the list is then empty.
    if (hero && !ids.empty() && account.level >= call.tuning.UnlockLevel_Hero && !account.checkFree({hero->cardId}))
        ids.push_back(hero->cardId);
    return ids;
}

} // namespace

std::optional<HeroAttributes> heroAttributes(const Call& call, const Account& account, const OwnedCard& card)
{
    const Hero* hero = findRow(account.heroes, card.baseId);
    return hero ? std::optional(Heroes::attributes(call.tuning, card.base(), hero->items, heroItemTable()))
                : std::nullopt;
}

Lineup lineUp(const Call& call, const Account& account, std::vector<int> cardIds, BuildingType support)
{
    Lineup lineup{.cardIds = std::move(cardIds)};
    Fights::Deck deck{.potion = account.level >= call.tuning.UnlockLevel_Combos ? account.potion : 0};
    std::int64_t plain = 0;
    for (const int id : lineup.cardIds) {
        const OwnedCard& card = account.cards.at(id);
        if (const auto hero = heroAttributes(call, account, card))
            lineup.hero = deck.hero = *hero;
        deck.cards.push_back({id, card.baseId, account.powerOf(call, card), card.power});
        plain += deck.cards.back().power;
    }
    // The bonus depends on the sum of all cards, so it has to wait for the loop. Cards of 300 and
    // 200 with a bonus of 50 show 550.
    deck.bonusPower = tribeBonus(call, account, support, plain);
    lineup.shownPower = plain + deck.bonusPower;
    lineup.strength = Fights::strength(call.tuning, catalogue(), comboTable(), deck);
    return lineup;
}

Lineup bestAttack(const Call& call, const Account& account)
{
    return lineUp(call, account, bestCards(call, account), BuildingType::offensive);
}

Lineup defenceOf(const Call& call, const Account& account)
{
    return lineUp(call, account, bestCards(call, account), BuildingType::defensive);
}

} // namespace standin
