#pragma once

#include "base/Global.h"
#include "base/Signal.h"
#include "core/Failure.h"
#include "data/BaseCards.h"

class Player;

// The fruits and kinds of card in force, named in the player's language: the built-in ones, or the server's latest.
// Loading the player replaces them whole, so keep a card's id, not a pointer to it. Prices are in rules/CardPrices.h.
class CardModel {
public:
    CardModel();

    // Made when first asked for.
    const Catalogue& catalogue();
    const Table<Fruit>& allFruits() { return catalogue().fruits; }
    const Table<BaseCard>& baseCards() { return catalogue().baseCards; }

    // Null if there is none.
    const BaseCard* baseCardWithId(int id) { return catalogue().baseCardWithId(id); }
    const BaseCard* baseCardFromFruitAndLevel(int fruitId, int level)
    {
        return catalogue().baseCardFromFruitAndLevel(fruitId, level);
    }
    const BaseCard* evolvesTo(const BaseCard& card) { return catalogue().evolvesTo(card); }

    // The power of a player's cards, by their ids, with what the tribe's attack building adds.
    static std::int64_t offensivePowerOfCardsOfPlayer(const Player& player, const std::vector<int>& cardIds);
    static std::int64_t powerOfCards(const std::vector<int>& cardIds);
    // That of the strongest deck of free cards.
    static std::int64_t maxAttackPowerOfPlayer(const Player& player);

    // Each fetches the server's table, and keeps it for the next start if it is sound. The cards are only fetched
    // when the constants ask for it; otherwise `onSuccess` runs inside the call.
    void updateFruit(Action onSuccess, FailureCallback onFailure);
    void updateCards(Action onSuccess, FailureCallback onFailure);
    // The fruits, then the cards.
    void updateCharacters(Action onSuccess, FailureCallback onFailure);

    // ---- Nothing in the game calls these.

    // The owned cards that have a twin among those given, by their base card.
    template <class Cards>
    static auto evolvableCards(const Cards& cards)
    {
        std::map<int, std::vector<typename Cards::value_type>> groups;
        for (const auto& card : cards)
            groups[card->baseId].push_back(card);
        std::erase_if(groups, [](const auto& group) { return group.second.size() < 2; });
        return groups;
    }

    // The word for the series inside a bundle's text: empty for regular cards, nothing for heroes.
    static std::optional<std::string> categoryOfCards(FruitCategory category);

    // The power of the strongest deck that is ready now.
    static std::int64_t currentMaxPowerOfPlayer(const Player& player);
    // The power of all free cards that are ready, with what the tribe's defence building adds.
    static std::int64_t maxDefensePowerOfPlayer(const Player& player);

    // A debug build lists the table in a file of the documents folder.
    void dumpFruits();
    void dumpCards();

private:
    Catalogue& loaded();

    // A stored table is out of date if it is older than the constants that the game started with.
    int versionAtStart_;
    std::optional<Catalogue> catalogue_;
};

inline CardModel& Card = globalPlace<CardModel>.object;
