/*
 * Searches the player's cards for one that can be enhanced, one to sacrifice for it, and one that
 * can evolve. Each search gives an empty result when no card meets all conditions, and
 * cardToEnhance() offers a card only if sacrificeFor() finds a partner.
 */
#include "features/cards/CardLessons.h"

#include "core/Constants.h"
#include "model/CardUtils.h"
#include "model/Player.h"
#include "model/Settings.h"
#include "rules/CardPowers.h"

namespace {

bool canEvolve(const UserCard& card)
{
    const auto twin = CardUtils::freeTwinOf(card);
    // The twin is tested before the cost, which dereferences it. Exactly deckSize free cards are
    // not enough; there must be at least one more.
    return !card.cardUsedForBuilding && !card.isPlayersHero() && card.base().cardIsEvolvable() && twin &&
           card.evolutionCostWithCard({card.id, *twin}) <= mainPlayer.gold &&
           std::ssize(CardUtils::freeCards(mainPlayer.cards)) > CardPowers::deckSize;
}

} // namespace

std::optional<int> CardLessons::cardToEnhance()
{
    for (const int id : CardUtils::sortCardKeysWithCooldown(CardUtils::freeCards(mainPlayer.cards)))
        if (const UserCard& card = *mainPlayer.card(id); !card.isPlayersHero() && sacrificeFor(card))
            return id;
    return {};
}

std::optional<int> CardLessons::sacrificeFor(const UserCard& card)
{
    auto others = CardUtils::sortCardsWithPower(mainPlayer.cards);
    std::erase_if(others, [&](int id) { return id == card.id || mainPlayer.card(id)->base().isHero; });
    std::ranges::reverse(others);
    const auto serves = [&](int id) {
        // Reaching the limit exactly is allowed: with a limit of 100 and a power of 80, a gain of
        // 20 serves and 21 doesn't. Gold equal to the cost is enough too.
        return card.unboostedPower() + card.enhancementPowerWithCards({id}) <= card.base().powerLimit &&
               card.enhancementCostWithCards({id}) <= double(mainPlayer.gold) && CardUtils::leavesADeck({id});
    };
    const auto found = std::ranges::find_if(others, serves);
    return found == others.end() ? std::nullopt : std::optional(*found);
}

std::optional<int> CardLessons::cardToEvolve()
{
    if (!mainPlayer.tribe || mainPlayer.level < Constants.UnlockLevel_Tribe)
        return {};
    // The card named in the settings comes first. If the player lacks it or it can't evolve, the
    // first fitting card is taken.
    const UserCard* given = mainPlayer.card(settings[Setting::tutorialRequiredCardID].as<int>());
    if (given && canEvolve(*given))
        return given->id;
    for (const auto& [id, card] : mainPlayer.cards)
        if (canEvolve(card))
            return id;
    return {};
}
