#pragma once

#include "base/Signal.h"
#include "core/Failure.h"
#include "platform/Platform.h"
#include "rules/Heroes.h"

// A card that a player owns: what tells it from others of its kind. All the rest is its base card's.
// Replies add and remove cards, so keep a card's id and find it again with `mainPlayer.card(id)`.
struct UserCard {
    int id = 0;
    int baseId = 0;
    int userId = 0;
    // With the power boost, while one runs.
    std::int64_t power = 0;
    std::optional<std::int64_t> powerBeforeBoost{};
    // By the server's clock; 0 is long ago.
    Seconds lastUsageDate = 0;
    // Kept by the game clock, so up to a second old.
    Seconds cooldownRemainingTime = 0;
    // At work or at the auction, and so out of every deck.
    bool cardUsedForBuilding = false;

    // From the server's card record. Nothing, and a line in the log, if its kind is not in the catalogue.
    static std::optional<UserCard> fromRecord(const Json& record);

    // From the catalogue in force, so don't keep it.
    const BaseCard& base() const;
    // Its kind is one of the player's heroes.
    bool isPlayersHero() const;

    std::int64_t unboostedPower() const { return powerBeforeBoost.value_or(power); }
    // Takes a power as the server names it, and raises it if the player's power boost runs.
    void setPower(std::int64_t unboosted);
    // Follows the player's power boost as it is now: applies it once, or takes it back exactly.
    void applyPowerBoostToCard() { setPower(unboostedPower()); }

    Seconds cooldownRemaining() const { return cooldownRemainingTime; }
    bool isUnavailable() const { return cooldownRemainingTime > 0; }
    void setLastUsageDate(Seconds time);

    // Recomputes the cooldowns of the player's cards, and says whether any of them has just ended. Sends no event.
    static bool updateCooldownForAllCards();
    // Nothing if all of the player's cards are ready.
    static std::optional<Seconds> calculateMaximumCooldownTime();

    // ---- Prices and previews. Other cards are named by their ids, and no power boost counts.

    // In gold, for cooling it off now.
    std::int64_t cooldownCost() const;
    double enhancementCostWithCards(const std::vector<int>& sacrifices) const;
    // The gain, which may pass the card's limit.
    std::int64_t enhancementPowerWithCards(const std::vector<int>& sacrifices) const;
    // For enhancing it to its limit.
    std::int64_t getEnhancementCostWithNectar() const;
    // This card is one of the merged ones. 0 for fewer than two, and at the top level.
    std::int64_t evolutionCostWithCard(const std::vector<int>& merged) const;
    // The new card's power; 0 at the top level.
    std::int64_t evolutionPowerWithCard(const UserCard* other = nullptr) const;

    // Where the bidding for it would begin.
    std::int64_t auctionPriceForCard() const;

    // The same fruit one level higher, or null.
    static const BaseCard* getNextCardForbaseId(int baseId);
    // What its items add to the player's hero of that base card.
    static HeroAttributes getGainedAttributesByItems(int heroId);

    // ---- Calls. Each changes the player only once the server has agreed, and then runs `onSuccess`. Cards that were
    // used up are gone by then, so a screen that still wants to show them keeps copies.

    using OnEvolved = std::function<void(const UserCard& evolved)>;

    // It also succeeds, for nothing, if the server finds that the card has already rested.
    void cooldownCard(Action onSuccess, FailureCallback onFailure) const;
    void enhanceWithCards(const std::vector<int>& sacrifices, Action onSuccess, FailureCallback onFailure) const;
    void enhanceWithNectar(Action onSuccess, FailureCallback onFailure) const;
    void evolveWithCard(const UserCard& other, OnEvolved onSuccess, FailureCallback onFailure) const;
    // The new hero becomes the active one, without potion and without items.
    void evolveHeroCard(OnEvolved onSuccess, FailureCallback onFailure) const;
    // So much from the player's stock; without an amount, up to the brim for nectar.
    void addPotionToCard(std::optional<int> amount, Action onSuccess, FailureCallback onFailure) const;
    // Offers it at the auction. It is then out of every deck.
    void auctionCard(Action onSuccess, FailureCallback onFailure) const;

    void fields(auto& f)
    {
        f("id", id);
        f("base_card_id", baseId);
        f("player_id", userId);
        f("power", power);
        f("last_used_at", lastUsageDate);
    }
};

// By the cards' ids.
using UserCards = std::map<int, UserCard>;

// From a list of card records. Those that `UserCard::fromRecord` refuses are left out.
UserCards readUserCards(const Json& records);
