/*
 * Both overloads reduce their side to a Json object of the same shape, one from the client's
 * mainPlayer and one from a server account. Keys and card text must stay alike in the two, or
 * equal holdings would compare as different.
 */
#pragma once

#include "base/Strings.h"
#include "model/Player.h"
#include "server/Account.h"

// What client and server must agree on, as the game has it and as the server has it.
inline Json belongings()
{
    Json cards = Json::object();
    for (const auto& [id, card] : mainPlayer.cards)
        cards.set(toText(id), concat(card.baseId, ' ', card.unboostedPower(), ' ', card.cardUsedForBuilding));
    // Without a bank the balance is 0; the cast makes both arms a plain integer.
    return {{"gold", mainPlayer.gold},
            {"bank", mainPlayer.bankBuilding ? std::int64_t(mainPlayer.bankBuilding->gold) : 0},
            {"nectar", mainPlayer.nectar},
            {"potion", mainPlayer.potionAmount},
            {"xp", mainPlayer.xp},
            {"quest", mainPlayer.totalQuests},
            {"cards", cards}};
}

inline Json belongings(const standin::Account& account)
{
    Json cards = Json::object();
    for (const auto& [id, card] : account.cards)
        cards.set(toText(id), concat(card.baseId, ' ', card.power, ' ', !card.isFree()));
    return {{"gold", account.gold},
            {"bank", account.bank.balance},
            {"nectar", account.nectar},
            {"potion", account.potion},
            {"xp", account.xp},
            {"quest", account.totalQuests},
            {"cards", cards}};
}
