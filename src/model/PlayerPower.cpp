/*
 * Works out the attack and defence power of a player's cards. Every figure goes through
 * supportedPower(), which sums the cards and passes the sum through a tribe building's rule: the
 * offence building for attack, the defence one for defence, none for a player without a tribe. The
 * maxima differ in the cards they choose.
 */
#include "model/Card.h"

#include "core/Constants.h"
#include "model/CardUtils.h"
#include "model/Player.h"
#include "rules/Amounts.h"
#include "rules/Buildings.h"

namespace {

enum class Resting { counts, isLeftOut };

// The free cards, the strongest first.
std::vector<int> candidates(const Player& player, Resting resting)
{
    std::vector<int> ids = CardUtils::freeCards(player.cards);
    if (resting == Resting::isLeftOut)
        std::erase_if(ids, [&](int id) { return player.cards.at(id).isUnavailable(); });
    std::ranges::sort(ids, std::greater(), [&](int id) { return player.cards.at(id).power; });
    return ids;
}

std::vector<int> strongestDeck(const Player& player, Resting resting)
{
    std::vector<int> ids = candidates(player, resting);
    // With 3 free cards the deck is those 3. Without the min, resize() would pad it with ids of 0.
    ids.resize(std::min<std::size_t>(ids.size(), CardPowers::deckSize));
    return ids;
}

std::int64_t supportedPower(const Player& player, const std::vector<int>& cardIds, const Building* building)
{
    double total = 0;
    // An id that the player doesn't own adds nothing, so an outdated list of ids gives a lower
    // sum.
    for (const int id : cardIds)
        if (const UserCard* card = findRow(player.cards, id))
            total += double(card->power);
    return building ? Buildings::supportedPower(Constants, building->buildingType, building->level, wholeAmount(total),
                                                building->benefitFromAssignedCards())
                    : wholeAmount(total);
}

} // namespace

std::int64_t CardModel::offensivePowerOfCardsOfPlayer(const Player& player, const std::vector<int>& cardIds)
{
    return supportedPower(player, cardIds, player.tribe ? &player.tribe->buildings.offense : nullptr);
}

std::int64_t CardModel::powerOfCards(const std::vector<int>& cardIds)
{
    return offensivePowerOfCardsOfPlayer(mainPlayer, cardIds);
}

std::int64_t CardModel::maxAttackPowerOfPlayer(const Player& player)
{
    return offensivePowerOfCardsOfPlayer(player, strongestDeck(player, Resting::counts));
}

std::int64_t CardModel::currentMaxPowerOfPlayer(const Player& player)
{
    return offensivePowerOfCardsOfPlayer(player, strongestDeck(player, Resting::isLeftOut));
}

// Defence isn't bound to a deck's size: all free cards that aren't resting count.
std::int64_t CardModel::maxDefensePowerOfPlayer(const Player& player)
{
    return supportedPower(player, candidates(player, Resting::isLeftOut),
                          player.tribe ? &player.tribe->buildings.defense : nullptr);
}
