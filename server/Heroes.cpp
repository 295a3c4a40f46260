/*
 * Lets a player buy hero items for nectar and say which hero wears which. Both handlers work on
 * the account that `withAccount()` hands them: buying adds an id to `heroItems`, and equipping may
 * only use ids from there. Equipping changes the heroes first and checks them afterwards, so a
 * refusal can come when the account in memory is already altered.
 */
#include "core/Endpoints.h"
#include "features/heroes/HeroEndpoints.h"
#include "server/Account.h"
#include "server/Catalogue.h"

#include <set>

namespace standin {

namespace {

// Every item that is worn is the player's, is on one hero only, and has a place there.
bool areItemsInOrder(const Account& account)
{
    std::set<int> unworn(account.heroItems.begin(), account.heroItems.end());
    for (const auto& [id, hero] : account.heroes) {
        std::map<HeroItemCategory, int> counts;
        for (const WornItem& worn : hero.items) {
            // Taking the id out of the set checks two things: an item that isn't owned was never
            // in it, and one worn twice is already gone. The table is only asked about ids that
            // passed.
            if (unworn.erase(worn.itemId) == 0 || worn.position < -1 || worn.position > 1 ||
                ++counts[heroItemTable().at(worn.itemId).category] > Heroes::itemsPerCategory)
                return false;
        }
    }
    return true;
}

// A hero that the list leaves out keeps its items.
Answer equipHeroItems(Call& call, Account& account)
{
    const Json details = Json::parse(call.body["hero_details"].text()).value_or(Json());
    if (!details.isArray())
        return Refusal{ErrorCode::Inconsistency};
    call.body["default_hero_id"].into(account.activeHeroId);
    if (account.activeHeroId != 0 && !account.heroes.contains(account.activeHeroId))
        return Refusal{ErrorCode::HeroNotFound};

    for (const Json& entry : details.items()) {
        Hero* hero = findRow(account.heroes, entry["hero_id"].integer());
        if (!hero)
            return Refusal{ErrorCode::HeroNotFound};
        // Settled while the hero still wears his old items, so it has to stay before they are
        // replaced.
        if (const OwnedCard* card = account.card(hero->cardId); card && card->workplace == BuildingType::gold)
            account.settleMine(call);
        hero->items = entry["items"].as<std::vector<WornItem>>();
    }
    // Only after the whole list, so that two heroes can swap an item in one call. Halfway through,
    // both would wear it.
    if (!areItemsInOrder(account))
        return Refusal{ErrorCode::ItemNotUsable};
    return {{"gold", account.gold}, {"nectar", account.nectar}};
}

Answer buyHeroItem(Call& call, Account& account)
{
    const BaseHeroItem* item = findRow(heroItemTable(), call.body["id"].integer());
    if (!item)
        return Refusal{ErrorCode::NotForSale};
    if (std::ranges::count(account.heroItems, item->id) > 0)
        return Refusal{ErrorCode::ItemAlreadyOwned};
    if (account.heroMaxRarity() < item->unlock_level)
        return Refusal{ErrorCode::ItemNotUsable};
    // The last check, because it takes the nectar: no refusal may follow it.
    if (!account.payNectar(item->cost))
        return Refusal{ErrorCode::NotEnoughNectar};
    account.heroItems.push_back(item->id);
    return {{"nectar", account.nectar}};
}

} // namespace

void addHeroes(Routes& routes)
{
    routes.post(API_BuyHeroItem, withAccount(buyHeroItem));
    routes.post(API_SetHeroItems, withAccount(equipHeroItems));
}

} // namespace standin
