#pragma once

#include "core/CommonScenes.h"
#include "features/enhance/CardsTabelView.h"
#include "server/Account.h"
#include "tests/Launch.h"
#include "tests/OwnedCards.h"

// Scrolls the list of sacrifices to that card, and gives the name of its row.
inline std::string sacrificeRow(TestGame& game, int cardId)
{
    const auto& table = game.get<CardsTabelView>("cardsTable");
    const auto& ids = table.sortedCardKeys();
    const int index = int(std::ranges::find(ids, cardId) - ids.begin());
    table.list->scrollToRow(index);
    return concat("list.row", index);
}

inline void tapSacrifice(TestGame& game, int cardId)
{
    game.tap(sacrificeRow(game, cardId));
}

// The same for a card in the row of twins, by its place.
inline void tapTwin(TestGame& game, int index)
{
    game.get<TableView>("twins").scrollToRow(index);
    game.tap(concat("twins.row", index));
}

inline bool comesTo(TestGame& game, std::string_view path)
{
    return game.advanceUntil([&] { return scenes.currentPath() == path; }, 1000);
}

// There and back.
inline void readHelp(TestGame& game)
{
    game.tap("help");
    EXPECT_EQ(scenes.currentPath(), HelpParams::scenePath);
    game.tap("back");
}

inline void tapStage(TestGame& game)
{
    game.tapAt(stage.centre());
}

// Leaves the player so many free cards that are no heroes, the oldest ones, and loads him afresh.
inline void keepFruits(TestGame& game, int count)
{
    game.changeAccount([&](standin::Call&, standin::Account& account) {
        std::erase_if(account.cards, [&](const auto& entry) {
            return entry.second.isFree() && !entry.second.base().isHero && count-- <= 0;
        });
    });
    game.load();
}

// A new card on the server, which the player has after the load that follows.
inline int giveCard(TestGame& game, int baseId, std::int64_t extraPower = 0)
{
    int id = 0;
    game.changeAccount([&](standin::Call& call, standin::Account& account) {
        standin::OwnedCard& card = account.giveCard(call, *Card.baseCardWithId(baseId));
        card.power += extraPower;
        id = card.id;
    });
    game.load();
    return id;
}
