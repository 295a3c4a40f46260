/*
 * Reads cards from the server's records and keeps their power and cooldown in step with the main
 * player's boost, cooldown building and the server's clock. Remaining times are stored in each
 * card, so the checks and prices that use them are as fresh as the last update.
 */
#include "model/UserCard.h"

#include "base/Log.h"
#include "core/Constants.h"
#include "core/ServerTime.h"
#include "model/Card.h"
#include "model/Player.h"
#include "rules/CardPrices.h"
#include "rules/Cooldowns.h"

namespace {

double cooldownFactor()
{
    const Building* building = mainPlayer.building(BuildingType::cooldown);
    return building ? building->benefitFromLevel() : 1;
}

} // namespace

std::optional<UserCard> UserCard::fromRecord(const Json& record)
{
    const BaseCard* kind = Card.baseCardWithId(record["base_card_id"].integer());
    if (!kind) {
        log("Skipped a card of the unknown kind", record["base_card_id"].integer());
        return {};
    }
    // Set before the record is read, so that a power in the record wins over the kind's.
    UserCard card{.power = kind->power};
    record.into(card);
    return card;
}

const BaseCard& UserCard::base() const
{
    // While a load is under way, the new catalogue may already lack a card of the player who is about to be replaced.
    static const BaseCard unknown;
    const BaseCard* kind = Card.baseCardWithId(baseId);
    return kind ? *kind : unknown;
}

bool UserCard::isPlayersHero() const
{
    return mainPlayer.heroSet.contains(baseId);
}

void UserCard::setPower(std::int64_t unboosted)
{
    const auto multiplier = Boosts::multiplier(Constants, Boost::Kind::Power, mainPlayer.powerBoost, serverNow());
    // Rounding can't be undone by dividing, so the plain power is kept beside the raised one: 101
    // times 1.5 becomes 152, and 101 is what a later call starts from.
    power = multiplier ? timesRoundedUp(double(unboosted), *multiplier) : unboosted;
    powerBeforeBoost = multiplier ? std::optional(unboosted) : std::nullopt;
}

void UserCard::setLastUsageDate(Seconds time)
{
    lastUsageDate = time;
    // Computed here as well, so that isUnavailable() is right before the next update of all cards.
    cooldownRemainingTime = Cooldowns::remaining(base(), cooldownFactor(), time, serverNow());
}

std::int64_t UserCard::cooldownCost() const
{
    return CardPrices::coolOff(Constants, base(), cooldownRemainingTime, cooldownFactor(),
                               mainPlayer.cooldownsBoughtToday);
}

bool UserCard::updateCooldownForAllCards()
{
    const Seconds now = serverNow();
    const double factor = cooldownFactor();
    bool hasAnyEnded = false;
    for (auto& [id, card] : mainPlayer.cards) {
        // Must be read before the new time is stored. A card that goes from 1 second to 0 has just
        // ended; one that was at 0 already doesn't count.
        const bool wasResting = card.isUnavailable();
        card.cooldownRemainingTime = Cooldowns::remaining(card.base(), factor, card.lastUsageDate, now);
        hasAnyEnded |= wasResting && !card.isUnavailable();
    }
    return hasAnyEnded;
}

std::optional<Seconds> UserCard::calculateMaximumCooldownTime()
{
    Seconds longest = 0;
    for (const auto& [id, card] : mainPlayer.cards)
        longest = std::max(longest, card.cooldownRemainingTime);
    return longest > 0 ? std::optional(longest) : std::nullopt;
}

UserCards readUserCards(const Json& records)
{
    UserCards cards;
    // If two records share an id, the later one replaces the earlier.
    for (const Json& record : records.items())
        if (const auto card = UserCard::fromRecord(record))
            cards[card->id] = *card;
    return cards;
}
