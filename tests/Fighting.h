/*
 * Builds fights from the player's own cards and carries them out. A battle is a quest with another
 * type and a defender, and fight turns the two callbacks of an operation into a return value. The
 * card ids must be among those of mainPlayer, or at() throws.
 */
#pragma once

#include "features/battle/Operation.h"
#include "model/Player.h"
#include "tests/Outcome.h"

// The player's first card of that fruit.
inline UserCard& owned(std::string_view fruit)
{
    for (auto& [id, card] : mainPlayer.cards)
        if (card.base().fruitKey() == fruit)
            return card;
    throw std::invalid_argument(concat("The player has no ", fruit));
}

inline Operation questWith(const std::vector<int>& cardIds)
{
    Operation quest;
    for (const int id : cardIds) {
        quest.attackingCards[id] = mainPlayer.cards.at(id);
        // If several heroes are given, all of them attack but the last becomes heroId.
        if (mainPlayer.cards.at(id).base().isHero)
            quest.heroId = id;
    }
    return quest;
}

inline Operation battleWith(const std::vector<int>& cardIds, const Opponent& opponent)
{
    Operation battle = questWith(cardIds);
    battle.operationType = OperationType::battle;
    battle.defender = opponent;
    return battle;
}

// Sends it and waits. Nothing if it has failed.
inline std::optional<Operation> fight(TestGame& game, const Operation& operation, Failure* failure = nullptr)
{
    std::optional<Operation> result;
    const auto reason = failureOf(game, [&](Action onSuccess, FailureCallback onFailure) {
        operation.newOperation(
            [&result, onSuccess](const Operation& decided) {
                // Stored before onSuccess is called, since that ends the waiting.
                result = decided;
                onSuccess();
            },
            onFailure);
    });
    // On success the caller's failure is left untouched.
    if (reason && failure)
        *failure = *reason;
    return result;
}
