#pragma once

#include "data/BaseCards.h"
#include "data/BaseHeroItems.h"
#include "data/BaseShopItems.h"
#include "data/CardComboData.h"

namespace standin {

// The fruits and kinds of card that this server plays with: the ones that the client is built with.
const Catalogue& catalogue();
// The kind of card of that fruit, by its key, and that level.
const BaseCard& kindOf(std::string_view fruit, int level);
const Table<BaseHeroItem>& heroItemTable();
const Table<CardCombo>& comboTable();
const Table<BaseShopItem>& shopItemTable();

} // namespace standin
