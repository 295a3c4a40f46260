#pragma once

#include "base/Strings.h"
#include "features/cards/CardList.h"
#include "model/Card.h"
#include "model/CardUtils.h"
#include "model/Player.h"

// The kind of card of that fruit, by its key, and that level.
inline const BaseCard& kindOf(std::string_view fruit, int level)
{
    for (const auto& [id, kind] : Card.baseCards())
        if (kind.rarity == level && kind.fruitKey() == fruit)
            return kind;
    throw std::logic_error(concat("there is no card ", fruit, " ", level));
}

// The player's first card of that kind, or a later twin.
inline UserCard& ownedCard(std::string_view fruit, int level, int twin = 0)
{
    const int baseId = kindOf(fruit, level).id;
    for (auto& [id, card] : mainPlayer.cards)
        if (card.baseId == baseId && twin-- == 0)
            return card;
    throw std::logic_error(concat("the player has no ", fruit, " ", level));
}

// The strongest first.
inline std::vector<int> freeCardsByPower()
{
    auto ids = CardUtils::freeCards(mainPlayer.cards);
    std::ranges::stable_sort(ids, std::greater(), [](int id) { return mainPlayer.card(id)->power; });
    return ids;
}

// Scrolls until the card is in sight. Null if it isn't listed.
inline SelectableCard* scrollToCard(const CardList& list, int cardId)
{
    for (int column = 0; column < list.scroller->rowCount(); ++column) {
        list.scroller->scrollToRow(column);
        if (SelectableCard* view = list.view(cardId); view && list.contentBounds().contains(view->localToContent()))
            return view;
    }
    return nullptr;
}
