/*
 * Filters the player's cards and puts their ids in order. The sorts hand a rank to `sortedBy`,
 * which looks each id up in `mainPlayer`, whatever collection the ids came from. A rank is a pair
 * or tuple compared from left to right, where false comes before true and a negated power puts the
 * stronger card first.
 */
#include "model/CardUtils.h"

#include "core/Constants.h"
#include "model/Player.h"
#include "rules/CardPowers.h"

namespace {

// With fewer seconds left, a card is nearly ready.
constexpr Seconds shortWait = 10;

template <class Rank>
std::vector<int> sortedBy(std::vector<int> ids, Rank rankOf)
{
    // Has to come before the sort, which dereferences every card it looks up.
    std::erase_if(ids, [](int id) { return !mainPlayer.card(id); });
    std::ranges::sort(ids, {}, [&](int id) { return std::pair(rankOf(*mainPlayer.card(id)), id); });
    return ids;
}

} // namespace

std::vector<int> CardUtils::idsOf(const UserCards& cards)
{
    std::vector<int> ids;
    for (const auto& [id, card] : cards)
        ids.push_back(id);
    return ids;
}

std::vector<int> CardUtils::freeCards(const UserCards& cards)
{
    std::vector<int> ids;
    for (const auto& [id, card] : cards)
        if (!card.cardUsedForBuilding)
            ids.push_back(id);
    return ids;
}

std::optional<int> CardUtils::freeTwinOf(const UserCard& card)
{
    for (const int id : freeCards(mainPlayer.cards))
        if (id != card.id && mainPlayer.card(id)->baseId == card.baseId)
            return id;
    return {};
}

bool CardUtils::leavesADeck(const std::set<int>& given)
{
    // Counting what remains, not subtracting, means that a hero or a busy card in `given` lowers
    // nothing.
    const auto stays = [&](int id) { return !given.contains(id) && !mainPlayer.card(id)->isPlayersHero(); };
    return std::ranges::count_if(freeCards(mainPlayer.cards), stays) >= CardPowers::deckSize;
}

std::vector<int> CardUtils::sortCardKeysWithHeroesFirst(const std::vector<int>& ids)
{
    // A hero of power 50 ranks (false, -50) and so stands before a plain card of 900 with (true,
    // -900).
    return sortedBy(ids, [](const UserCard& card) { return std::pair(!card.isPlayersHero(), -card.power); });
}

std::vector<int> CardUtils::sortCardKeysWithPower(const std::vector<int>& ids)
{
    if (mainPlayer.level >= Constants.UnlockLevel_Hero)
        return sortCardKeysWithHeroesFirst(ids);
    return sortedBy(ids, [](const UserCard& card) { return std::pair(card.isPlayersHero(), -card.power); });
}

std::vector<int> CardUtils::sortCardsWithPower(const UserCards& cards)
{
    return sortCardKeysWithPower(freeCards(cards));
}

std::vector<int> CardUtils::sortCardKeysWithCooldown(const std::vector<int>& ids)
{
    return sortedBy(ids, [](const UserCard& card) {
        const bool isResting = card.cooldownRemaining() >= shortWait;
        // Resting cards all get true in the second place, so a hero has no precedence among them.
        // With 9 seconds left a card still counts as ready, with 10 it rests.
        return std::tuple(isResting, isResting || !card.isPlayersHero(), -card.power);
    });
}

std::vector<int> CardUtils::reverseSortCardKeysWithCooldown(const std::vector<int>& ids)
{
    const auto readyCount = std::ranges::count_if(ids, [](int id) {
        const UserCard* card = mainPlayer.card(id);
        return card && !card->isUnavailable();
    });
    // With one ready card the limit is 10, so a card with 9 seconds left joins it. With two the
    // limit is 1, and that card goes to the resting ones.
    return sortedBy(ids, [restsFrom = readyCount < 2 ? shortWait : 1](const UserCard& card) {
        return std::pair(card.cooldownRemaining() >= restsFrom, card.power);
    });
}

CardUtils::Rows CardUtils::splitIntoRows(const std::vector<int>& ids)
{
    // Five ids 1 to 5 give a `lowerCount` of 2: 1, 2, 3 above and 5, 4 below.
    const auto lowerCount = std::ssize(ids) / 2;
    return {.upper{ids.begin(), ids.end() - lowerCount}, .lower{ids.rbegin(), ids.rbegin() + lowerCount}};
}
