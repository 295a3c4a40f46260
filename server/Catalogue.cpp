/*
 * Holds the game's built-in tables for the rest of the server, and exports the fruits and the
 * cards to clients.
 */
#include "server/Catalogue.h"

#include "core/Endpoints.h"
#include "server/Routes.h"

namespace standin {

namespace {

Answer exportFruits(Call&)
{
    return Json::from(catalogue().fruits);
}

Page exportCards(Call&)
{
    return Page::json(Answer(Json::from(catalogue().baseCards)).toReply());
}

} // namespace

// Built at the first call, once even if several threads ask together, and the reference stays good
// while the server runs. The tables below work alike.
const Catalogue& catalogue()
{
    static const Catalogue builtIn = Catalogue::builtIn();
    return builtIn;
}

const BaseCard& kindOf(std::string_view fruit, int level)
{
    const auto& kinds = catalogue().baseCards;
    const auto found = std::ranges::find_if(
        kinds, [&](const auto& entry) { return entry.second.rarity == level && entry.second.fruitKey() == fruit; });
    // With no such fruit and level, the answer is the kind with id 0 rather than an error.
    return kinds.at(found == kinds.end() ? 0 : found->first);
}

const Table<BaseHeroItem>& heroItemTable()
{
    static const auto builtIn = builtInTable<BaseHeroItem>();
    return builtIn;
}

const Table<CardCombo>& comboTable()
{
    static const auto builtIn = builtInTable<CardCombo>();
    return builtIn;
}

const Table<BaseShopItem>& shopItemTable()
{
    static const auto builtIn = builtInTable<BaseShopItem>();
    return builtIn;
}

void addCatalogue(Routes& routes)
{
    routes.postForAnyone(API_FruitsExport, exportFruits);
    routes.get(API_CardsExport, exportCards);
}

} // namespace standin
